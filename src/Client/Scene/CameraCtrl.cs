public partial class CameraCtrl : Component
{
    public bool dragable = true;

    public void cameraEventLister() => NotBuilt.Log();
    public void RevertMainScene() => NotBuilt.Log();
    public void CameraAnimCallback() => NotBuilt.Log();
}
