using kq.res;

/// <summary>Pictures, colours, fonts, and single assets. Colours are "RRGGBBAA".</summary>
public static partial class LuaUtil
{
    public static void SetImage(Image? image, string category, string spriteName)
    {
        if (image != null)
            SpritePool.instance.SetSprite(category.ToLowerInvariant(), spriteName, image);
    }

    public static void SetSpriteRenderer(SpriteRenderer? image, string category, string spriteName)
    {
        if (image != null)
            SpritePool.instance.SetSprite(category.ToLowerInvariant(), spriteName, image);
    }

    /// <summary>
    /// Shows a sprite, without lower-casing the category. With a callback, the script gets the sprite and the element stays as it is.
    /// </summary>
    public static void GetSprite(string category, string spriteName, Component target, LuaFunctionRef? callback = null) =>
        SpritePool.instance.SetSprite(category, spriteName, target, callback);

    public static bool CheckImage(string category, string spriteName) => SpritePool.instance.CheckImage(category, spriteName);

    public static void SetRawImage(RawImage? image, string? category, string? texName)
    {
        if (image == null)
            return;
        if (string.IsNullOrEmpty(texName) || string.IsNullOrEmpty(category))
            image.Texture = null;
        else
            SpritePool.instance.SetRawImage(category.ToLowerInvariant(), texName, image);
    }

    public static void SetRawTexture(RawImage? image, string? texName)
    {
        if (image == null)
            return;
        image.Texture = string.IsNullOrEmpty(texName)
            ? null
            : AssetLoader2.Instance?.loadUIObject("texture/" + texName + ".vaskel", texName, typeof(Texture)) as Texture;
    }

    public static Sprite TextureToSprite(Texture texture) => Sprite.Of((Texture2D)texture, Vector2.Zero);

    /// <summary>Shrinks the picture within its own texture. Only code that reads the pixels sees the change.</summary>
    public static Texture2D? TextureCut(Texture2D? texture, int newWidth, int newHeight)
    {
        if (texture == null)
            return null;
        int w = texture.Width;
        int h = texture.Height;
        byte[] old = texture.GetPixels(0, 0, w, h);
        byte[] cut = new byte[old.Length];
        float perX = 1 / ((float)newWidth / w);
        float perY = 1 / ((float)newHeight / h);
        for (int y = 0; y < h; y++)
        for (int x = 0; x < w; x++)
            old.AsSpan((Inside((int)(y * perY), h) * w + Inside((int)(x * perX), w)) * 4, 4).CopyTo(cut.AsSpan((y * w + x) * 4));
        texture.SetPixels(0, 0, w, h, cut);
        return texture;

        int Inside(int at, int size) => texture.Wrap == TextureWrap.Repeat ? at % size : Math.Min(at, size - 1);
    }

    public static int GetLightMapCount() => LightMaps.Maps.Length;

    public static void SetImgAlpha(Image image, float alpha) => image.Color = image.Color.WithAlpha(alpha);

    public static void SetRawImageAlpha(RawImage? image, float alpha)
    {
        if (image != null)
            image.Color = image.Color.WithAlpha(alpha);
    }

    public static void SetImageColor(Image image, string color) => image.Color = ReadColor(color);

    /// <summary>Colours the raw images in and below the object; other images keep their colour.</summary>
    public static void SetImgColor(GameObject go, string color)
    {
        var value = ReadColor(color);
        foreach (var image in go.GetComponentsInChildren<RawImage>())
            image.Color = value;
    }

    public static void SetBlack(GameObject go, bool black)
    {
        foreach (var image in go.GetComponentsInChildren<Image>())
            image.Color = black ? Color.Black : Color.White;
    }

    /// <summary>Gives the object's graphic a gradient. The colours are tables with r, g, b and a from 0 to 255.</summary>
    public static void SetGradient(GameObject go, LuaTableRef top, LuaTableRef bottom)
    {
        var gradient = go.GetOrAdd<Gradient>();
        gradient.topColor = Read(top);
        gradient.bottomColor = Read(bottom);

        static Color Read(LuaTableRef color) =>
            Color.FromBytes(Channel(color, "r"), Channel(color, "g"), Channel(color, "b"), Channel(color, "a"));
        static int Channel(LuaTableRef color, string name) => (byte)Int(color.Get(name));
    }

    /// <summary>Turns an image into a cool-down mask.</summary>
    public static void SetColdMask(Image? image, int method)
    {
        if (image == null)
            return;
        image.Type = ImageType.Filled;
        image.FillMethod = (FillMethod)method;
    }

    public static void setFont(Text text, string fontName)
    {
        if (fontName == "")
            fontName = "tsyt";
        text.Font = AssetLoader2.Instance?.loadUIObject("font/ttf/" + fontName + ".vaskel", fontName, typeof(Font)) as Font;
    }

    /// <summary>Renders the glyphs of these characters ahead of their use.</summary>
    public static void PrepareFont(Text text, string characters, int size) => text.Font?.RequestCharacters(characters, size);

    /// <summary>Returns a new copy of an interface template; null when there is none.</summary>
    public static GameObject? LoadPrefab(string path)
    {
        return Load() ?? Load();

        GameObject? Load() => AssetLoader2.Instance?.LoadUI(TemplatePath.Bundle(path), TemplatePath.Last(path), typeof(GameObject));
    }

    public static GameObject? LoadAsset(Bundle bundle, string name) => bundle.Load<GameObject>(name);

    /// <summary>Unloads the asset as soon as nothing uses it any more.</summary>
    public static void UnloadAsset(EngineObject? asset) => Assets.Unload(asset);

    public static void UnloadUnusedRes() => Assets.UnloadUnused();

    public static void ClearMemory()
    {
        GC.Collect();
        Assets.UnloadUnused();
        LuaManager.Instance?.LuaGC();
    }

    static Color ReadColor(string text) =>
        Color.TryParse(text.AsSpan(0, 8), out var color) ? color : throw new FormatException("no colour: " + text);
}
