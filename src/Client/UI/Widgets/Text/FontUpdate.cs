/// <summary>Tells widgets that keep texture coordinates of glyphs when the glyph pages were laid out anew.</summary>
public sealed class FontUpdate
{
    static FontUpdate? current;

    readonly Dictionary<uint, Action<Font>> dic = [];

    /// <summary>The last key that was handed out.</summary>
    uint indexkey;

    FontUpdate() => Font.TextureRebuilt += rebuildFont;

    public static FontUpdate instance => current ??= new FontUpdate();

    /// <summary>Adds a callback, and returns the key for <see cref="RemoveFontRebuilt"/>.</summary>
    public uint AddFontRebuilt(Action<Font> action)
    {
        dic[++indexkey] = action;
        return indexkey;
    }

    public void RemoveFontRebuilt(uint key)
    {
        dic.Remove(key);
        if (dic.Count > 0)
            return;
        indexkey = 0;
        if (LoggerHelper.CheckLogLv(LogLevel.DEBUG))
            Log.Info("clear RemoveFontRebuilt");
    }

    public void rebuildFont(Font font)
    {
        foreach (var action in dic.Values.ToArray()) // widgets may come and go meanwhile
            action(font);
    }

    public static void Reset()
    {
        if (current != null)
            Font.TextureRebuilt -= current.rebuildFont;
        current = null;
    }
}
