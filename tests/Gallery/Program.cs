/*
 * Runs the gallery from the command line: it lists the scenes, shows them, or measures them with
 * FrameCost. The exit code is 2 for bad arguments, 1 if the window does not open for measuring or
 * an error was logged while showing, and otherwise 0 or the game's own code.
 */
using System.Globalization;
using Engine;
using Gallery;

// Numbers print with a point whatever the system's language, on this thread and on later ones.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

var choice = Choice.Parse(args);
if (choice.Fault != null)
{
    Console.Error.WriteLine(choice.Fault);
    return 2;
}
if (choice.ListOnly)
{
    foreach (var scene in GalleryScene.All)
        Console.WriteLine($"{scene.Name, -14} {scene.Shows}");
    return 0;
}
// Has to come before a scene is built, since scenes load built-in assets.
Assets.AddBuiltIn(typeof(GalleryScene).Assembly, "Gallery/");
var options = new GameOptions
{
    Title = "Gallery",
    Width = choice.Width,
    Height = choice.Height,
    Offscreen = choice.Offscreen,
};
if (!choice.Bench)
{
    using var watch = new ClientErrorWatch();
    void Open() => Showroom.Open(choice, watch);
    int code = choice is { Offscreen: true, Shots: not null } ? new DrivenGame().Run(options, Open) : GameWindow.Run(options, Open);
    // A complaint outweighs the game's own code, so a run that ended normally can still fail.
    if (watch.Complaint() is not { } complaint)
        return code;
    Console.Error.WriteLine("FAILED: " + complaint);
    return 1;
}

if (GameWindow.Open(options) is { } fault)
{
    Console.Error.WriteLine(fault);
    return 1;
}
foreach (var scene in GalleryScene.All.Where(s => choice.Scene == null || s.Name == choice.Scene))
{
    var cost = FrameCost.Of(scene.Build);
    Console.WriteLine(
        $"{scene.Name, -14} own time {cost.Own, 6:0.00} ms a frame, with the graphics driver {cost.Whole, 6:0.00} ms, {cost.Bytes, 6} bytes allocated"
    );
}
GameWindow.Close();
return 0;
