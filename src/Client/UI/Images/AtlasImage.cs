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
            // A new atlas under the same name is therefore not looked up until the image is next
            // enabled.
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
        // An empty name clears the override, but a name without an atlas leaves the override as it
        // was.
        if (string.IsNullOrEmpty(mSpriteName))
            OverrideSprite = null;
        else if (atlas != null)
            OverrideSprite = atlas.GetSprite(mSpriteName);
    }
}
