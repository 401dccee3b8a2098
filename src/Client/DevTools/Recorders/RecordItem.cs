/// <summary>One click of a player, as the scripts have noted it.</summary>
/// <param name="ActionStr">The path of what was clicked.</param>
public sealed record RecordItem(int Index, string ActionStr, int UserLevel, string Time);
