using System.Net;
using SampleServer;

// The sample world's server for a person who plays: login 9101, gateway 9102, web 9180, all on this computer only. Another login port moves
// all three, so that two servers can run side by side: SampleServer artifacts/packages 9201.
// Lines typed here are switches; the program ends with its input, so it ends with the game that started it.
string packages = args.Length > 0 ? args[0] : "artifacts/packages";
string home = Environment.GetEnvironmentVariable("GAME_HOME") ?? "artifacts/content";
int port = args.Length > 1 ? int.Parse(args[1]) : 9101;
using var game = new GameServer(port, port + 1);
game.Told += Console.WriteLine;
WebServer? web = null;
new Thread(Start) { IsBackground = true }.Start();
while (Console.ReadLine() is { } line)
    Console.WriteLine(web?.Switch(line) ?? "not started yet");
web?.Dispose();

// waits until the ports are free: a second game on this computer uses the first game's server, and starts its own when that one ends
void Start()
{
    for (int i = 0; !Open(); i++)
    {
        if (i == 0)
            Console.WriteLine("waiting for the ports: another server has them");
        Thread.Sleep(500);
    }
    game.Start();
    Console.WriteLine("ready");
}

bool Open()
{
    var server = new WebServer(game, packages, port + 79) { Pictures = home + "/sub_full/web" };
    server.Told += Console.WriteLine;
    try
    {
        server.Start();
    }
    catch (HttpListenerException)
    {
        return false;
    }
    web = server;
    return true;
}
