using System.Text;
using CommonLib.zlib;
using Engine;
using kq.res;

/// <summary>Starts of the client with its update screen against an update server of its own.</summary>
public abstract class UpdateTest : GameTest
{
    protected readonly FileServer server = new();
    protected int handedOver;

    protected UpdateTest()
    {
        new BundleFolder("res").Finish();
        new BundleFolder("ui")
            .Add("prefab/commondialog/confirmdialogbox02.vaskel", [], m => m.Add("ConfirmDialogBox02", "template", Release.ConfirmBox))
            .Finish();
    }

    public override void Dispose()
    {
        server.Dispose();
        base.Dispose();
    }

    protected byte[] MakeTables(params (string table, string value)[] tables) =>
        MakeDatabase(
            string.Join(
                ';',
                tables.Select(t =>
                    $"create table \"{t.table}\"(id integer primary key, msg text); insert into \"{t.table}\" values(1,'{t.value}')"
                )
            )
        );

    /// <summary>Starts the program anew and runs the update until it hands over to the game, or asks in a message box.</summary>
    protected void Start()
    {
        Begin();
        StepUntil(() => handedOver > 0 || Box != null, "neither ready nor a question");
    }

    protected void Begin()
    {
        ClientState.Reset();
        World.Reset();
        new GameObject("gameroot").AddComponent<AssetLoader2>();
        AssetLoader2.dbVer = VerTable.ReadMap(); // the game reads it for the first picture
        var root = GameObject.NewElement("panel");
        root.SetActive(false);
        var screen = root.AddComponent<ResUpdate>();
        screen.info = GameObject.NewElement("info", root.Transform).AddComponent<Text>();
        screen.progressText = GameObject.NewElement("progress", root.Transform).AddComponent<Text>();
        screen.foreGround = GameObject.NewElement("bar", root.Transform).AddComponent<Slider>();
        screen.showBox = GameObject.NewElement("boxes", root.Transform);
        screen.OnReady = () => handedOver++;
        root.SetActive(true);
        handedOver = 0;
    }

    protected static ConfirmDialogBox? Box => GameObject.Find("Box(Clone)")?.GetComponent<ConfirmDialogBox>();

    protected void Press(bool yes)
    {
        var box = Box!;
        if (yes)
            box.OnContinueBtn();
        else
            box.OnCancelBtn();
        World.Step(0.01f);
        StepUntil(() => handedOver > 0 || Box != null, "neither ready nor a question");
    }

    /// <summary>Ends the program as a power cut does: the files stay as they lie on the disk at this moment.</summary>
    protected void EndWithoutNotice()
    {
        var screen = GameObject.Find("panel")!.GetComponent<ResUpdate>()!;
        // the threads of a killed program write no more, and a database can only be copied between two transactions
        screen.dThread?.Stop();
        SpinWait.SpinUntil(() => screen.dThread is not { ready: false });
        screen.worker?.Wait();
        string copy = Folder + "/as it was";
        foreach (string file in Directory.GetFiles(Writable, "*", SearchOption.AllDirectories))
        {
            if (file.Contains(".tmp") || file.EndsWith(".lock"))
                continue;
            string target = copy + file[Writable.Length..];
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            File.Copy(file, target);
        }
        ClientState.Reset();
        World.Reset();
        Directory.Delete(Writable, true);
        Directory.Move(copy, Writable);
    }

    /// <summary>Returns what the game reads of a file, wherever it lies.</summary>
    protected static string ReadServed(VerData row)
    {
        if (row.FileOnDevice is not { } file || !File.Exists(file))
            return "nothing";
        byte[] bytes = File.ReadAllBytes(file);
        return Encoding.UTF8.GetString(row is { packed: true, Copy: VerData.CopyKind.Packaged } ? ZlibUtil.Decompress(bytes)! : bytes);
    }
}
