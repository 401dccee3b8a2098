public partial class CameraEffect : Component
{
    public bool initEnd;
}
