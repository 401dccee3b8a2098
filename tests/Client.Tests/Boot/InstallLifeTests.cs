using Engine;
using Xunit;
using ResPos = VerData.ResPos;
using ResType = VerData.ResType;

/// <summary>
/// Random lives of an installation: versions come from the update server and from installers in any order, and starts are disturbed. A plain model
/// says which contents of each file are in force, and after each start the game must read these. LIVES=500 plays so many lives, LIFE=73 only that
/// one.
/// </summary>
public sealed class InstallLifeTests : UpdateTest
{
    const int LivesInTests = 4;
    const int Starts = 10;
    const string Tables = "data/data.db";

    static readonly (string List, string Path, ResType Kind)[] Files =
    [
        ("ver_res", "res/model1", ResType.MODEL),
        ("ver_res", "res/model2", ResType.MODEL),
        ("ver_res", "res/first", ResType.MODEL_INIT),
        ("ver_res", "res/later", ResType.MODEL_DOWN),
        ("ver_data", "lua/Rules", ResType.LUA),
        ("ver_data", "lua/Event", ResType.LUA),
        ("ver_data", "ui/panel1", ResType.UI),
        ("ver_data", "ui/panel2", ResType.UI),
        ("ver_data", "data/names.txt", ResType.DATA),
        ("ver_db", "data/Words", ResType.DATA_UPDATE),
        ("ver_db", "data/Other", ResType.DATA_UPDATE),
    ];

    readonly int patience = DownResThread.MostSilenceMs;
    readonly List<string> story = [];

    /// <summary>The contents of all files in each version that was made, the first one at 0.</summary>
    readonly List<Dictionary<string, string>> versions = [];
    readonly HashSet<string> touched = [];
    Random random = new();
    Offer package = null!;
    Offer served = null!;
    Home home = new();

    public static TheoryData<int> Seeds =>
        ReadNumber("LIFE") is { } life ? [life] : [.. Enumerable.Range(1, ReadNumber("LIVES") ?? LivesInTests)];

    static int? ReadNumber(string variable) => int.TryParse(Environment.GetEnvironmentVariable(variable), out int number) ? number : null;

    public override void Dispose()
    {
        DownResThread.MostSilenceMs = patience;
        base.Dispose();
    }

    [Theory]
    [MemberData(nameof(Seeds))]
    public void After_each_start_the_files_in_force_serve(int seed)
    {
        AllowError("load wConfig file error:", "download file", "cfgVer:", "update db", "is damaged");
        GameConfig.downMax = "5";
        random = new Random(seed);
        MakeVersion();
        Install(versions.Count);
        Serve(versions.Count, complete: true);
        try
        {
            for (int i = 0; i < Starts; i++)
            {
                ChangeWorld();
                if (random.Next(3) == 0)
                    PlayDisturbed();
                PlayStart();
            }
            MakeVersion();
            Serve(versions.Count, complete: true);
            PlayStart();
            Assert.DoesNotContain(VerTable.ReadMap()!.Values, row => row.pos == (int)ResPos.ORIG && File.Exists(row.StoredFile));
        }
        catch (Exception e)
        {
            throw new InvalidOperationException(
                $"life {seed}:\n{string.Join('\n', story)}\n{string.Join('\n', Errors.TakeLast(9))}\n{e.Message}",
                e
            );
        }
    }

    /// <summary>The files that the lists of a package or of the server name, of all those of the version.</summary>
    sealed record Offer(int Version, Dictionary<string, string> Files, Dictionary<string, string> All)
    {
        /// <summary>What a list says; equal lists have equal checksums.</summary>
        public string ListOf(string name) =>
            string.Join(
                '|',
                from file in InstallLifeTests.Files
                where file.List == name && Files.ContainsKey(file.Path)
                select Files[file.Path]
            );
    }

    /// <summary>What is in force in an installation. A file that a package or a list has withdrawn may serve or not.</summary>
    sealed class Home
    {
        readonly Dictionary<string, (int Version, string List)> applied = [];
        readonly Dictionary<string, int> packages = [];

        /// <summary>The contents in force; null for a file of which nothing is promised.</summary>
        public readonly Dictionary<string, string?> InForce = [];

        public void Start(Offer package, Offer server)
        {
            foreach (string list in new[] { "ver_res", "ver_data", "ver_db" })
            {
                var last = applied.GetValueOrDefault(list, (0, ""));
                if (last.Item2 == server.ListOf(list))
                    last.Item1 = Math.Max(last.Item1, server.Version);
                if (packages.GetValueOrDefault(list) != package.Version)
                {
                    bool packageWins = package.Version >= last.Item1;
                    foreach (var (_, path, kind) in Files.Where(file => file.List == list))
                    {
                        if (packageWins || !InForce.ContainsKey(path))
                            InForce[path] = package.Files.GetValueOrDefault(path);
                        // what lay in the earlier package, or was to come from the server, is nowhere any more
                        if (!server.All.ContainsKey(path) && !(packageWins && kind is ResType.MODEL or ResType.LUA or ResType.UI))
                            InForce[path] = null;
                    }
                    packages[list] = package.Version;
                    if (packageWins)
                        last = (package.Version, package.ListOf(list));
                }
                if (server.Version > last.Item1 && server.ListOf(list) != last.Item2)
                {
                    foreach (var (_, path, _) in Files.Where(file => file.List == list))
                        if (server.Files.TryGetValue(path, out string? text))
                            InForce[path] = text;
                    last = (server.Version, server.ListOf(list));
                }
                applied[list] = last;
            }
        }

        /// <summary>After a start that was cut short, only what the next lists name is certain.</summary>
        public void Forget(Offer next)
        {
            foreach (string path in InForce.Keys.Where(path => !next.Files.ContainsKey(path)).ToList())
                InForce[path] = null;
        }
    }

    void Tell(string what) => story.Add(what);

    /// <summary>Makes the next version: files are changed, withdrawn, or brought back as they were before.</summary>
    void MakeVersion()
    {
        int version = versions.Count + 1;
        var files = version == 1 ? [] : new Dictionary<string, string>(versions[^1]);
        foreach (var (_, path, kind) in Files)
        {
            bool isNew = !files.ContainsKey(path);
            if (version > 1 && random.Next(3) > 0)
                continue;
            if (version > 1)
                touched.Add(path);
            if (!isNew && kind != ResType.DATA_UPDATE && random.Next(3) == 0)
                files.Remove(path);
            else if (version > 1 && random.Next(3) == 0 && versions[random.Next(versions.Count)].TryGetValue(path, out string? earlier))
                files[path] = earlier;
            else
                files[path] = path + " " + version;
        }
        versions.Add(files);
    }

    void ChangeWorld()
    {
        if (random.Next(2) == 0)
        {
            MakeVersion();
            Serve(versions.Count, complete: random.Next(2) == 0);
        }
        if (random.Next(3) == 0)
            Install(random.Next(versions.Count) + 1);
    }

    void Install(int version)
    {
        foreach (var earlier in VersionLists.ReadPackaged().Values)
            FileUtilNew.DropPart(earlier.PackagedFile);
        package = new Offer(version, versions[version - 1], versions[version - 1]);
        bool whole = version % 2 == 0; // one version has one package
        Make(package).Package(whole: whole);
        Tell($"installer {version}{(whole ? " with all files" : "")}: {string.Join(", ", package.Files.Values)}");
    }

    /// <param name="complete">Whether the lists name all files, and not only those that have ever changed.</param>
    void Serve(int version, bool complete)
    {
        var files = versions[version - 1].Where(file => complete || touched.Contains(file.Key)).ToDictionary();
        served = new Offer(version, files, versions[version - 1]);
        if (complete && random.Next(2) == 0)
            server.Files.Clear();
        Make(served).Serve(server);
        Tell($"server {version}{(complete ? "" : ", only changes")}: {string.Join(", ", files.Values)}");
    }

    Release Make(Offer offer)
    {
        var release = new Release(offer.Version.ToString("0000"));
        foreach (var (list, path, kind) in Files)
            if (offer.Files.TryGetValue(path, out string? text))
            {
                if (kind == ResType.DATA_UPDATE)
                    release.Add(list, path, kind, MakeTables((Path.GetFileName(path), text)));
                else
                    release.Add(list, path, kind, text);
            }
        byte[] tables = MakeTables(("Words", offer.All["data/Words"]), ("Other", offer.All["data/Other"]));
        return release.Add("ver_db", Tables, ResType.DATA, tables);
    }

    /// <summary>A start that has to end at the login, over a line that may drop for a moment.</summary>
    void PlayStart()
    {
        server.Asked.Clear();
        server.Refused = random.Next(3) == 0 ? random.Next(8) : 0;
        server.Cuts = random.Next(5) == 0 ? 2 : 0;
        Tell($"start, {server.Refused} requests refused, {server.Cuts} cuts");
        Start();
        home.Start(package, served);
        Assert.Null(Box);
        Assert.Equal(1, handedOver);
        if (random.Next(2) == 0)
            FetchDeferred();
        Check();
    }

    void PlayDisturbed()
    {
        server.Refused = server.Cuts = 0;
        switch (random.Next(3))
        {
            case 0:
                Tell("an hour without the server");
                server.Away = true;
                DownResThread.MostSilenceMs = 50;
                Start();
                server.Away = false;
                DownResThread.MostSilenceMs = patience;
                CheckIsOneVersion();
                break;
            case 1:
                var file = Files[random.Next(Files.Length)];
                Tell(file.Path + " is missing on the server");
                string name = Release.NameOf(file.Path);
                server.Files.TryRemove(name, out byte[]? bytes);
                Start();
                if (bytes != null)
                    server.Files[name] = bytes;
                break;
            default:
                int frames = random.Next(60);
                Tell($"killed after {frames} frames");
                Begin();
                for (int i = 0; i < frames && handedOver == 0; i++)
                {
                    World.Step(0.01f);
                    Thread.Sleep(1);
                }
                EndWithoutNotice();
                break;
        }
        CheckNothingIsLost();
        if (random.Next(2) == 0)
            return;
        MakeVersion();
        Serve(versions.Count, complete: true);
        home.Start(package, served);
        home.Forget(served);
    }

    /// <summary>Fetches the deferred packs, as the download panel does during play.</summary>
    static void FetchDeferred()
    {
        var table = new VerTable();
        table.prepareDb();
        var down = new DownResThread(table.FindRemote(deferred: true), 1) { allspeed = true };
        down.Down(0);
        bool isComplete = new DownloadRecorder(table, down).Finish();
        down.ShowFailList();
        Assert.True(isComplete);
        table.Close();
    }

    void Check()
    {
        var rows = VerTable.ReadMap()!;
        foreach (var (_, path, kind) in Files)
        {
            if (home.InForce.GetValueOrDefault(path) is not { } text)
                continue;
            var row = rows.GetValueOrDefault(Release.IdOf(path));
            if (kind == ResType.MODEL_DOWN && (row is { IsWaiting: true } || !served.All.ContainsKey(path)))
                continue; // not fetched yet, or withdrawn before that
            Assert.Equal(text, ReadFile(path, kind));
        }
    }

    /// <summary>
    /// Without the server, what was in force serves on, or else the package. Half of each would not fit together. Files that no package holds may
    /// be missing.
    /// </summary>
    void CheckIsOneVersion()
    {
        var read = Files
            .Where(file => file.Kind is not (ResType.MODEL_INIT or ResType.MODEL_DOWN))
            .Where(file => package.Files.ContainsKey(file.Path) || served.All.ContainsKey(file.Path)) // else it was withdrawn
            .ToDictionary(file => file.Path, file => ReadFile(file.Path, file.Kind));
        bool Serves(Func<string, string?> version) => read.All(file => version(file.Key) is not { } text || text == file.Value);
        Assert.True(
            Serves(path => home.InForce.GetValueOrDefault(path)) || Serves(path => package.Files.GetValueOrDefault(path)),
            "of two versions: " + string.Join(", ", read.Values)
        );
    }

    /// <summary>Whatever has happened, the game finds some version of each file that it had.</summary>
    void CheckNothingIsLost()
    {
        if (VerTable.ReadMap() is not { } rows)
            return;
        foreach (var (_, path, kind) in Files)
            if (
                home.InForce.GetValueOrDefault(path) != null
                && package.Files.ContainsKey(path)
                && kind is ResType.MODEL or ResType.LUA or ResType.UI
            )
                Assert.StartsWith(path, ReadServed(rows[Release.IdOf(path)]));
    }

    static string ReadFile(string path, ResType kind) =>
        kind == ResType.DATA_UPDATE ? ReadTable(Path.GetFileName(path))
        : VerTable.ReadMap()!.GetValueOrDefault(Release.IdOf(path)) is { } row ? ReadServed(row)
        : path + " has no row";

    static string ReadTable(string name) => ReadText(VerTable.ReadMap()![VerTable.TableDatabaseId].StoredFile, "select msg from " + name);
}
