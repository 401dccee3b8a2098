namespace kq.game.wordfilter;

/// <summary>A word of the dictionary, or one occurrence of the word in a text.</summary>
public sealed class Lemma
{
    public int prop;
    public int len;

    /// <summary>The index in the text at which the occurrence starts.</summary>
    public int poff;
}
