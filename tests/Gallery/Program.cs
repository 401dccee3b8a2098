using System.Globalization;
using Engine;
using Gallery;

CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

var choice = Choice.Parse(args);
if (choice.Fault != null)
{
    Console.Error.WriteLine(choice.Fault);
    return 2;
}
if (choice.ListOnly)
{
    foreach (var scene in GalleryScene.All) Console.WriteLine($"{scene.Name,-14} {scene.Shows}");
    return 0;
}
var options = new GameOptions { Title = "Gallery", Width = choice.Width, Height = choice.Height, Offscreen = choice.Offscreen };
return choice.Bench ? FrameBench.Run(choice, options) : GameWindow.Run(options, () => Showroom.Open(choice));
