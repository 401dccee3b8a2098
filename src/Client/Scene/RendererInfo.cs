/// <summary>
/// Ties a renderer to a light map by its index in the LightMapChecker's own list, before the
/// scene's existing maps are counted in.
/// </summary>
[LuaVisible("LightMapChecker.RendererInfo"), Authored]
public class RendererInfo
{
    public Renderer renderer;
    public int lightmapIndex;
    public Vector4 lightmapOffsetScale = new(1, 1, 0, 0);
}
