namespace kq.game.wordfilter;

/// <summary>Finds the words of a dictionary in texts.</summary>
public interface IWordFilter
{
    /// <summary>The text with a star for each character of each word.</summary>
    string replace(string str);
    bool contain(string str);
    void loadCfg(WordFilterCfg cfg);

    /// <summary>Marks each character of each word red. Returns whether there was one.</summary>
    bool replaceToRed(string str, out string s);
    void LoadDict(string[] arr);
}
