namespace Engine;

/// <summary>Where the commands of a <see cref="CameraCommands"/> run.</summary>
public enum CameraPoint
{
    AfterTransparent,
    AfterEverything,
}

// What runs when a camera has drawn.
public sealed partial class Camera
{
    List<(CameraPoint Point, CameraCommands Commands)>? attached;
    Action? afterRender;

    public void Attach(CameraPoint point, CameraCommands commands) => (attached ??= []).Add((point, commands));

    public void Detach(CameraPoint point, CameraCommands commands) => attached?.Remove((point, commands));

    /// <summary>Once, after the next time this camera has drawn.</summary>
    public void AfterRender(Action call) => afterRender += call;

    internal bool IsAwaited => afterRender != null;

    internal void RunCommands(GraphicsDevice device, CameraPoint point)
    {
        for (int i = 0; i < attached?.Count; i++)
            if (attached[i].Point == point)
                attached[i].Commands.Run(device, this);
    }

    internal void RunAfterRender()
    {
        if (afterRender == null)
            return;
        var calls = afterRender;
        afterRender = null;
        foreach (var call in calls.GetInvocationList())
        {
            try
            {
                ((Action)call)();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"After the drawing of '{Name}'");
            }
        }
    }
}

/// <summary>A named list of steps that a camera runs at a point of its drawing.</summary>
public sealed class CameraCommands(string name) : IDisposable
{
    readonly List<Action<GraphicsDevice, Camera>> steps = [];

    public string Name { get; } = name;

    public void Clear() => steps.Clear();

    public void Dispose() => steps.Clear();

    /// <summary>A null source is the camera's picture so far, a null target the camera's target.</summary>
    public void Blit(Texture? source, RenderTexture? target, Material? material = null, int pass = 0) =>
        steps.Add(
            (device, camera) =>
            {
                var copy = source is null ? ScreenEffects.CopyOf(device, camera) : null;
                ScreenEffects.Cover(device, source ?? copy, target ?? camera.Target, material, pass);
                RenderTexture.Release(copy);
            }
        );

    public void SetGlobalTexture(string property, Texture texture) => steps.Add((_, _) => Shader.SetGlobalTexture(property, texture));

    internal void Run(GraphicsDevice device, Camera camera)
    {
        // a step may change the list
        for (int i = 0; i < steps.Count; i++)
            steps[i](device, camera);
    }
}
