using System.Text;

namespace kq.res;

/// <summary>The load profiler: lists the bundles that this process has opened, and saves them as a preload list.</summary>
public class AssetsProfiler : Component
{
    const int RowSize = 18;
    const int SumSize = 22;

    static readonly Vector2 NativeResolution = new(1138, 640);
    static readonly Color Backdrop = new(0, 0, 0, 0.3f);
    static readonly string[] AlwaysPreloaded = ["ui/ui", "res/skillanims.vaskel", "res/effect/E_UI_zhandou_xuecao.vaskel"];

    /// <summary>The opened bundles in the order of their reports; saving sorts the list.</summary>
    public static readonly List<LoadResInfo> LoadList = [];
    public static bool isBeginProfiler = true;

    bool isShowlist;
    Vector2 listScroll;

    /// <summary>Adds a bundle to the list. Only the first report of a name counts.</summary>
    public static void AddLoadItem(bool isUI, bool isAsync, string name, int length)
    {
        if (isBeginProfiler && !CheckInLoadList(name))
            LoadList.Add(new LoadResInfo(isUI, isAsync, name, length));
    }

    public static bool CheckInLoadList(string name) => LoadList.Exists(load => load.ResName == name);

    /// <summary>Sorts the list in place: the root "res" before "ui", and each root by name.</summary>
    public static List<LoadResInfo> SortList(List<LoadResInfo> list)
    {
        list.Sort((a, b) => a.isUIRes != b.isUIRes ? a.isUIRes.CompareTo(b.isUIRes) : string.CompareOrdinal(a.ResName, b.ResName));
        return list;
    }

    /// <summary>Writes the preload list beside the program, and puts it on the clipboard.</summary>
    public static void DoSaveLog()
    {
        var paths = SortList(LoadList).Select(load => (load.isUIRes ? "ui/" : "res/") + load.ResName).Concat(AlwaysPreloaded);
        string text = string.Concat(paths.Select(path => path + "\t1" + Environment.NewLine));
        FileUtilNew.WriteWhole(Folders.Data + "/Resources/proloader.txt", Encoding.UTF8.GetBytes(text));
        Device.Clipboard = text;
    }

    /// <summary>Records a bundle that the asset service has opened.</summary>
    internal static void OnBundleOpened(string root, string name, Bundle bundle, bool isAsync)
    {
        if (DeveloperSwitch.IsOn)
            AddLoadItem(root == AssetLoader2.kUIPath, isAsync, name, (int)bundle.FileSize);
    }

    protected override void OnGUI()
    {
        using var scale = DesignScale.Begin(NativeResolution);
        using (DebugGui.Area(new Rect(0, -8, 200, 58)))
        using (DebugGui.Horizontal())
        {
            if (DebugGui.Button("保存记录", 80, 40))
                DoSaveLog();
            if (DebugGui.Button("显示", 80, 40))
                isShowlist = !isShowlist;
        }
        if (LoadList.Count == 0)
            return;
        using (DebugGui.Area(new Rect(0, 50, 500, 700), Backdrop))
        {
            listScroll = DebugGui.ScrollList(listScroll, 0, 400, isShowlist ? LoadList.Count : 0, RowSize + 4, DrawLoad);
            DebugGui.Space(20);
            DrawSums();
        }
    }

    static void DrawLoad(int index)
    {
        var load = LoadList[index];
        string text = $"{load.ResName} {Megabytes(load.len)}    {(load.isUIRes ? "UI" : "Res")}";
        DebugGui.Label(text, load.isAsync ? Color.White : Color.Red, RowSize);
    }

    static void DrawSums()
    {
        int ui = LoadList.Count(load => load.isUIRes);
        DebugGui.Label("UI count  " + ui, size: SumSize);
        DebugGui.Label("RES count  " + (LoadList.Count - ui), size: SumSize);
        DebugGui.Label("Async count  " + LoadList.Count(load => load.isAsync), size: SumSize);
        DebugGui.Label("total count  " + LoadList.Count, size: SumSize);
        DebugGui.Label("total len " + Megabytes(LoadList.Sum(load => (long)load.len)), size: SumSize);
    }

    static string Megabytes(long bytes) => (bytes / 1024.0 / 1024.0).ToString("F3");
}
