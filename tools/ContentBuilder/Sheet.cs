/*
 * Draws overview pictures of the content and writes them as PNG files. Write chooses the sheets;
 * Sprites, Views and Strips each yield captioned cells, and Save lays these out in a grid. Figures
 * pass through Paint, which puts one posed set of faces on a blank picture with its shadow. The
 * order in which cells are yielded is their order on the sheet, so the column counts in Write must
 * fit the number of cells a figure or clip yields.
 */
using System.Numerics;
using SkiaSharp;

namespace ContentBuilder;

/// <summary>
/// Pictures for a look at the style as a whole: all sprites, every figure from four sides, every clip as a strip of frames.
/// </summary>
public sealed class Sheet(string content, Builder builder)
{
    const int StripFrames = 8;
    const int PlaySize = 80;
    /// <summary>
    /// The first angle also serves for the small picture and marks the cell that carries the name,
    /// so it must not occur twice.
    /// </summary>
    static readonly float[] sides = [150, 90, 20, 215];

    /// <summary>
    /// The picture belongs to the cell until Save has drawn and disposed it.
    /// </summary>
    sealed record Cell(string Caption, SKBitmap Picture);

    Palette Palette => builder.Figures.Palette;

    /// <summary>Writes the sheets into the folder. When figures are named, only those are drawn.</summary>
    public void Write(string folder, string[] figures)
    {
        // The list is made once, before any sheet is saved, and serves both the views and the
        // clips.
        var models = (figures.Length > 0 ? figures : builder.Figures.Names).Select(builder.Figures.Find).ToList();
        if (figures.Length == 0)
            Save(Path.Combine(folder, "sprites.png"), [.. Sprites()], 10, 170);
        // A figure yields one cell a side and a small one, 4 + 1 = 5, so 10 columns hold two
        // figures a row.
        Save(Path.Combine(folder, "figures.png"), [.. models.SelectMany(Views)], 2 * (sides.Length + 1), 200);
        // Strips relies on this filter: it reads Moves without a test for null.
        foreach (var model in models.Where(model => model.Moves != null))
            Save(Path.Combine(folder, $"clips_{model.Name}.png"), [.. Strips(model)], 2 * StripFrames, 150);
    }

    IEnumerable<Cell> Sprites() => Files.Below(content).SelectMany(builder.Sprites).Select(sprite => new Cell(sprite.Name, sprite.Picture));

    /// <summary>Draws a figure from four sides, and from the first again as small as it is seen in play.</summary>
    IEnumerable<Cell> Views(BlockModel model)
    {
        var faces = model.Faces(model.Pose());
        float extent = Extent(faces);
        // A face with n corners splits into n - 2 triangles, so a box of six four-cornered faces
        // counts 12.
        int triangles = faces.Sum(face => face.Corners.Length - 2);
        // The scale lets the figure's extent fill 160 of the 200 pixels, whatever its size in the
        // model.
        foreach (float yaw in sides)
            yield return new(yaw == sides[0] ? model.Name : "", Paint(faces, 200, 160 / extent, yaw));
        yield return new($"{triangles} triangles", Paint(faces, 200, PlaySize / extent, sides[0]));
    }

    IEnumerable<Cell> Strips(BlockModel model)
    {
        // One scale, taken from the rest pose, serves all clips, so that the figure keeps its size
        // from frame to frame.
        float scale = 92 / Extent(model.Faces(model.Pose()));
        foreach (var clip in model.Moves!.Clips)
            for (int i = 0; i < StripFrames; i++)
            {
                // A looping clip is cut into 8 parts and ends at 7/8, since 1 would show the first
                // frame again; any other is cut into 7, so that its last frame is the end pose.
                float part = i / (float)(clip.Loops ? StripFrames : StripFrames - 1);
                yield return new(
                    i == 0 ? clip.Name : $"{part * clip.Length:0.00}",
                    Paint(model.Faces(model.Pose(clip.Name, part)), 150, scale, 115)
                );
            }
    }

    /// <summary>The largest of height, width and depth.</summary>
    static float Extent(List<BlockFace> faces)
    {
        // There must be at least one corner, as Aggregate without a seed throws on an empty list.
        var corners = faces.SelectMany(face => face.Corners).ToList();
        var size = corners.Aggregate(Vector3.Max) - corners.Aggregate(Vector3.Min);
        // Width and depth count a tenth more than height: a figure 2 high and 2 wide has the
        // extent 2.2 and is drawn smaller to suit.
        return MathF.Max(size.Y, MathF.Max(size.X, size.Z) * 1.1f);
    }

    SKBitmap Paint(List<BlockFace> faces, int size, float scale, float yaw)
    {
        var picture = SpriteSource.Blank(size, size);
        float below = MathF.Min(0, faces.Min(face => face.Corners.Min(corner => corner.Y)));
        // With size 200 the ground is at 176; a figure that reaches down to -0.5 at scale 100 is
        // lifted by 50, to 126. Depths down to -0.3 change nothing.
        float ground = size * 0.88f + (below < -0.3f ? below * scale : 0); // lift a figure that reaches below its origin, like a weapon
        BlockPainter.Shadow(picture, size / 2f, ground, scale * 0.5f, Palette["ink"]);
        BlockPainter.Paint(picture, faces, size / 2f, ground, scale, yaw, 16, Palette["ink"]);
        return picture;
    }

    void Save(string file, List<Cell> cells, int columns, int size)
    {
        const int captionHeight = 18;
        int rowHeight = size + captionHeight;
        // The number of rows is rounded up: 11 cells in 10 columns give (11 + 9) / 10 = 2 rows.
        using var sheet = SpriteSource.Blank(columns * size, (cells.Count + columns - 1) / columns * rowHeight);
        using var canvas = new SKCanvas(sheet);
        using var font = new SKFont(SKTypeface.Default, 14);
        using var ink = new SKPaint { Color = Palette["ink"], IsAntialias = true };
        canvas.Clear(Palette.Mix(Palette["grass"], Palette["paper"], 0.45f));
        foreach (var (index, (caption, picture)) in cells.Index())
        {
            var cell = SKRect.Create(index % columns * size, index / columns * rowHeight, size, size);
            // Centred at its own size. A picture that does not fit the cell is shrunk below with
            // its proportions kept; a small one is not enlarged.
            var shown = SKRect.Create(cell.MidX - picture.Width / 2, cell.MidY - picture.Height / 2, picture.Width, picture.Height);
            canvas.DrawBitmap(
                picture,
                cell.Contains(shown) ? shown : cell.AspectFit(picture.Info.Size),
                new SKSamplingOptions(SKFilterMode.Linear),
                null
            );
            canvas.DrawText(caption, cell.MidX, cell.Bottom + 12, SKTextAlign.Center, font, ink);
            // Disposed as soon as it is drawn, so the cells cannot be used again after Save.
            picture.Dispose();
        }
        Files.Write(file, Builder.Png(sheet));
    }
}
