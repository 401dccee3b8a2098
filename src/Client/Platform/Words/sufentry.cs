namespace kq.game.wordfilter;

/// <summary>The children of a node: character c lies in slot c mod <see cref="hashsize"/>, and no two share a slot.</summary>
public sealed class sufentry
{
    public int hashsize;

    /// <summary>The index of the node that owns this table; -2 for the root.</summary>
    public int backsepos;

    /// <summary>For each slot, the index of a child node or -1.</summary>
    public int[] hashList = [];
}
