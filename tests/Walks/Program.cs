using System.Globalization;
using Engine;
using Walks;

// Plays one walk in the real game, with the real server: `--walk NAME`.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;

var choice = Choice.Parse(args);
string file = $"content/walks/{choice.Name}.walk";
if (choice.Name == null || !File.Exists(file))
{
    Console.Error.WriteLine(
        "Walks: " + string.Join(", ", Directory.GetFiles("content/walks", "*.walk").Select(Path.GetFileNameWithoutExtension).Order())
    );
    return 2;
}
var commands = Script.Read(file);
bool packaged = commands[0].Name == "packaged";
if (packaged)
    commands.RemoveAt(0);
using var home = new Home(packaged);
using var watch = new ClientErrorWatch();
int code = GameWindow.Run(
    choice.Window,
    () =>
    {
        BuiltinFiles.Start();
        Walker.Begin(commands, home, watch, choice.Shots);
    }
);
if (Walker.Fault != null)
    Console.Error.WriteLine("FAILED at " + Walker.Fault);
return Walker.Fault != null ? 1 : code;
