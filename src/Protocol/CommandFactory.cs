namespace ProtoCmd;

/// <summary>The registry of all message classes, by category and number.</summary>
public static partial class CommandFactory
{
    /// <summary>
    /// Returns the message class of a category and number; null when there is none. A number above 255 carries into the category: category
    /// 0 with number 260 finds category 1, number 4.
    /// </summary>
    public static Type? getType(uint byCmd, uint byParam)
    {
        uint key = byCmd * 256 + byParam;
        return Find(key >> 8, key & 255);
    }
}
