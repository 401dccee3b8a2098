namespace kq.city;

/// <summary>Bars that are sprites: their shader shows the picture up to the texture coordinate "_Fill".</summary>
public static class SpriteFill
{
    public const string BarShader = "Game/Build/Sprite Fill With Block";

    /// <summary>
    /// Fills a bar to a fraction, clamped to 0..1. The renderer gets a material of its own, even when its template names none.
    /// </summary>
    public static void Set(SpriteRenderer? bar, float fraction)
    {
        if (bar == null || bar.Sprite is not { } sprite)
            return;
        fraction = fraction > 0 ? Math.Min(fraction, 1) : 0;
        bar.Material ??= new Material(Shader.Find(BarShader));
        bar.Material.SetFloat("_Fill", float.Lerp(sprite.OuterUv.X, sprite.OuterUv.Z, fraction));
    }
}
