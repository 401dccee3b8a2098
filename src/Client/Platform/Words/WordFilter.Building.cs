namespace kq.game.wordfilter;

/// <summary>The part of the word filter that builds the dictionary.</summary>
public sealed partial class WordFilter
{
    /// <summary>
    /// For each hash slot, the number of the last trial that took the slot: trying a table size needs no table and no clearing.
    /// </summary>
    int[]? takenInTrial;
    int trial;

    /// <summary>Starts a new dictionary with the given words.</summary>
    public void LoadDict(string[] arr)
    {
        Init();
        for (int i = 0; i < arr.Length; i++)
        {
            if ((i + 1) % 1000 == 0)
                LoggerHelper.Debug($"cnt:{i + 1}");
            AddLemma(arr[i], 0);
        }
    }

    public void Init()
    {
        cfg = new WordFilterCfg();
        cfg.seinfo.Add(InitSufentry(1, DM_DENTRY_FIRST));
    }

    /// <summary>Returns 1 when the word was added, 0 when it is empty or known, -1 when the dictionary is damaged.</summary>
    public int AddLemma(string strTerm, int prop)
    {
        if (cfg == null)
            Init();
        if (string.IsNullOrEmpty(strTerm) || SeekLemma(strTerm) != DM_LEMMA_NULL)
            return 0;
        int node = DM_DENTRY_FIRST;
        foreach (char c in strTerm)
            if ((node = InsertDentry(node, c)) == DM_DENTRY_NULL)
                return DM_COMMON_NULL;
        cfg!.dentry[node].lemma_pos = cfg.lmlist.Count;
        cfg.lmlist.Add(new Lemma { prop = prop, len = strTerm.Length });
        return 1;
    }

    /// <summary>Returns a node's child for the character, created if need be; -1 when the tables cannot be compacted.</summary>
    public int InsertDentry(int lastpos, int value)
    {
        if (SeekEntry(lastpos, value) is var known and not DM_DENTRY_NULL)
            return known;
        if (cfg!.seinfo.Count > cfg.sebufsize && !ResizeInfo())
            return DM_DENTRY_NULL;
        if (TableOf(lastpos) == DM_SUFENTRY_NULL)
            Append(InitSufentry(1, lastpos));

        int child = cfg.dentry.Count;
        cfg.dentry.Add(new dm_entry_t { value = value });
        var table = cfg.seinfo[TableOf(lastpos)];
        if (table.hashList[value % table.hashsize] == DM_DENTRY_NULL)
            table.hashList[value % table.hashsize] = child;
        else
            Grow(table, child);
        return child;
    }

    /// <summary>Drops the tables that were replaced. Returns false when a table belongs to no node.</summary>
    public bool ResizeInfo()
    {
        var tables = cfg!.seinfo;
        if (tables.Exists(table => table.backsepos >= cfg.dentry.Count))
            return false;
        var used = tables.Where((table, place) => TableOf(table.backsepos) == place).ToList();
        tables.Clear();
        used.ForEach(Append);
        if (tables.Count > cfg.sebufsize / 2)
            cfg.sebufsize *= 2;
        return true;
    }

    public static sufentry InitSufentry(int hashsize, int backsepos)
    {
        var table = new sufentry
        {
            hashsize = hashsize,
            backsepos = backsepos,
            hashList = new int[hashsize],
        };
        Array.Fill(table.hashList, DM_DENTRY_NULL);
        return table;
    }

    /// <summary>Adds a table to the list and makes it the current table of its node.</summary>
    void Append(sufentry table)
    {
        if (table.backsepos == DM_DENTRY_FIRST)
            cfg!.entrance = cfg.seinfo.Count;
        else
            cfg!.dentry[table.backsepos].suffix_pos = cfg.seinfo.Count;
        cfg.seinfo.Add(table);
    }

    /// <summary>Replaces a table by the next larger one in which all children, the new one included, have a slot of their own.</summary>
    void Grow(sufentry table, int newChild)
    {
        int[] children = [newChild, .. table.hashList.Where(child => child != DM_DENTRY_NULL)];
        int[] characters = Array.ConvertAll(children, child => cfg!.dentry[child].value);
        int size = table.hashsize + 1;
        while (!Separates(characters, size))
            size++;
        var larger = InitSufentry(size, table.backsepos);
        for (int i = 0; i < children.Length; i++)
            larger.hashList[characters[i] % size] = children[i];
        Append(larger);
        table.hashList = []; // the replaced table stays in the list, but is never read again
    }

    bool Separates(int[] characters, int size)
    {
        takenInTrial ??= new int[char.MaxValue + 1];
        trial++;
        foreach (int character in characters)
        {
            ref int taken = ref takenInTrial[character % size];
            if (taken == trial)
                return false;
            taken = trial;
        }
        return true;
    }
}
