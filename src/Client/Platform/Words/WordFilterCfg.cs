namespace kq.game.wordfilter;

/// <summary>A whole dictionary of the word filter. Nodes, tables and words refer to each other by their indices in the lists.</summary>
public sealed class WordFilterCfg
{
    public readonly List<dm_entry_t> dentry = [];

    /// <summary>The tables of children. Replaced tables stay until the list is longer than <see cref="sebufsize"/>.</summary>
    public readonly List<sufentry> seinfo = [];
    public readonly List<Lemma> lmlist = [];
    public int sebufsize = WordFilter.DM_DEFAULT_SEBUFSIZE;

    /// <summary>The index of the root's table in <see cref="seinfo"/>.</summary>
    public int entrance;
}
