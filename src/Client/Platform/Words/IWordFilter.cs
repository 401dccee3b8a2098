namespace kq.game.wordfilter;

/// <summary>Finds the words of a dictionary in texts.</summary>
public interface IWordFilter
{
    /// <summary>Returns the text with a star for each character of each dictionary word.</summary>
    string replace(string str);
    bool contain(string str);
    void loadCfg(WordFilterCfg cfg);

    /// <summary>Marks each character of each dictionary word red. Returns whether a word was found.</summary>
    bool replaceToRed(string str, out string s);
    void LoadDict(string[] arr);
}
