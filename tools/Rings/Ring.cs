namespace Rings;

/// <summary>A layer of the client: folders that may call each other and the folders of all lower rings.</summary>
sealed record Ring(string Name, int Height, string[] Folders)
{
    static readonly Ring[] All =
    [
        new("ground", 0, ["Common", "Config", "Res", "Script", "Net", "Platform", "Builtin"]),
        new("stage", 1, ["UI", "Models", "Scene", "Skill", "Battle", "City", "WorldMap", "Siege"]),
        new("roof", 2, ["Boot", "DevTools"]),
    ];

    public static Ring? Of(string folder) => All.FirstOrDefault(ring => ring.Folders.Contains(folder));
}
