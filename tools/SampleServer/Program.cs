using SampleServer;

// The sample world's server for a person who plays: login 9101, gateway 9102, web 9180, all on this computer only.
// Lines typed here are switches; the program ends with its input, so it ends with the game that started it.
string packages = args.Length > 0 ? args[0] : "artifacts/content/packages";
using var game = new GameServer();
using var web = new WebServer(game, packages);
game.Told += Console.WriteLine;
web.Told += Console.WriteLine;
game.Start();
web.Start();
Console.WriteLine("ready");
while (Console.ReadLine() is { } line) Console.WriteLine(web.Switch(line));
