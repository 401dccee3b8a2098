namespace kq.game.wordfilter;

/// <summary>A word of the dictionary, or one occurrence of it.</summary>
public sealed class Lemma
{
    public int prop;
    public int len;

    /// <summary>Where the occurrence starts.</summary>
    public int poff;
}
