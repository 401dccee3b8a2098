using System.Numerics;

namespace Walks;

/// <summary>One command of a walk: an action or a check.</summary>
/// <param name="Source">The file and line of the command.</param>
/// <param name="Text">All that follows the name.</param>
/// <param name="Words">The text split into words; text in double quotes is one word.</param>
sealed record Command(string Source, string Name, string Text, string[] Words)
{
    public string this[int i] => i < Words.Length ? Words[i] : throw new WalkFailure($"{Name} needs more words");

    public string? Optional(int i) => Words.ElementAtOrDefault(i);

    /// <summary>Returns word <paramref name="i"/> as a number; the fallback when there is none, or another word stands there.</summary>
    public float Number(int i, float fallback) => float.TryParse(Optional(i), out float number) ? number : fallback;

    public float Number(int i) => float.Parse(this[i]);

    /// <summary>Returns the number behind a keyword, as in "rest 0.5"; 0 without the keyword.</summary>
    public float NumberAfter(string keyword) => Array.IndexOf(Words, keyword) is >= 0 and var i ? Number(i + 1) : 0;

    /// <summary>Reads "x,y".</summary>
    public static Vector2? Pair(string word) =>
        word.Split(',') is [var x, var y] && float.TryParse(x, out float first) && float.TryParse(y, out float second)
            ? new(first, second)
            : null;

    public override string ToString() => $"{Source}: {Name} {Text}";
}
