namespace kq.model;

/// <summary>A request to choose heroes for a battle. Nothing here uses it; choosing heroes is left to the scripts.</summary>
public class SelectHeroInfo
{
    public int tp;

    /// <summary>A <see cref="CompaignData"/> or an <see cref="ArenaData"/>.</summary>
    public object? data;
    public uint[]? heros;
    public bool isDefender;

    public record struct CompaignData(ChapterConfig? chapter, CompaignConfig? comp);

    public record struct ArenaData(int defenderID, int defenderRank, List<uint>? arrDefender);
}
