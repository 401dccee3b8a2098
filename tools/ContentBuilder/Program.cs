using ContentBuilder;
using SkiaSharp;

// One line a command: what it is called, what it does, and the code.
(string Name, string Help, Func<string[], int> Run)[] commands =
[
    ("tables", "FOLDER DATABASE: the game tables from their CSV files", a => { Tables.Build(a[0], a[1]); return 0; }),
    ("paint", "SOURCE PICTURE: draws one landscape, sprite or figure", Paint),
    ("sheet", "PICTURE: all sprites and figures in one picture", a => { var p = Palette.Read("content/palette.txt"); Sheet.Write(a[0], "content", p, Models(p)); return 0; }),
];

var command = commands.FirstOrDefault(c => args.Length > 0 && c.Name == args[0]);
if (command.Run != null) return command.Run(args[1..]);
Console.Error.WriteLine("usage: ContentBuilder COMMAND …");
foreach (var c in commands) Console.Error.WriteLine($"  {c.Name,-8} {c.Help}");
return 2;

static int Paint(string[] args)
{
    var palette = Palette.Read("content/palette.txt");
    SKBitmap picture = args[0].EndsWith(".land.xml") ? new Landscape(palette, Models(palette)).Render(args[0]) : new Svg(args[0], File.ReadAllText(args[0]), palette).Render(2);
    File.WriteAllBytes(args[1], picture.Encode(SKEncodedImageFormat.Png, 100).ToArray());
    return 0;
}

static Func<string, BlockModel> Models(Palette palette) =>
    name => new(Directory.GetFiles("content", name + ".figure.xml", SearchOption.AllDirectories)[0], palette, "content/parts");
