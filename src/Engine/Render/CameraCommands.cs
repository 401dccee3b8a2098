namespace Engine;

/// <summary>Where the commands of a <see cref="CameraCommands"/> run.</summary>
public enum CameraPoint
{
    AfterTransparent,
    AfterEverything,
}

/// <summary>A named list of steps that a camera runs at a point of its drawing.</summary>
public sealed class CameraCommands(string name) : IDisposable
{
    readonly List<Action<GraphicsDevice, Camera>> steps = [];

    public string Name { get; } = name;

    public void Clear() => steps.Clear();

    public void Dispose() => steps.Clear();

    /// <summary>
    /// Adds a step that draws a texture over a target. A null source is the camera's picture so far, a null target the camera's target.
    /// </summary>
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
