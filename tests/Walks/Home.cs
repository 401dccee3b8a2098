using System.Text.Json.Nodes;
using ContentBuilder;
using Engine;
using SampleServer;

namespace Walks;

/// <summary>A player's folder of its own, and the sample world's server beside it. Gone when the walk is over.</summary>
sealed class Home : IDisposable
{
    const string Content = "content",
        Built = "artifacts/content";

    readonly string folder = Directory.CreateTempSubdirectory("walk").FullName;
    public GameServer Game { get; } = new(0, 0);
    public WebServer Web { get; }

    /// <param name="packaged">Content as it ships, with an update waiting; else loose files as a developer has them.</param>
    public Home(bool packaged)
    {
        Game.Start();
        Web = new WebServer(Game, Path.Combine(Built, "packages"), FreePort());
        Web.Start();
        Folders.Persistent = folder;
        string writable = Directory.CreateDirectory(Path.Combine(folder, "sub_full")).FullName;
        var settings = new JsonObject { ["showlog"] = "true" };
        if (packaged)
        {
            foreach (int version in new[] { 1, 2 })
                new Packages(Content, Path.Combine(Built, "packages")).Build(version);
            Folders.Streaming = Path.GetFullPath(Path.Combine(Built, "packages", "v1"));
            foreach (string key in new[] { "resUrl", "uiUrl", "dataUrl" })
                settings[key] = Web.Address + "/v2";
        }
        else
        {
            string loose = Path.Combine(Built, "sub_full");
            new Builder(Content).BuildLoose(loose);
            Files.Copy(loose, writable);
            (settings["debuglua"], settings["debugres"]) = ("true", "true");
        }
        File.WriteAllText(Path.Combine(writable, "custom.cfg"), settings.ToJsonString());
        File.WriteAllText(Path.Combine(writable, "server.cfg"), $"server=127.0.0.1\nport={Game.Login.Number}\nzone=1\n");
    }

    static int FreePort()
    {
        using var probe = new System.Net.Sockets.TcpListener(System.Net.IPAddress.Loopback, 0);
        probe.Start();
        return ((System.Net.IPEndPoint)probe.LocalEndpoint).Port;
    }

    public void Dispose()
    {
        Web.Dispose();
        Game.Dispose();
        try
        {
            Directory.Delete(folder, true);
        }
        catch (IOException) { } // a log that is still being written
    }
}
