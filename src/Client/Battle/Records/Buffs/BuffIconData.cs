namespace kq;

/// <summary>One buff in the icon row over a hero.</summary>
public class BuffIconData
{
    public int buffId;

    /// <summary>The sprite names of the icons, one for each effect row of the buff.</summary>
    public string?[] buffIcon = [];

    /// <summary>The stack count that is shown.</summary>
    public int mark;
    public int overlayerCount;
}
