/// <summary>Keeps shaders loaded that no material of the bundle names.</summary>
public partial class ShaderRef : Component
{
    [Authored]
    public Shader[] shader;
}
