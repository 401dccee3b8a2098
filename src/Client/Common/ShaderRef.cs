/// <summary>
/// Keeps shaders loaded that no material of the bundle names. Nothing here uses it; it is kept for templates that name it.
/// </summary>
public partial class ShaderRef : Component
{
    [Authored]
    public Shader[] shader;
}
