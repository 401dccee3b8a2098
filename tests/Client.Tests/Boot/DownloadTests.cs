/*
 * Runs the download workers against a `FileServer` and checks what reaches the disk, the version
 * table and the databases. `Offer` puts bytes on the server and returns the matching record, and
 * `Run` lets two workers go through such records until both have returned. Later tests write
 * records into the version table and let a hand-built panel fetch them while frames are stepped.
 * The server's address, the silence limit and the network kind are static, so a test sets them
 * before its run starts.
 */
using System.Text;
using Engine;
using kq.res;
using SQLiteWrapper;
using Xunit;
using ResType = VerData.ResType;

public sealed class DownloadTests : GameTest
{
    readonly FileServer server = new();
    /// <summary>
    /// Read before the test body can shorten the static limit, and written back in `Dispose`.
    /// </summary>
    readonly int patience = DownResThread.MostSilenceMs;

    public override void Dispose()
    {
        DownResThread.MostSilenceMs = patience;
        server.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// The 2 given to the constructor matches the indexes 0 and 1 handed to `Down`. `Parallel.For`
    /// returns only after both calls have, so `ready` and the results can be read without waiting.
    /// </summary>
    DownResThread Run(params VerData[] files)
    {
        GameConfig.resBaseUrl = server.Address;
        var down = new DownResThread([.. files], 2);
        Parallel.For(0, 2, i => down.Down(i));
        Assert.True(down.ready);
        return down;
    }

    /// <summary>
    /// Length and checksum come from the bytes as served, so for packed kinds the caller compresses
    /// first. An empty `checksum` makes a record without one, while null means the true MD5.
    /// </summary>
    VerData Offer(string path, ResType kind, byte[] served, string? checksum = null)
    {
        var data = new VerData
        {
            id = Release.IdOf(path),
            name = path,
            tp = (int)kind,
            len = served.Length,
            pos = (int)VerData.ResPos.REMOTE_RES,
            ck = checksum ?? CommonUtil.Md5Sum(served),
        };
        server.Files[data.GetUrlName()] = served;
        return data;
    }

    [Fact]
    public void A_file_that_is_held_open_gives_way_to_one_beside_it()
    {
        var data = Offer("a", ResType.UI, "new"u8.ToArray());
        string old = Writable + "/" + data.GetFileName(true);
        Directory.CreateDirectory(Path.GetDirectoryName(old)!);
        File.WriteAllText(old, "old");
        // `FileShare.None` holds the old file for the whole run, so the new bytes have to go under
        // another name. `sub` becomes 1 and `GetFileName(false)` ends in that digit.
        using (File.Open(old, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
            Assert.True(Run(data).success);
        Assert.Equal(1, data.sub);
        Assert.Equal("old", File.ReadAllText(old));
        Assert.Equal("new", File.ReadAllText(Writable + "/" + data.GetFileName(false)));
        Assert.Equal(data.GetUrlName() + "1", data.GetFileName(false));
        Assert.Empty(Directory.GetFiles(Path.GetDirectoryName(old)!, "*.tmp*"));
    }

    [Fact]
    public void Only_plain_files_may_come_without_a_checksum()
    {
        VerData picture = Offer("p", ResType.UI, [1], "");
        // The script's body is properly compressed, so the empty checksum is what it is refused
        // for.
        VerData script = Offer("s", ResType.LUA, CommonLib.zlib.ZlibUtil.Compress([1])!, "");
        var here = new VerData { id = Release.IdOf("l"), pos = (int)VerData.ResPos.LOCAL };
        var down = Run(picture, script, here);
        Assert.False(down.success);
        Assert.Same(picture, down.getLoaded());
        // `getLoaded` hands out one record a call and `VerData.empty` once none is left; the local
        // record is not among them.
        Assert.Same(VerData.empty, down.getLoaded());
        Assert.Null(down.getMissing());
    }

    [Fact]
    public void A_file_that_the_server_lacks_costs_one_error_line()
    {
        VerData lacking = Offer("lacking", ResType.UI, [1]);
        // The record stays while its file goes, so each request gets a 404. Three requests are
        // made, yet only one error line comes of them.
        server.Files.Clear();
        Run(lacking).ShowFailList();
        ExpectError("download file err:NotFound,status:404,");
        Assert.Single(Errors);
        Assert.Equal(3, server.Asked.Count);
    }

    [Fact]
    public void A_run_ends_soon_when_nobody_answers()
    {
        VerData[] files = [.. Enumerable.Range(0, 30).Select(i => Offer("file" + i, ResType.UI, [1]))];
        server.Away = true;
        DownResThread.MostSilenceMs = 300;
        var down = Run(files);
        Assert.True(down.GaveUp);
        // At three requests a file, as the lacking file above gets, 30 files would cost 90. The
        // upper bound here is 60, so the run must stop before going through them all.
        Assert.InRange(server.Asked.Count, 1, files.Length * 2); // the HTTP library asks several times for each try
    }

    /// <summary>When a line drops, the downloads of all workers fail at once, and again until it is back.</summary>
    [Fact]
    public void Files_that_are_refused_or_cut_while_the_line_drops_come_in_the_same_run()
    {
        VerData[] files = [.. Enumerable.Range(0, 20).Select(i => Offer("file" + i, ResType.UI, new byte[1000]))];
        // Together 14 failures fall on 20 files and two workers, and `success` still requires each
        // file to arrive.
        server.Refused = 12;
        server.Cuts = 2;
        Assert.True(Run(files).success);
    }

    [Theory]
    [InlineData(ResType.UI, "longer than")]
    [InlineData(ResType.LUA, "more than")]
    public void A_file_may_not_be_much_longer_than_its_list_says(ResType kind, string told)
    {
        byte[] zeros = new byte[64 << 20];
        VerData data = Offer("zeros", kind, kind == ResType.LUA ? CommonLib.zlib.ZlibUtil.Compress(zeros)! : zeros);
        // The plain file shrinks from 67,108,864 listed bytes to 100,000, so its download is too
        // long. The zeros compress to less than 100,000, so the script keeps its true length and
        // only its unpacked size goes over the limit. Both checksums still fit.
        data.len = Math.Min(data.len, 100_000);
        var down = Run(data);
        down.ShowFailList();
        ExpectError(told);
        Assert.False(down.success);
        // Neither a finished nor a temporary file may stay behind.
        Assert.Empty(Directory.GetFiles(Writable, "*", SearchOption.AllDirectories));
    }

    [Fact]
    public void Files_that_are_longer_than_listed_do_not_keep_the_others_from_coming()
    {
        VerData[] files = [.. Enumerable.Range(0, 4).Select(i => Offer("file" + i, ResType.UI, new byte[2 << 20]))];
        // Three records claim 1000 bytes for 2 MiB, and only file3 tells the truth.
        foreach (var file in files[..3])
            file.len = 1000;
        Assert.Equal(["file3"], Run(files).TakeLoaded().Select(file => file.name));
    }

    /// <summary>
    /// 1000 / 1024 gives 0.98 KB, and 3 &lt;&lt; 20 bytes are 3 MB. The size of the whole picks the
    /// unit for the loaded part too.
    /// </summary>
    [Theory]
    [InlineData(1000, "0KB/0.98KB")]
    [InlineData(3 << 20, "0MB/3MB")]
    public void Progress_is_told_in_fitting_units(int size, string text) =>
        Assert.Equal(text, new DownResThread([new VerData { len = size }], 1).progressStr);

    /// <summary>Tables of a patch replace those of the same name, one by one, all or nothing.</summary>
    [Fact]
    public void A_patch_that_fails_half_way_leaves_whole_tables()
    {
        ExpectError("update db table error:", "update db error 2", "update db error 3");
        string database = Writable + "/" + Release.NameOf("data/data.db");
        Directory.CreateDirectory(Path.GetDirectoryName(database)!);
        Execute(
            database,
            "create table A(id integer, old); insert into A values(1,'old'); create table \"B c\"(id); insert into \"B c\" values(1)"
        );
        // The comments, the index and its quoted name must survive the copying of the create
        // statements.
        byte[] good = MakeDatabase(
            """
            create table A/* words (all) */(id integer primary key, msg text); insert into A values(5,'new');
            create index "by msg" -- for the search
              on A(msg)
            """
        );
        // a table whose name differs from that in its create statement, and one that brings a second statement
        byte[] renamed = MakeDatabase(
            "create table \"B c\"(id); insert into \"B c\" values(2); pragma writable_schema=1; update sqlite_master set sql='CREATE TABLE Other(id)' where name='B c'"
        );
        // The doubled quotes leave one quote inside each comment of the stored statement. A reader
        // that takes those for string marks would see the `drop table A` between them as text and
        // miss the second statement.
        byte[] second = MakeDatabase(
            "create table \"B c\"(id); insert into \"B c\" values(3); pragma writable_schema=1; update sqlite_master set sql='CREATE TABLE \"B c\"(id /*''*/); drop table A; /*''*/' where name='B c'"
        );

        var down = Run(Served("1", good), Served("2", renamed), Served("3", second));
        // `Run` has left `ready` true, so it is cleared to show that `UpdateDbs` sets it again.
        down.ready = false;
        down.UpdateDbs();
        Assert.True(down.ready);
        Assert.False(down.success);
        Assert.Equal(["1"], down.getLoadedDb().Select(data => data.name));
        // Failed patches count as done: one succeeded and two failed, which makes 3/3.
        Assert.Equal("3/3", down.progressUpdateDbStr);
        // SQLite refuses `indexed by` when the index is absent or unusable, so this also proves
        // that the index came along with table A.
        Assert.Equal("new", ReadText(database, "select msg from A indexed by \"by msg\" where msg>''"));
        // The row is still 1, not the 2 or 3 of the failed patches.
        Assert.Equal("1", ReadText(database, "select id from \"B c\""));

        VerData Served(string name, byte[] patch) => Offer(name, ResType.DATA_UPDATE, CommonLib.zlib.ZlibUtil.Compress(patch)!);
    }

    /// <summary>
    /// The last case is also 32 characters long, so length alone would not refuse it. A refused
    /// record leaves the earlier `name` as it was.
    /// </summary>
    [Theory]
    [InlineData("0123456789abcdef0123456789abcdef,c,100,1,a/b", true)]
    [InlineData("0123456789abcdef0123456789abcdef,c,100", false)]
    [InlineData("0123456789ABCDEF0123456789ABCDEF,c,100,1", false)]
    [InlineData("../../0123456789abcdef0123456789,c,100,1", false)]
    public void List_records_name_their_file_by_its_hash(string text, bool good)
    {
        var data = new VerData { name = "before" };
        Assert.Equal(good, data.FromStr(text));
        Assert.Equal(good ? "a/b" : "before", data.name);
    }

    /// <summary>
    /// Exactly 1 &lt;&lt; 20 bytes still count as 1024.00KB; the change to M comes only above that.
    /// </summary>
    [Theory]
    [InlineData(1536, "1.50KB")]
    [InlineData(1 << 20, "1024.00KB")]
    [InlineData(2 << 20, "2.00 M")]
    public void The_update_list_counts_in_megabytes_above_the_first(int bytes, string text) =>
        Assert.Equal(text, ShowUseTipsPomelt.coverM(bytes));

    [Fact]
    public void Deferred_packs_are_fetched_during_play()
    {
        AllowError("failed to load sprite loadres", "failed to found UIRoot"); // the panel stands alone here
        Device.Network = NetworkKind.Local; // on a computer without a connection the panel would wait
        AssetLoader2.dbVer = null;
        GameConfig.resBaseUrl = server.Address;
        var table = new VerTable();
        table.prepareDb();
        for (int i = 0; i < 25; i++)
            table.updateVerDb(Offer("pack" + i, ResType.MODEL_DOWN, Encoding.UTF8.GetBytes("pack " + i)));
        table.Close();

        var panel = MakePanel();
        panel.Init();
        StepUntil(() => panel.TotalText.text != "", "nothing was fetched");
        panel.SetLoadStatus(pause: true);
        // An exclusive lock is possible only once the paused run holds none on the table.
        StepUntil(() => CanLock(Writable + "/ver.ini"), "a paused run keeps the version table locked");
        panel.SetLoadStatus(pause: false);
        StepUntil(() => panel.TotalText.text == "100%", "not finished");
        Assert.All(VerTable.ReadMap()!.Values, data => Assert.Equal((int)VerData.ResPos.LOCAL, data.pos));
        Assert.Equal(1, panel.Total.FillAmount);
        // Records with `dlnum` 0 come first and the rest from high to low: 0, 5, 0, 9 turns into
        // 0, 0, 9, 5.
        Assert.Equal(
            [0, 0, 9, 5],
            panel.SortData([.. new[] { 0, 5, 0, 9 }.Select(n => new VerData { dlnum = n })]).Select(data => data.dlnum)
        );
    }

    [Fact]
    public void A_run_that_follows_a_silent_one_gets_the_same_file()
    {
        AllowError("failed to load sprite loadres", "failed to found UIRoot"); // the panel stands alone here
        Device.Network = NetworkKind.Local;
        AssetLoader2.dbVer = null;
        GameConfig.resBaseUrl = server.Address;
        var pack = Offer("pack", ResType.MODEL_DOWN, new byte[50_000]);
        var table = new VerTable();
        table.prepareDb();
        table.updateVerDb(pack);
        table.Close();
        server.StallOnce = pack.GetUrlName();

        var panel = MakePanel();
        panel.Init();
        // A file whose name starts with the pack's id shows that the first run is writing, so the
        // network is not cut too early.
        StepUntil(
            () => Directory.Exists(Writable) && Directory.GetFiles(Writable, pack.id + ".*", SearchOption.AllDirectories).Length > 0,
            "the download has not begun"
        );
        Device.Network = NetworkKind.None;
        // The panel needs a step while the network is gone to notice the loss before it returns.
        World.Step(0.01f);
        Device.Network = NetworkKind.Local;
        StepUntil(() => panel.TotalText.text == "100%", "not finished");
        // One request is the stalled one, the other belongs to the run that followed.
        Assert.Equal(2, server.Asked.Count);
        Assert.Equal((int)VerData.ResPos.LOCAL, VerTable.ReadMap()![pack.id].pos);
    }

    static bool CanLock(string file)
    {
        var db = new SQLiteBase(file, false);
        try
        {
            // The commit in the same call gives the lock back at once, so the probe does not hold
            // up the panel. Errors other than a lock go on to the test.
            db.ExecuteNonQuery("begin exclusive; commit");
            return true;
        }
        catch (Exception e) when (e.Message.Contains("locked"))
        {
            return false;
        }
        finally
        {
            db.CloseDatabase();
        }
    }

    /// <summary>
    /// Builds the panel without a prefab, so each widget field is filled by hand before a caller
    /// runs `Init`.
    /// </summary>
    static kq.view.ResDownManager MakePanel()
    {
        var root = GameObject.NewElement("panel");
        T Add<T>()
            where T : Component, new() => GameObject.NewElement(typeof(T).Name, root.Transform).AddComponent<T>();
        var panel = root.AddComponent<kq.view.ResDownManager>();
        panel.desc = Add<Text>();
        panel.TotalText = Add<Text>();
        panel.TotalText2 = Add<Text>();
        panel.ItemText = Add<Text>();
        panel.internetType = Add<Text>();
        panel.Total = Add<Image>();
        panel.startBtnImg = Add<Image>();
        panel.Total2 = Add<Slider>();
        panel.tipsRoot = GameObject.NewElement("tips");
        panel.DragRoot = root.Transform;
        panel.OpenTipsBtn = Add<Button>();
        panel.CloseBtn = Add<Button>();
        panel.SureBtn = Add<Button>();
        panel.pauseBtn = Add<Button>();
        panel.StartBtn = Add<Button>();
        return panel;
    }
}
