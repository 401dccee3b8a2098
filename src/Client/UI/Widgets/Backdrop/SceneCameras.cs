/// <summary>The camera of each scene view, for backdrops that show the scene behind a dialog. An entry ends with its camera.</summary>
public static class SceneCameras
{
    static readonly Dictionary<SceneKind, Camera?> cameras = [];

    /// <summary>Registers the camera of a view that starts, in place of an earlier one of that kind.</summary>
    public static void Enter(SceneKind kind, Camera? camera) => cameras[kind] = camera;

    public static Camera? Of(SceneKind kind) => cameras.GetValueOrDefault(kind) is var camera && camera != null ? camera : null;

    public static void Reset() => cameras.Clear();
}
