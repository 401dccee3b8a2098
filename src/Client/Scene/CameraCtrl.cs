public partial class CameraCtrl : Component
{
    public void cameraEventLister() => NotBuilt.Log();
}
