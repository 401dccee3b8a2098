using System.Net;
using System.Net.Sockets;
using System.Text.Json.Nodes;
using ContentBuilder;
using Engine;
using SampleServer;

namespace Walks;

/// <summary>A player's folder of its own, and the sample world's server beside it. Both are removed when the walk is over.</summary>
sealed class Home : IDisposable
{
    readonly string folder;
    readonly GameServer game;
    readonly WebServer web;

    /// <param name="packaged">True for content as it ships, with an update waiting; else loose files as a developer has them.</param>
    /// <param name="developer">True to run on the developers' channel.</param>
    public Home(bool packaged, TimeProvider clock, bool developer = false)
    {
        if (packaged)
            BuiltContent.EnsurePackaged();
        else
            BuiltContent.EnsureLoose();
        game = new GameServer(0, 0) { Clock = clock };
        game.Start();
        web = StartWeb(game, (packaged ? BuiltContent.Packaged + "/loose" : BuiltContent.Loose) + "/web");
        Device.Network = NetworkKind.Local;
        VoiceMessages.Service = new WebVoiceService { Record = () => new Tone() };
        Folders.Persistent = folder = Directory.CreateTempSubdirectory("walk").FullName;
        string writable = Directory.CreateDirectory(Path.Combine(folder, "sub_full")).FullName;
        var settings = new JsonObject { ["showlog"] = "true" };
        if (packaged)
        {
            Install(1);
            foreach (string key in new[] { "resUrl", "uiUrl", "dataUrl" })
                settings[key] = web.Address + "/v2";
        }
        else
        {
            BuiltContent.CopyLoose(writable);
            settings["debuglua"] = "true";
            settings["debugres"] = "true";
        }
        File.WriteAllText(Path.Combine(writable, "custom.cfg"), settings.ToJsonString());
        File.WriteAllText(Path.Combine(writable, "server.cfg"), $"server=127.0.0.1\nport={game.Login.Number}\nzone=1\nweb={web.Port}\n");
        if (developer)
            File.WriteAllText(Path.Combine(writable, "host.cfg"), "ChannelId=1\n");
    }

    /// <summary>Puts the files of a version in the place of those that the game was installed with. The next start finds them.</summary>
    public static void Install(int version) => Folders.Streaming = Path.GetFullPath(Path.Combine(BuiltContent.Packaged, "v" + version));

    /// <summary>Sets a switch of the server.</summary>
    public void Switch(string line)
    {
        if (web.Switch(line) is not "ok" and var answer)
            throw new WalkFailure(answer);
    }

    public void Dispose()
    {
        web.Dispose();
        game.Dispose();
        try
        {
            Directory.Delete(folder, true);
        }
        catch (IOException) { } // a log that is still being written
    }

    /// <summary>
    /// Starts the web server on a free port, with retries: the server cannot choose a port by itself, and another walk may take the one
    /// that was free a moment ago.
    /// </summary>
    static WebServer StartWeb(GameServer game, string pictures)
    {
        for (int tries = 1; ; tries++)
        {
            var web = new WebServer(game, BuiltContent.Packaged, FreePort()) { Pictures = pictures };
            try
            {
                web.Start();
                return web;
            }
            catch (HttpListenerException) when (tries < 5) { }
        }
    }

    static int FreePort()
    {
        using var probe = new TcpListener(IPAddress.Loopback, 0);
        probe.Start();
        return ((IPEndPoint)probe.LocalEndpoint).Port;
    }
}
