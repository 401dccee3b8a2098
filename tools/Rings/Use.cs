namespace Rings;

/// <summary>A place in one folder that names a type or member of another.</summary>
sealed record Use(string File, int Line, string From, string To, string Name, bool InStaticInitialiser)
{
    /// <summary>The rule that this use breaks; null when it breaks none.</summary>
    public string? Fault
    {
        get
        {
            if (Ring.Of(From) is { } from && Ring.Of(To) is { } to && to.Height > from.Height)
                return $"{From} ({from.Name}) calls {To} ({to.Name})";
            // the order in which static initialisers run cannot be controlled
            return InStaticInitialiser && To != "Common" ? $"a static initialiser of {From} calls {To}" : null;
        }
    }
}
