using System.Net;
using System.Text;
using System.Text.Json.Nodes;
using System.Web;

namespace SampleServer;

/// <summary>
/// The web side: remote configuration, server list, the packaged content versions below "/v1/" and "/v2/", pictures and voice
/// messages, and an ear for reports.
/// </summary>
public sealed class WebServer : IDisposable
{
    const string SwitchPage = "/switch";

    readonly HttpListener listener = new();
    readonly string packages;
    readonly GameServer game;
    readonly MediaPages media;
    /// <summary>
    /// Keyed by the exact path without the query. The constructor alone fills it, since answering
    /// threads read it at the same time without a lock.
    /// </summary>
    readonly Dictionary<string, Func<HttpListenerRequest, string>> pages = [];

    public int Port { get; }
    public string Address => $"http://127.0.0.1:{Port}";

    /// <summary>While set, everything but the switches is answered with this status, or cut off in the middle (0).</summary>
    public int? Trouble { get; set; }

    /// <summary>Milliseconds that every answer waits.</summary>
    public int Delay { get; set; }

    /// <summary>The folder behind "/pic/": the content builder draws it from content/web.</summary>
    public string Pictures { get; init; } = "artifacts/content/sub_full/web";

    /// <summary>The content version that the remote configuration points to.</summary>
    public int Version { get; set; } = 2;
    /// <summary>
    /// Raised on the thread that answers a report, so handlers may run at the same time.
    /// </summary>
    public event Action<string>? Told;

    public WebServer(GameServer game, string packages, int port = 9180)
    {
        (this.game, this.packages, Port) = (game, Path.GetFullPath(packages), port);
        // The port must be assigned before this, because the address is built from it; a listener
        // prefix has to end with a slash.
        listener.Prefixes.Add(Address + "/");
        pages["/cfg"] = _ => Configuration();
        media = new MediaPages(Address, game);
        pages["/getimgnu.php"] = MediaPages.NoticeCount;
        pages["/getimg2.php"] = media.Notice;
        pages["/get_head_img.php"] = media.HeadIcon;
        pages["/voice"] = media.KeepVoice;
    }

    public void Start()
    {
        // Throws when the port is taken, before any thread exists; the caller can then try again
        // with a new instance.
        listener.Start();
        new Thread(Run) { IsBackground = true, Name = "web" }.Start();
    }

    string Configuration()
    {
        // Built anew for each request, so "version 1" turns these addresses into ".../v1" at the
        // next look-up.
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

    /// <summary>"web down", "web up", "web cut", "web slow MS" and "version N" are for this side; all else goes to the game server.</summary>
    public string Switch(string line)
    {
        string[] w = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (w is ["version", var n] && int.TryParse(n, out int version))
        {
            Version = version;
            return "ok";
        }
        if (w is ["web", "slow", var time] && int.TryParse(time, out int milliseconds))
        {
            Delay = milliseconds;
            return "ok";
        }
        // Lines that fit no pattern above also land here: "web slow abc" has three words and gets
        // the game server's refusal.
        if (w is not ["web", var what])
            return game.Switches.Set(line);
        if (what is not ("down" or "up" or "cut"))
            return "the web switches are \"down\", \"up\", \"cut\" and \"slow MS\"";
        // All three words end a delay, whereas "web slow 200" leaves the trouble as it is.
        Delay = 0;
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
                // The switch page skips the delay, so a long one can still be taken back at once.
                if (Delay > 0 && context.Request.Url!.AbsolutePath != SwitchPage)
                    game.Clock.After(Delay, () => Answer(context));
                else
                    ThreadPool.QueueUserWorkItem(_ => Answer(context));
            }
        }
        catch (Exception e) when (e is HttpListenerException or ObjectDisposedException or InvalidOperationException) { }
    }

    /// <summary>
    /// A status set here goes out only with the closing at the end. Under "web down" the body is
    /// not even looked up, so voice messages are not stored and reports are not told.
    /// </summary>
    void Answer(HttpListenerContext context)
    {
        try
        {
            var request = context.Request;
            if (request.Url!.AbsolutePath == SwitchPage)
                Send(
                    context.Response,
                    Text(Switch(Uri.UnescapeDataString(request.Url.Query.TrimStart('?')).Replace('+', ' '))),
                    whole: true
                );
            else if (Trouble is > 0 and var status)
                context.Response.StatusCode = status;
            else if (Body(request) is { } body)
                Send(context.Response, body, whole: Trouble == null);
            else
                context.Response.StatusCode = 404;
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

    /// <summary>Null when there is no such thing.</summary>
    byte[]? Body(HttpListenerRequest request)
    {
        string path = request.Url!.AbsolutePath;
        // Exact pages come first; otherwise the picture look-ups, which end in ".php" too, would
        // be taken for reports.
        if (pages.TryGetValue(path, out var page))
            return Text(page(request));
        if (path.StartsWith("/servers"))
            return Text($"1=雁回关,127.0.0.1,{game.Login.Number}\n2=新关,127.0.0.1,{game.Login.Number}\n");
        if (path.EndsWith(".php"))
            return Text(Report(request));
        // Only the last part of the path counts: "/head_img/a/b.png" reads "b.png" from the
        // picture folder.
        if (path.StartsWith("/pic/") || path.StartsWith("/head_img/"))
            return ReadFile(Pictures, Path.GetFileName(path));
        return media.Voice(path) ?? ReadFile(packages, path.TrimStart('/'));
    }

    /// <summary>Shows what the record is about; the rest of it tells who the player is.</summary>
    string Report(HttpListenerRequest request)
    {
        using var reader = new StreamReader(request.InputStream, Encoding.UTF8);
        string record = reader.ReadToEnd();
        Told?.Invoke($"{request.Url!.AbsolutePath} {HttpUtility.ParseQueryString(record)["kingdom"]} ({record.Length} characters)");
        return "ok";
    }

    static byte[]? ReadFile(string folder, string name) =>
        Engine.Folders.Inside(folder, name) is { } file && File.Exists(file) ? File.ReadAllBytes(file) : null;

    static byte[] Text(string text) => Encoding.UTF8.GetBytes(text);

    static void Send(HttpListenerResponse response, byte[] body, bool whole)
    {
        response.ContentLength64 = body.Length;
        // The full length is announced even for a cut: of 9 bytes 4 are written, then the abort
        // leaves the client waiting for the rest on a broken connection.
        response.OutputStream.Write(body, 0, whole ? body.Length : body.Length / 2);
        if (!whole)
            response.Abort();
    }

    /// <summary>
    /// Closing makes the waiting loop throw, which ends its thread.
    /// </summary>
    public void Dispose() => listener.Close();
}
