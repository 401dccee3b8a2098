namespace kq.game.wordfilter;

/// <summary>A node of the trie.</summary>
public sealed class dm_entry_t
{
    /// <summary>Its character.</summary>
    public int value;

    /// <summary>The word that ends here, or -1.</summary>
    public int lemma_pos = WordFilter.DM_LEMMA_NULL;

    /// <summary>The table of its children, or -1.</summary>
    public int suffix_pos = WordFilter.DM_SUFENTRY_NULL;
}
