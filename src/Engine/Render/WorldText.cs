namespace Engine;

/// <summary>Text that stands in the world.</summary>
public sealed class WorldText : Renderer
{
    [Authored] public string Text { get; set; } = "";
    [Authored] public Color Color { get; set; } = Color.White;
    [Authored] public int FontSize { get; set; } = 24;
    [Authored] public Font? Font { get; set; }
    /// <summary>World units a font pixel.</summary>
    [Authored] public float CharacterSize { get; set; } = 0.01f;

    internal override void Collect(DrawList list, in CameraView view) { }
    internal override void Draw(Painter painter, int part) { }
}
