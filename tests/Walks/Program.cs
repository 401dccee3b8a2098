/*
 * Turns the chosen walk's outcome into an exit code: 0 for a pass, 1 for a fault, 2 when the name
 * is missing or unknown. A fault is either the verdict that Play returns or the message of a walk
 * or content failure, even one wrapped in other exceptions. Other exceptions are not caught here.
 */
using System.Globalization;
using Engine;
using Walks;

// Plays one walk in the real game, with the real server: `--walk NAME`. See docs/walks.md.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

var choice = Choice.Parse(args);
if (choice.Name == null || !Script.Names.Contains(choice.Name))
{
    Console.Error.WriteLine("Walks: " + string.Join(", ", Script.Names));
    return 2;
}

string? fault;
try
{
    fault = Play(choice);
}
catch (Exception e) when (e.GetBaseException() is WalkFailure or ContentBuilder.SourceException)
{
    fault = e.GetBaseException().Message;
}
Console.WriteLine(fault != null ? "FAILED at " + fault : $"Passed: {Time.FrameCount} frames, {CameraFrame.DrawnFrames} drawn");
return fault != null ? 1 : 0;

// Returns what went wrong, or null.
static string? Play(Choice choice)
{
    var commands = Script.Read(choice.Name!);
    var driven = choice.Window.Offscreen ? new DrivenGame() : null;
    bool OpensWith(string name) => Script.Opening(commands).Any(command => command.Name == name);
    // The opening commands are looked up first because Home installs the content in its
    // constructor. Offscreen, its server runs on the driven game's clock instead of the system's.
    using var home = new Home(OpensWith("packaged"), driven?.Clock ?? TimeProvider.System, OpensWith("developer"));
    using var watch = new ClientErrorWatch();
    var walker = new Walker(commands, home, watch, new Eyes(choice.Shots), new Hands(choice.ByFinger), choice.Seed);
    void Start()
    {
        BuiltinFiles.Start();
        walker.Begin();
    }
    // The value of the run is dropped; the walker's verdict alone decides.
    _ = driven != null ? driven.Run(choice.Window, Start) : GameWindow.Run(choice.Window, Start);
    return walker.Verdict();
}
