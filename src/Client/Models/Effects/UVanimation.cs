/// <summary>Scrolls the two textures of its renderer's material with the game's clock.</summary>
[Authored]
public partial class UVanimation : Component
{
    const string FIRST = "_MainTex";
    const string SECOND = "_TEX2";

    public Vector2 Tex1speed;
    public Vector2 Tex2speed;
    public Vector2 TEX1uvoffset;
    public Vector2 TEX2uvoffset;
    public Vector2 TEX1uvScale = Vector2.One;
    public Vector2 TEX2uvScale = Vector2.One;
    public Color Tex1color;
    public Color Tex2color;

    Material? mat;

    /// <summary>
    /// Sets the material up at every showing, not only once: the pool takes the renderer's own material away when the model is given back.
    /// </summary>
    protected override void OnEnabled()
    {
        var material = GetComponent<Renderer>()?.Material;
        if (material == null || material == mat)
            return;
        mat = material;
        mat.SetTextureScale(FIRST, TEX1uvScale);
        mat.SetTextureScale(SECOND, TEX2uvScale);
        mat.SetColor("_TintColor", Tex1color);
        mat.SetColor("_2Color", Tex2color);
    }

    protected override void OnUpdate()
    {
        TEX1uvoffset = Tex1speed * Time.Now;
        TEX2uvoffset = Tex2speed * Time.Now;
        mat?.SetTextureOffset(FIRST, TEX1uvoffset);
        mat?.SetTextureOffset(SECOND, TEX2uvoffset);
    }
}
