namespace kq.game.wordfilter;

/// <summary>A whole dictionary. Nodes, tables and words refer to each other by their places in these lists.</summary>
public sealed class WordFilterCfg
{
    public readonly List<dm_entry_t> dentry = [];

    /// <summary>Also holds tables that were replaced, until there are more than <see cref="sebufsize"/>.</summary>
    public readonly List<sufentry> seinfo = [];
    public readonly List<Lemma> lmlist = [];
    public int sebufsize = WordFilter.DM_DEFAULT_SEBUFSIZE;

    /// <summary>The root's table.</summary>
    public int entrance;
}
