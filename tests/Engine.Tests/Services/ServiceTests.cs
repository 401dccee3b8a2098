/*
 * Checks the services around the game against the real system: native libraries, the data folder,
 * stored preferences, connections, host messages and HTTP. Most state is on disk below Folder, and
 * a test points Folders.Persistent at a folder to choose which preferences Prefs works on. Network
 * tests talk to listeners on loopback addresses, with SmallServer as the HTTP side. Frame-bound
 * answers arrive when the world is stepped, whereas the blocking calls return theirs directly.
 */
using System.Net;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Text;

namespace Engine.Tests;

public class ServiceTests : FolderTest
{
    [Fact]
    public void A_native_library_that_is_missing_or_damaged_is_named()
    {
        var engine = typeof(Log).Assembly;
        Assert.Equal(
            "The window library nothing is missing or cannot be loaded.",
            NativeLibraries.Check("window library", "nothing", engine)
        );
        // Three bytes are too few for a library header, so the loader's own message must come
        // through.
        File.WriteAllText(Folder + "/libcut.so", "cut");
        Assert.EndsWith("libcut.so: file too short", NativeLibraries.Check("window library", Folder + "/libcut.so", engine));
    }

    [Fact]
    public void A_data_folder_that_cannot_be_written_is_noticed()
    {
        Folders.Persistent = Folder + "/data";
        Assert.Null(Folders.FindFault());
        // Deleting works only on an existing, empty folder, so FindFault must have made the folder
        // and left nothing in it.
        Directory.Delete(Folder + "/data");
        File.WriteAllText(Folder + "/data", "in the way");
        Assert.Contains(Folder + "/data", Folders.FindFault());
    }

    /// <summary>A backup may come back write-protected. Links lead out of the home: what they name is not the game's.</summary>
    [Fact]
    public void Write_protection_is_taken_off_the_players_files_and_folders()
    {
        Folders.Persistent = Folder + "/home";
        string outside = Directory.CreateDirectory(Folder + "/outside").FullName;
        string beside = Directory.CreateDirectory(Folder + "/home/letters").FullName;
        // The tests below use these by index: own[2] is the deepest folder, and own[0] and own[1]
        // are the files.
        string[] own =
        [
            Folder + "/home/.hidden",
            Folder + "/home/sub/deep/prefs.json",
            Folder + "/home/sub/deep",
            Folder + "/home/sub",
            Folder + "/home",
        ];
        Directory.CreateDirectory(own[2]);
        // The target does not exist yet; it is written two steps below, together with the game's
        // own files.
        File.CreateSymbolicLink(own[2] + "/file", outside + "/theirs");
        Directory.CreateSymbolicLink(own[2] + "/folder", outside);
        foreach (string file in new[] { own[0], own[1], outside + "/theirs" })
            File.WriteAllText(file, "");
        // The link targets must stay protected, and so must "letters", which lies in the home but
        // matches neither pattern given to FindFault.
        string[] others = [outside + "/theirs", outside, beside];
        foreach (string path in own.Concat(others))
            File.SetAttributes(path, File.GetAttributes(path) | FileAttributes.ReadOnly);

        Assert.Null(Folders.FindFault(".hid*", "sub"));
        Assert.All(own, path => Assert.False(File.GetAttributes(path).HasFlag(FileAttributes.ReadOnly)));
        Assert.All(others, path => Assert.True(File.GetAttributes(path).HasFlag(FileAttributes.ReadOnly)));
    }

    [Fact]
    public void Preferences_outlive_the_program()
    {
        Folders.Persistent = Folder;
        Prefs.SetInt("volume", 50);
        Prefs.SetString("name", "林泽\n\"x\"");
        Prefs.SetString("gone", "1");
        Prefs.Delete("gone");
        Prefs.Save();
        // Pointing to another folder and back makes Prefs drop what it holds, so the values below
        // come from the disk.
        Folders.Persistent = Folder + "/other";
        Assert.False(Prefs.Has("volume"));
        Folders.Persistent = Folder;
        // "name" is present but no number, so GetInt gives the default 7.
        Assert.Equal(
            (50, "林泽\n\"x\"", false, 7),
            (Prefs.GetInt("volume"), Prefs.GetString("name"), Prefs.Has("gone"), Prefs.GetInt("name", 7))
        );

        Directory.CreateDirectory(Folder + "/edited");
        // A file edited by hand: the list and the comma before the closing brace must not cost the
        // other values.
        File.WriteAllText(Folder + "/edited/prefs.json", """{"volume":20,"list":[1],"name":"kept",}""");
        Folders.Persistent = Folder + "/edited";
        Assert.Equal((20, "kept"), (Prefs.GetInt("volume"), Prefs.GetString("name")));
    }

    [Theory]
    [InlineData("{ damaged")]
    [InlineData("""{"volume":20,"name":"\ud800"}""")]
    public void Damaged_preferences_begin_anew_and_are_kept_aside(string text)
    {
        // The text is put aside unchanged as prefs.json.damaged, and the defaults apply from then
        // on. Half a surrogate pair counts as damage too, even beside a readable volume.
        ExpectError("Preferences cannot be read");
        File.WriteAllText(Folder + "/prefs.json", text);
        Folders.Persistent = Folder;
        Assert.Equal(3, Prefs.GetInt("volume", 3));
        Prefs.SetInt("volume", 4);
        Prefs.Save();
        Assert.Equal(text, File.ReadAllText(Folder + "/prefs.json.damaged"));
        // Numbers are stored as quoted text.
        Assert.Contains("\"4\"", File.ReadAllText(Folder + "/prefs.json"));
    }

    [Fact]
    public void Preferences_that_another_program_writes_meanwhile_stay()
    {
        string file = Folder + "/prefs.json";
        File.WriteAllText(file, """{"volume":20,"zone":1,"flag":1}""");
        Folders.Persistent = Folder;
        Prefs.SetInt("volume", 30);
        Prefs.Delete("flag");
        // Written after Prefs has changed its own copy. Save lays just its own changes, volume 30
        // and the deleted flag, over what the file holds now, so zone 2 and the new key survive.
        File.WriteAllText(file, """{"volume":20,"zone":2,"flag":1,"new":1}""");
        Prefs.Save();

        Folders.Persistent = Folder + "/other";
        Assert.False(Prefs.Has("volume"));
        Folders.Persistent = Folder;
        Assert.Equal((30, 2, 1, false), (Prefs.GetInt("volume"), Prefs.GetInt("zone"), Prefs.GetInt("new"), Prefs.Has("flag")));
    }

    [Fact]
    public void Preferences_that_could_not_be_written_are_written_later()
    {
        ExpectError("Preferences cannot be written");
        Folders.Persistent = Folder;
        // A folder with the name of the file that Save writes first makes the writing fail,
        // whatever rights the user has.
        string inTheWay = Directory.CreateDirectory(Folder + "/prefs.json.new").FullName;
        Prefs.SetInt("volume", 50);
        Prefs.Save();
        Prefs.SetInt("zone", 2);
        Prefs.Save();
        // Two failed saves in a row are reported once.
        Assert.Single(Errors);
        Directory.Delete(inTheWay);
        // Nothing was set since the last attempt, so the unsaved changes must still be known as
        // unsaved.
        Prefs.Save();
        Assert.Contains("volume", File.ReadAllText(Folder + "/prefs.json"));
    }

    [Fact]
    public void Preferences_are_read_and_set_while_the_disk_is_slow()
    {
        Folders.Persistent = Folder;
        string file = Folder + "/prefs.json";
        // Set before the pipe exists, so that no reading of the file can block the test's own
        // thread here.
        Prefs.SetInt("volume", 50);
        // 0x1B6 is octal 666, reading and writing for everybody, before the umask is applied.
        Assert.Equal(0, mkfifo(file, 0x1B6)); // whoever reads it waits until somebody has written to it
        var first = new Thread(Prefs.Save) { IsBackground = true };
        var second = new Thread(Prefs.Save) { IsBackground = true };
        first.Start();
        // The lock file shows that the first save is under way; the second then has to wait behind
        // it.
        SpinWait.SpinUntil(() => File.Exists(file + ".lock"));
        second.Start();
        SpinWait.SpinUntil(() => second.ThreadState.HasFlag(ThreadState.WaitSleepJoin));
        var frame = new Thread(() => Prefs.SetInt("volume", Prefs.GetInt("volume") + 1)) { IsBackground = true };
        frame.Start();
        // SetInt and GetInt must return while both saves hang. The result is asserted after the
        // threads have ended, so that a failure does not leave them waiting.
        bool isFree = frame.Join(10_000);
        // Feeds the pipe, which lets the first save read on and then the second.
        File.WriteAllText(file, "{}");
        first.Join();
        second.Join();
        // Makes sure the 51 is written even if both saves had taken their values before it was
        // set.
        Prefs.Save();
        Assert.True(isFree);
        Assert.Contains("\"51\"", File.ReadAllText(file));
    }

    /// <summary>
    /// Returns 0 on success. .NET has no call of its own that makes a named pipe.
    /// </summary>
    [DllImport("libc")]
    static extern int mkfifo(string path, int mode);

    [Fact]
    public void A_server_is_reached_at_whichever_address_answers()
    {
        // Port 0 lets the system choose a free one. The mute socket then takes the same port at
        // another address, because a race tries one port at several addresses.
        using var server = new TcpListener(IPAddress.Parse("127.0.0.2"), 0);
        server.Start();
        int port = ((IPEndPoint)server.LocalEndpoint).Port;
        // a full queue of connections: the next ones get no answer at all, as from an address out of reach
        using var mute = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        mute.Bind(new IPEndPoint(IPAddress.Parse("127.0.0.3"), port));
        mute.Listen(0);
        // Takes up the queue of the mute socket and must stay open until the end.
        using var filler = new TcpClient("127.0.0.3", port);

        Assert.Equal("127.0.0.2", Reach(60_000, "127.0.0.2"));
        Assert.Equal("127.0.0.2", Reach(60_000, "127.0.0.3", "127.0.0.2"));
        Assert.Equal("127.0.0.2", Reach(60_000, "127.0.0.4", "127.0.0.2"));
        Assert.Equal("127.0.0.2", Reach(60_000, "127.0.0.2", "127.0.0.3"));
        // When every address refuses, the caller gets the socket's error; when one stays silent,
        // the token ends the wait.
        Assert.Throws<SocketException>(() => Reach(60_000, "127.0.0.4", "127.0.0.5"));
        Assert.ThrowsAny<OperationCanceledException>(() => Reach(50, "127.0.0.3"));

        // waits on the test's own thread, which the graphics context belongs to
        string Reach(int milliseconds, params string[] addresses)
        {
            using var stop = new CancellationTokenSource(milliseconds);
            using var socket = AddressRace.Connect([.. addresses.Select(IPAddress.Parse)], port, stop.Token).GetAwaiter().GetResult();
            return ((IPEndPoint)socket.RemoteEndPoint!).Address.ToString();
        }
    }

    /// <summary>While a name server is off, each lookup takes seconds, and an update brings many files.</summary>
    [Fact]
    public void A_servers_name_is_looked_up_once_for_all_until_its_addresses_fail()
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        int port = ((IPEndPoint)server.LocalEndpoint).Port;
        var lookups = new List<TaskCompletionSource<IPAddress[]>>();
        var system = HostNames.AskSystem;
        // Each lookup hangs until the test answers it, and the list shows how many were asked.
        // AskSystem is shared by the whole process, hence the finally.
        HostNames.AskSystem = _ =>
        {
            lookups.Add(new());
            return lookups[^1].Task;
        };
        try
        {
            using var stop = new CancellationTokenSource();
            // Both connections wait for the same lookup. Cancelling one ends its own wait but not
            // the lookup, which the other still needs.
            var givenUp = AddressRace.Connect("game.example", port, stop.Token);
            var first = Connect(port);
            stop.Cancel();
            Assert.ThrowsAny<OperationCanceledException>(() => Finish(givenUp));
            lookups[0].SetResult([IPAddress.Loopback]);
            Finish(first);
            // Uses the addresses already found, so the count stays at one.
            Finish(Connect(port));
            Assert.Single(lookups);

            // The refused connection makes the known addresses be forgotten, so the next call asks
            // again.
            Assert.Throws<SocketException>(() => Finish(Connect(1))); // where nobody listens
            var unknown = Connect(port);
            // An empty answer is a failure and is not kept; the call after it starts a third
            // lookup.
            lookups[1].SetResult([]);
            Assert.Throws<SocketException>(() => Finish(unknown));
            var known = Connect(port);
            lookups[2].SetResult([IPAddress.Loopback]);
            Finish(known);
        }
        finally
        {
            HostNames.AskSystem = system;
        }

        static Task<NetworkStream> Connect(int port) => AddressRace.Connect("game.example", port, CancellationToken.None);
        static void Finish(Task<NetworkStream> connecting) => connecting.GetAwaiter().GetResult().Dispose();
    }

    /// <summary>
    /// Null means refused. Dots are worked out first: "a/../b" stays inside as "b", while
    /// "a/../../x" climbs out. A backslash counts as a separator as well.
    /// </summary>
    [Theory]
    [InlineData("a/b.txt", "a/b.txt")]
    [InlineData("a/../b", "b")]
    [InlineData("../x", null)]
    [InlineData("a/../../x", null)]
    [InlineData("..\\x", null)]
    [InlineData("/etc/passwd", null)]
    [InlineData("", null)]
    [InlineData("a\0b", null)]
    public void Names_from_outside_stay_in_their_folder(string name, string? inside) =>
        Assert.Equal(inside == null ? null : Path.Combine(Folder, inside), Folders.Inside(Folder, name));

    /// <summary>
    /// Each of / : \ the line break and * becomes one underscore. Two dots are harmless within a
    /// name, but alone they would mean the parent folder.
    /// </summary>
    [Theory]
    [InlineData("林泽 7", "林泽 7")]
    [InlineData("../a:b\\c\n*", ".._a_b_c__")]
    [InlineData("..", "_")]
    public void Plain_names_are_made_of_any_text(string text, string name) => Assert.Equal(name, Folders.CleanName(text));

    [Fact]
    public void Host_news_come_one_by_one_in_a_later_frame()
    {
        // The error is that of reading "a" as a number. The text is heard all the same, and "ring"
        // still follows it.
        ExpectError("The input string 'a'");
        var connector = Make("connector").GameObject.AddComponent<Sample>();
        Host.Post("connector", "Hear", "a");
        Host.Post("connector", "Ring");
        Host.Post("nobody", "Ring");
        Assert.Equal("", connector.heard);
        World.Step(0.1f);
        Assert.Equal("a;ring;", connector.heard);
        Assert.Throws<InvalidOperationException>(() => Host.Call("SdkUid"));
    }

    [Fact]
    public void Answers_of_the_web_tell_errors_of_server_and_of_network_apart()
    {
        using var server = new SmallServer();
        var good = Http.Get(server.Address + "hello", 5);
        var bad = Http.Get(server.Address + "missing", 5);
        var chinese = Http.Get(server.Address + "gbk", 5);
        var slow = Http.Get(server.Address + "slow", 0.5f);
        var none = Http.Get("http://127.0.0.1:1/", 5);
        File.WriteAllText(Folder + "/own.txt", "mine");
        var own = Http.Get("file://" + Folder + "/own.txt", ownAddress: true);
        var foreign = Http.Get("file://" + Folder + "/own.txt");
        var all = new[] { good, bad, slow, none, own, foreign, chinese };
        // Results become visible in a step, so the world has to run until the slowest request has
        // timed out.
        StepUntil(() => all.All(o => o.Done));
        // Status 0 stands for no answer: timed out, refused, or a file address without ownAddress.
        // The 404 keeps its status and its text.
        Assert.Equal(
            ["200 hello", "404 missing", "0 ", "0 ", "200 mine", "0 ", "200 林泽"],
            all.Select(o => $"{o.Result!.Status} {o.Result.Text}")
        );
        Assert.Equal([false, true, true, true, false, true, false], all.Select(o => o.Error != null));
        Assert.True(bad.Result!.IsHttpError && !bad.Result.IsNetworkError && slow.Result!.IsNetworkError);
    }

    [Fact]
    public void Workers_post_and_read_streams()
    {
        using var server = new SmallServer();
        Assert.Equal("application/x-www-form-urlencoded a=1", Http.Post(server.Address + "echo", "a=1"u8.ToArray()));
        // Post gives an empty text for a 404 as well as for a refused connection, so its callers
        // need no catch.
        Assert.Equal("", Http.Post(server.Address + "missing", []));
        Assert.Equal("", Http.Post("http://127.0.0.1:1/", []));
        Assert.Equal("林泽", Http.Post(server.Address + "gbk", []));
        // The limit is inclusive: "hello" has five bytes and passes with 5, but throws with 4.
        Assert.Equal("hello", Http.Send(server.Address + "hello", [], "text/plain", 10_000, mostBytes: 5));
        Assert.Throws<IOException>(() => Http.Send(server.Address + "hello", [], "text/plain", 10_000, mostBytes: 4));
        var (status, length, body) = Http.Open(server.Address + "hello");
        using (body)
            Assert.Equal((200, 5, "hello"), (status, length, new StreamReader(body).ReadToEnd()));
        // The server promises ten bytes more than it sends, so the reader waits for them until
        // readMs is over.
        using (var stuck = Http.Open(server.Address + "stuck", readMs: 200).Body)
            Assert.Throws<IOException>(() => new StreamReader(stuck).ReadToEnd());
        Assert.Throws<IOException>(() => Http.Open("http://127.0.0.1:1/"));
    }

    /// <summary>An HTTP server that answers with the last part of the address.</summary>
    sealed class SmallServer : IDisposable
    {
        readonly HttpListener listener = new();
        readonly CancellationTokenSource stop = new();
        public string Address { get; }

        public SmallServer()
        {
            // HttpListener needs a definite port, so a listener on port 0 finds a free one and
            // gives it back before it is used.
            using (var probe = new TcpListener(IPAddress.Loopback, 0))
            {
                probe.Start();
                Address = $"http://127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}/";
            }
            listener.Prefixes.Add(Address);
            listener.Start();
            _ = Serve();
        }

        async Task Serve()
        {
            while (true)
            {
                HttpListenerContext c;
                try
                {
                    c = await listener.GetContextAsync();
                }
                catch (Exception) when (!listener.IsListening)
                {
                    // Closing the listener makes the pending wait throw, which is the way out of
                    // this loop.
                    return;
                }
                // Not awaited, so that a "slow" or "stuck" request does not hold up the others.
                _ = Answer(c);
            }
        }

        async Task Answer(HttpListenerContext c)
        {
            string what = c.Request.Url!.AbsolutePath[1..];
            try
            {
                if (what == "slow")
                    await Task.Delay(Timeout.Infinite, stop.Token);
                c.Response.StatusCode = what == "missing" ? 404 : 200;
                string text =
                    what == "echo" ? $"{c.Request.ContentType} {await new StreamReader(c.Request.InputStream).ReadToEndAsync()}" : what;
                byte[] bytes = Encoding.UTF8.GetBytes(text);
                if (what == "gbk")
                {
                    c.Response.ContentType = "text/html; charset=gbk";
                    bytes = [0xC1, 0xD6, 0xD4, 0xF3]; // 林泽
                }
                c.Response.ContentLength64 = bytes.Length + (what == "stuck" ? 10 : 0);
                await c.Response.OutputStream.WriteAsync(bytes);
                if (what == "stuck")
                    await Task.Delay(Timeout.Infinite, stop.Token);
                c.Response.Close();
            }
            catch (Exception e) when (e is OperationCanceledException or HttpListenerException or ObjectDisposedException) { }
        }

        public void Dispose()
        {
            // Cancelled first, so that the answers waiting without limit end.
            stop.Cancel();
            listener.Close();
        }
    }
}
