public partial class CameraEffect : Component;
