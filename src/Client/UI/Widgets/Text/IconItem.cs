using kq.res;

namespace uiext;

/// <summary>One picture in the text of a <see cref="TextWithIcon"/>: loads what its tag names and stands on its placeholder.</summary>
sealed class IconItem(Image img)
{
    const string ValueMark = " img=";
    const string EmojiCategory = "emoji";

    /// <summary>Smaller changes of size and position are not written.</summary>
    const float Tolerance = 0.01f;

    public readonly Image img = img;

    /// <summary>Position of the tag in the label's shown text.</summary>
    int start;

    /// <summary>The emoji that is playing; the image's sprite is only its frame of the moment.</summary>
    string? emoji;

    /// <summary>Whether the tag's value had three parts, as in "icons.gold.big".</summary>
    public bool IsBig { get; private set; }

    /// <summary>Returns false when the tag names a picture that is not there; the image shows the placeholder picture then.</summary>
    public bool Show(ReadOnlySpan<char> tag, int position)
    {
        start = position;
        IsBig = false;
        img.Rect.SizeDelta = Vector2.One;
        string[] parts = AssetLoader2.Instance != null ? ValueOf(tag)?.Split('.') ?? [] : [];
        string? category = parts.Length > 1 ? parts[0] : TextWithIcon.DefaultSpriteCat;
        if (parts.Length == 0 || category == null)
        {
            StopEmoji();
            img.Sprite = null;
            return true;
        }
        string sprite = parts.Length > 1 ? parts[1] : parts[0];
        if (category == EmojiCategory)
            return ShowEmoji(sprite);
        StopEmoji();
        IsBig = parts.Length == 3;
        return ShowSprite(category.ToLowerInvariant(), sprite);
    }

    /// <summary>
    /// Sizes and places the picture: the longer side is as long as the placeholder is wide, and the picture stands on the middle of the
    /// placeholder's bottom edge.
    /// </summary>
    /// <param name="labelCenter">The centre of the label, in its own space.</param>
    public void Place(TextLayout layout, Vector2 labelCenter)
    {
        if (img == null || img.Sprite == null)
            return;
        var size = Vector2.Zero;
        if (FindPlaceholder(layout) is { } box)
        {
            var natural = img.Sprite.Size;
            float scale = box.Width / Math.Max(natural.X, natural.Y);
            size = natural * (scale > 0 ? scale : 1);
            var position = new Vector2(box.Center.X, box.Y + size.Y / 2) - labelCenter;
            if (Vector2.Distance(position, img.Rect.AnchoredPosition) > Tolerance)
                img.Rect.AnchoredPosition = position;
        }
        if (Vector2.Distance(size, img.Rect.SizeDelta) <= Tolerance)
            return;
        img.Rect.SizeDelta = size;
        img.Rebuild(); // the meshes of this frame are being built: left to itself, the picture would come a frame after the words
    }

    /// <summary>Returns the placeholder's box; null when the label has cut the placeholder off, or prints its tags as text.</summary>
    Rect? FindPlaceholder(TextLayout layout)
    {
        int character = layout.CharacterOfSource(start);
        var glyphs = layout.Glyphs;
        // some characters have no glyph, so a character's glyph lies at the character's index or before it
        for (int i = Math.Min(character, glyphs.Count - 1); i >= 0 && glyphs[i].CharacterIndex >= character; i--)
            if (glyphs[i].CharacterIndex == character && !glyphs[i].Visible)
                return glyphs[i].Box;
        return null;
    }

    /// <summary>Returns the tag's value, from behind " img=" to the next blank; null when there is none.</summary>
    static string? ValueOf(ReadOnlySpan<char> tag)
    {
        int mark = tag.IndexOf(ValueMark);
        if (mark < 0)
            return null;
        var rest = tag[(mark + ValueMark.Length)..];
        int blank = rest.IndexOf(' ');
        return blank < 0 ? null : rest[..blank].ToString();
    }

    /// <summary>Shows an emoji: "e12" plays the frames e1 to e12; a name without a number stands still.</summary>
    bool ShowEmoji(string name)
    {
        if (emoji == name && img.Sprite != null)
            return true;
        emoji = name;
        bool isKnown = ShowSprite(EmojiCategory, name);
        int digits = name.Length < 2 ? 0 : name.AsSpan(1).IndexOfAnyInRange('0', '9') + 1;
        int frames = digits > 0 && int.TryParse(name.AsSpan(digits), out int number) ? number : 0;
        img.GameObject.GetOrAdd<UIFrameImages>().Play(EmojiCategory, name[..digits], frames, true);
        return isKnown;
    }

    bool ShowSprite(string category, string name)
    {
        bool isKnown = SpritePool.instance.HasSprite(category, name);
        if (isKnown)
            SpritePool.instance.SetSprite(category, name, img);
        else
            SpritePool.instance.setNullSprite(img);
        return isKnown;
    }

    void StopEmoji()
    {
        emoji = null;
        EngineObject.Destroy(img.GetComponent<UIFrameImages>());
    }
}
