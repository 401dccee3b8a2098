namespace Engine;

public sealed record GameOptions
{
    public string Title { get; init; } = "";
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;

    /// <summary>A square picture file for the title bar and the task list.</summary>
    public byte[]? Icon { get; init; }

    /// <summary>Whether the game draws without a display.</summary>
    public bool Offscreen { get; init; }

    /// <summary>Reads "--size WxH" and "--offscreen"; other arguments are ignored.</summary>
    public static GameOptions Parse(string title, string[] args)
    {
        var options = new GameOptions { Title = title, Offscreen = args.Contains("--offscreen") };
        string[] size = args.SkipWhile(a => a != "--size").Skip(1).FirstOrDefault()?.Split('x') ?? [];
        return
            size.Length == 2
            && int.TryParse(size[0], out int width)
            && int.TryParse(size[1], out int height)
            && Math.Min(width, height) >= 64
            ? options with
            {
                Width = width,
                Height = height,
            }
            : options;
    }
}
