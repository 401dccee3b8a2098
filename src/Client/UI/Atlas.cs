/// <summary>A fixed set of sprites, found by name.</summary>
[Authored]
public partial class Atlas : Component
{
    public List<Sprite> sprites = [];
    Dictionary<string, Sprite>? spriteDict;

    /// <summary>The last one when several share the name.</summary>
    public Sprite? GetSprite(string name)
    {
        if (spriteDict == null)
        {
            spriteDict = [];
            foreach (var sprite in sprites)
                if (sprite != null)
                    spriteDict[sprite.Name] = sprite;
        }
        return spriteDict.GetValueOrDefault(name);
    }
}

/// <summary>An image that shows a sprite of its atlas by name.</summary>
public partial class AtlasImage : Image
{
    [Authored]
    public Atlas? atlas;

    [Authored]
    public string mSpriteName = "";

    public string spriteName
    {
        get => mSpriteName;
        set
        {
            if (mSpriteName == value)
                return;
            mSpriteName = value;
            Show();
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    void Show()
    {
        if (string.IsNullOrEmpty(mSpriteName))
            OverrideSprite = null;
        else if (atlas != null)
            OverrideSprite = atlas.GetSprite(mSpriteName);
    }
}
