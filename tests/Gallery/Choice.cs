/*
 * Turns the command line into one record that tells the gallery what to open. Parse reads from
 * left to right and stops at the first fault, which it stores as a message instead of throwing.
 * The caller has to look at Fault first, since the other properties may be only partly filled when
 * it is set.
 */
using Engine;

namespace Gallery;

/// <summary>What the command line asks for.</summary>
sealed record Choice
{
    public string? Scene { get; private set; }
    public string? Shots { get; private set; }
    public int Width { get; private set; } = 1280;
    public int Height { get; private set; } = 720;
    public bool Offscreen { get; private set; }
    public bool Bench { get; private set; }
    public bool ListOnly { get; private set; }
    public string? Fault { get; private set; }

    public static Choice Parse(string[] args)
    {
        var c = new Choice();
        for (int i = 0; i < args.Length && c.Fault == null; i++)
        {
            // A value is the following argument unless that begins with a dash, so "--gallery
            // --bench" leaves Scene null and still reads --bench.
            string? next = i + 1 < args.Length && !args[i + 1].StartsWith('-') ? args[i + 1] : null;
            switch (args[i])
            {
                case "--gallery":
                    if (next != null)
                    {
                        c.ChooseScene(next);
                        i++;
                    }
                    break;
                case "--shots":
                    if (next == null)
                        c.Fault = "--shots needs a folder";
                    else
                    {
                        c.Shots = next;
                        i++;
                    }
                    break;
                case "--size":
                    c.ReadSize(next);
                    // Skips the value even if there was none, which does no harm: ReadSize has
                    // then set Fault and the loop ends.
                    i++;
                    break;
                case "--offscreen":
                    c.Offscreen = true;
                    break;
                case "--bench":
                    c.Bench = true;
                    break;
                default:
                    c.Fault = $"unknown argument {args[i]}: see ./play --help";
                    break;
            }
        }
        return c;
    }

    void ChooseScene(string name)
    {
        // The name "list" is reserved and is not looked up among the scenes.
        ListOnly = name == "list";
        Scene = name;
        if (!ListOnly && GalleryScene.Find(name) == null)
            Fault = $"no scene \"{name}\": ./play --gallery list prints the names";
    }

    void ReadSize(string? text)
    {
        // "1280x720" gives two parts; a missing value gives none and ends in the fault, as does a
        // side below 64.
        var parts = text?.Split('x') ?? [];
        if (parts.Length == 2 && int.TryParse(parts[0], out int w) && int.TryParse(parts[1], out int h) && w >= 64 && h >= 64)
            (Width, Height) = (w, h);
        else
            Fault = "--size needs a width and a height, such as 1280x720";
    }
}
