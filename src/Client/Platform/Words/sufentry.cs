namespace kq.game.wordfilter;

/// <summary>The children of a node: character c lies in slot c mod <see cref="hashsize"/>, and no two share a slot.</summary>
public sealed class sufentry
{
    public int hashsize;

    /// <summary>The node whose children they are; -2 for the root.</summary>
    public int backsepos;

    /// <summary>A node or -1 for each slot.</summary>
    public int[] hashList = [];
}
