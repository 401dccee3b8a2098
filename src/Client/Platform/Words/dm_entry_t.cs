namespace kq.game.wordfilter;

/// <summary>A node of the word filter's trie.</summary>
public sealed class dm_entry_t
{
    /// <summary>The node's character.</summary>
    public int value;

    /// <summary>The index of the word that ends at this node, or -1.</summary>
    public int lemma_pos = WordFilter.DM_LEMMA_NULL;

    /// <summary>The index of the table of the node's children, or -1.</summary>
    public int suffix_pos = WordFilter.DM_SUFENTRY_NULL;
}
