namespace kq.game.wordfilter;

/// <summary>Searches texts with a trie of characters, at one division and one comparison a character.</summary>
public sealed partial class WordFilter : IWordFilter
{
    public const int DM_DENTRY_NULL = -1;
    public const int DM_DENTRY_FIRST = -2;
    public const int DM_SUFENTRY_NULL = -1;
    public const int DM_LEMMA_NULL = -1;
    public const int DM_COMMON_NULL = -1;

    /// <summary>Search mode: the longest word at each position, without overlaps.</summary>
    public const int DM_OUT_FMM = 1;
    public const int DM_OUT_ALL = 2;

    /// <summary>Search mode: only the first word.</summary>
    public const int DM_OUT_CONTAIN = 3;
    public const string DEFAULT_REPLACEMENT = "*";
    public const int DM_DEFAULT_SEBUFSIZE = 1024000;

    WordFilterCfg? cfg;

    /// <summary>Uses the given dictionary, which is shared and not copied.</summary>
    public void loadCfg(WordFilterCfg cfg) => this.cfg = cfg;

    public bool contain(string str) => Search(str, DM_OUT_CONTAIN).Count > 0;

    public string replace(string str)
    {
        char[]? masked = null;
        for (int from = 0; NextLongest(str, ref from) is { } word; from += word.len)
            Array.Fill(masked ??= str.ToCharArray(), DEFAULT_REPLACEMENT[0], from, word.len);
        return masked == null ? str : new string(masked);
    }

    public bool replaceToRed(string str, out string s)
    {
        var marked = new System.Text.StringBuilder();
        int copied = 0;
        foreach (var match in Search(str, DM_OUT_FMM))
        {
            marked.Append(str, copied, match.poff - copied);
            foreach (var character in str.AsSpan(match.poff, match.len).EnumerateRunes())
                marked.Append("<font color='#ff0000'>").Append(character.ToString()).Append("</font>");
            copied = match.poff + match.len;
        }
        s = marked.Append(str, copied, str.Length - copied).ToString();
        return copied > 0;
    }

    /// <summary>Returns the occurrences of words in the text, ordered by start and then by length; none for an unknown mode.</summary>
    public List<Lemma> Search(string inbuf, int opertype)
    {
        switch (opertype)
        {
            case DM_OUT_FMM:
                var matches = new List<Lemma>();
                for (int from = 0; NextLongest(inbuf, ref from) is { } word; from += word.len)
                    matches.Add(Occurrence(word, from));
                return matches;
            case DM_OUT_ALL:
                return [.. AllOccurrences(inbuf)];
            case DM_OUT_CONTAIN:
                return [.. AllOccurrences(inbuf).Take(1)];
            default:
                return [];
        }
    }

    /// <summary>Returns the word's index in the dictionary, or -1.</summary>
    public int SeekLemma(string term)
    {
        int node = DM_DENTRY_FIRST;
        foreach (char c in term)
            if ((node = SeekEntry(node, c)) == DM_DENTRY_NULL)
                return DM_LEMMA_NULL;
        return node == DM_DENTRY_FIRST ? DM_LEMMA_NULL : cfg!.dentry[node].lemma_pos;
    }

    /// <summary>Returns the child of a node, or of the root, for a character; -1 when there is none.</summary>
    public int SeekEntry(int lde, int value)
    {
        if (cfg == null || TableOf(lde) == DM_SUFENTRY_NULL)
            return DM_DENTRY_NULL;
        var table = cfg.seinfo[TableOf(lde)];
        int child = table.hashList[value % table.hashsize];
        return child != DM_DENTRY_NULL && cfg.dentry[child].value == value ? child : DM_DENTRY_NULL;
    }

    static Lemma Occurrence(Lemma word, int start) =>
        new()
        {
            prop = word.prop,
            len = word.len,
            poff = start,
        };

    int TableOf(int node) => node == DM_DENTRY_FIRST ? cfg!.entrance : cfg!.dentry[node].suffix_pos;

    Lemma? WordEndingAt(int node) => cfg!.dentry[node].lemma_pos is var word and not DM_LEMMA_NULL ? cfg.lmlist[word] : null;

    /// <summary>Moves <paramref name="start"/> on to the next position where a word begins, and returns the longest word there.</summary>
    Lemma? NextLongest(string text, ref int start)
    {
        for (; start < text.Length; start++)
        {
            Lemma? longest = null;
            int node = DM_DENTRY_FIRST;
            for (int i = start; i < text.Length && (node = SeekEntry(node, text[i])) != DM_DENTRY_NULL; i++)
                longest = WordEndingAt(node) ?? longest;
            if (longest != null)
                return longest;
        }
        return null;
    }

    IEnumerable<Lemma> AllOccurrences(string text)
    {
        for (int start = 0; start < text.Length; start++)
        {
            int node = DM_DENTRY_FIRST;
            for (int i = start; i < text.Length && (node = SeekEntry(node, text[i])) != DM_DENTRY_NULL; i++)
                if (WordEndingAt(node) is { } word)
                    yield return Occurrence(word, start);
        }
    }
}
