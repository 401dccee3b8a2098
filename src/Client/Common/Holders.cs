/// <summary>Two references of an area's label, for scripts and other components.</summary>
public partial class AreaNum : Component
{
    [Authored]
    public Text msg;

    [Authored]
    public Toggle itemToggle;
}

/// <summary>Keeps shaders loaded that no material of the bundle names.</summary>
public partial class ShaderRef : Component
{
    [Authored]
    public Shader[] shader;
}
