using System.Net;
using System.Text;
using System.Text.Json.Nodes;

namespace SampleServer;

/// <summary>
/// The web side: remote configuration, server list, the packaged content versions below "/v1/" and "/v2/", and an ear for reports.
/// </summary>
public sealed class WebServer : IDisposable
{
    readonly HttpListener listener = new();
    readonly string packages;
    readonly GameServer game;
    readonly Dictionary<string, Func<HttpListenerRequest, string>> pages = [];

    public int Port { get; }
    public string Address => $"http://127.0.0.1:{Port}";

    /// <summary>While set, files are answered with this status, or cut off in the middle (0).</summary>
    public int? Trouble { get; set; }

    /// <summary>The content version that the remote configuration points to.</summary>
    public int Version { get; set; } = 2;
    public event Action<string>? Told;

    public WebServer(GameServer game, string packages, int port = 9180)
    {
        (this.game, this.packages, Port) = (game, Path.GetFullPath(packages), port);
        listener.Prefixes.Add(Address + "/");
        pages["/cfg"] = _ => Configuration();
        pages["/switch"] = r => Switch(Uri.UnescapeDataString(r.Url!.Query.TrimStart('?')).Replace('+', ' '));
        pages["/getimgnu.php"] = _ => """{"nu":0}""";
    }

    public void Start()
    {
        listener.Start();
        new Thread(Run) { IsBackground = true, Name = "web" }.Start();
    }

    string Configuration()
    {
        string files = $"{Address}/v{Version}";
        return new JsonObject
        {
            ["resUrl"] = files,
            ["uiUrl"] = files,
            ["dataUrl"] = files,
            ["srvListUrl"] = Address,
            ["serverInfoUrl"] = Address + "/servers",
            ["errorReportUrl"] = Address + "/report_error.php",
            ["ptid"] = "1",
            ["isOpenAllClickRecord"] = "0",
        }.ToJsonString();
    }

    /// <summary>"web down", "web up", "web cut" and "version N" are for this side; all else goes to the game server.</summary>
    public string Switch(string line)
    {
        string[] w = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (w is ["version", var n] && int.TryParse(n, out int version))
        {
            Version = version;
            return "ok";
        }
        if (w is not ["web", var what])
            return game.Switches.Set(line);
        Trouble = what switch
        {
            "down" => 503,
            "cut" => 0,
            _ => null,
        };
        return "ok";
    }

    void Run()
    {
        try
        {
            while (true)
            {
                var context = listener.GetContext();
                ThreadPool.QueueUserWorkItem(_ => Answer(context));
            }
        }
        catch (Exception e) when (e is HttpListenerException or ObjectDisposedException or InvalidOperationException) { }
    }

    void Answer(HttpListenerContext context)
    {
        try
        {
            string path = context.Request.Url!.AbsolutePath;
            if (pages.TryGetValue(path, out var page))
                Text(context, page(context.Request));
            else if (path.StartsWith("/servers"))
                Text(context, $"1=雁回关,127.0.0.1,{game.Login.Number}\n2=新关,127.0.0.1,{game.Login.Number}\n");
            else if (path.EndsWith(".php"))
                Report(context, path);
            else
                SendFile(context, path);
        }
        catch (Exception e) when (e is HttpListenerException or IOException or ObjectDisposedException or InvalidOperationException) { }
        finally
        {
            try
            {
                context.Response.Close();
            }
            catch (Exception e) when (e is InvalidOperationException or HttpListenerException or IOException) { }
        }
    }

    void Report(HttpListenerContext context, string path)
    {
        using var reader = new StreamReader(context.Request.InputStream, Encoding.UTF8);
        Told?.Invoke($"{path} {reader.ReadToEnd().Length} characters");
        Text(context, "ok");
    }

    void SendFile(HttpListenerContext context, string path)
    {
        string file = Path.GetFullPath(Path.Combine(packages, path.TrimStart('/')));
        if (Trouble is > 0)
            context.Response.StatusCode = Trouble.Value;
        else if (!file.StartsWith(packages + Path.DirectorySeparatorChar) || !File.Exists(file))
            context.Response.StatusCode = 404;
        else
        {
            byte[] bytes = File.ReadAllBytes(file);
            context.Response.ContentLength64 = bytes.Length;
            int length = Trouble == 0 ? bytes.Length / 2 : bytes.Length;
            context.Response.OutputStream.Write(bytes, 0, length);
            if (length < bytes.Length)
                context.Response.Abort();
        }
    }

    static void Text(HttpListenerContext context, string text)
    {
        byte[] bytes = Encoding.UTF8.GetBytes(text);
        context.Response.ContentType = "text/plain; charset=utf-8";
        context.Response.ContentLength64 = bytes.Length;
        context.Response.OutputStream.Write(bytes);
    }

    public void Dispose() => listener.Close();
}
