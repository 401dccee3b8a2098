using Engine;

namespace Walks;

/// <summary>What the command line asks for.</summary>
/// <param name="ByFinger">Whether a finger on a touch screen plays the walk in place of the mouse.</param>
sealed record Choice(string? Name, string? Shots, int Seed, bool ByFinger, GameOptions Window)
{
    public static Choice Parse(string[] args)
    {
        string? After(string word) =>
            Array.IndexOf(args, word) is >= 0 and var i && i + 1 < args.Length && !args[i + 1].StartsWith("--") ? args[i + 1] : null;
        int seed = int.TryParse(After("--seed"), out int given) ? given : 1;
        return new Choice(After("--walk"), After("--shots"), seed, args.Contains("--finger"), GameOptions.Parse("雁回关", args));
    }
}
