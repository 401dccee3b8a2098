namespace Engine;

/// <summary>Where the commands of a <see cref="CameraCommands"/> run.</summary>
public enum CameraPoint { AfterTransparent, AfterEverything }

/// <summary>What runs when a camera draws.</summary>
public sealed partial class Camera
{
    List<(CameraPoint Point, CameraCommands Commands)>? attached;
    Action? afterRender;

    public void Attach(CameraPoint point, CameraCommands commands) => (attached ??= []).Add((point, commands));
    public void Detach(CameraPoint point, CameraCommands commands) => attached?.Remove((point, commands));
    public void DetachAll(CameraPoint point) => attached?.RemoveAll(x => x.Point == point);
    /// <summary>Once, after the next time this camera has drawn.</summary>
    public void AfterRender(Action call) => afterRender += call;
}

/// <summary>A named list of steps that a camera runs at a point of its drawing.</summary>
public sealed class CameraCommands(string name) : IDisposable
{
    public string Name { get; } = name;
    public void Clear() => throw new NotImplementedException();
    public void DrawRenderer(Renderer renderer, Material material, int pass = 0) => throw new NotImplementedException();
    /// <summary>A null source is the camera's picture so far, a null target the camera's target.</summary>
    public void Blit(Texture? source, RenderTexture? target, Material? material = null, int pass = 0) => throw new NotImplementedException();
    public void SetGlobalTexture(string property, Texture texture) => throw new NotImplementedException();
    public void Dispose() => throw new NotImplementedException();
}
