/*
 * Redraws a debug overlay on each OnGUI call: the toggles pick a view, the view picks a loader,
 * and that loader's bundles fill the panels. Preloaded bundles and cached sprites come from shared
 * stores, so the UI and Res views list the same ones. Pressing "showinfo" in a row puts its bundle
 * into temp, which opens the detail window until "close" clears the field. Scroll positions live
 * in fields because the scroll view takes the old position and returns the new one.
 */
namespace kq.res;

/// <summary>Shows the bundles of one root that are in use, waiting to be closed or preloaded, and the sprites that are cached.</summary>
public class ResProfiler : Component
{
    /// <summary>The height of the row of toggles.</summary>
    const int gap = 40;
    const int ItemSize = 22;
    const int DetailWindow = 1;

    static readonly Vector2 NativeResolution = new(1386, 640);

    /// <summary>Where each panel is scrolled to.</summary>
    readonly Dictionary<Panel, Vector2> dicpos = [];
    View view = View.UI;

    /// <summary>The bundle that the detail window shows.</summary>
    LoadedAssetBundle? temp;
    /// <summary>
    /// One position serves the detail window for whatever bundle it shows; neither closing it nor
    /// choosing another bundle resets it.
    /// </summary>
    Vector2 desppos;

    enum View
    {
        /// <summary>
        /// Reached by switching the active toggle off. Like Hidden, it selects no loader.
        /// </summary>
        None,
        UI,
        Res,
        Hidden,
    }

    /// <summary>The profiler's panels: the name is a panel's title, the value its window's id.</summary>
    enum Panel
    {
        /// <summary>
        /// Counting on from DetailWindow gives the panels the ids 2 to 5, so none shares the detail
        /// window's id 1.
        /// </summary>
        ResProfiler = DetailWindow + 1,
        delProfiler,
        preloadProfiler,
        icon,
    }

    static Vector2 PanelSize => new(Screen.Width / 3, Screen.Height / 3);

    protected override void OnGUI()
    {
        using var scale = DesignScale.Begin(NativeResolution);
        using (DebugGui.Area(new Rect(0, 0, PanelSize.X, gap), Color.Black))
        using (DebugGui.Horizontal())
        {
            DrawChoice(View.UI, "UI资源");
            DrawChoice(View.Res, "res资源");
            DrawChoice(View.Hidden, "隐藏资源");
        }
        var loader = view switch
        {
            View.UI => AssetLoader2.Instance?.uiLoader,
            View.Res => AssetLoader2.Instance?.resLoader,
            _ => null,
        };
        // Without a loader only the toggles remain. temp is kept, so an open detail window returns
        // with the next view that has a loader.
        if (loader == null)
            return;
        DrawBundles(Panel.ResProfiler, new(0, gap), loader.m_LoadedAssetBundles);
        DrawBundles(Panel.delProfiler, new(0, gap + PanelSize.Y), loader.toDelAsset);
        DrawBundles(Panel.preloadProfiler, new(PanelSize.X, gap), AssetLoader2.preloadAssetBundles);
        // The sprites go into the third column: with a screen width of 1386 a panel is 462 wide,
        // and this one starts at x = 924.
        DrawSprites(2 * PanelSize + new Vector2(0, view == View.UI ? gap : 0));
        if (temp is { } chosen)
        {
            var place = new Rect(Screen.Width * 0.5f - 100, Screen.Height * 0.5f - 200, view == View.UI ? 200 : 400, 400);
            // The callback holds chosen rather than temp, which a button may change or clear while
            // the windows are drawn.
            DebugGui.Window(DetailWindow, place, chosen.m_assetBundleName, () => DrawDetails(chosen));
        }
    }

    void DrawChoice(View choice, string text)
    {
        bool wasOn = view == choice;
        // A result that differs from the old state means a click. Clicking "res资源" while UI is
        // active selects Res; clicking it again selects None.
        if (DebugGui.Toggle(wasOn, text) != wasOn)
            view = wasOn ? View.None : choice;
    }

    void DrawBundles(Panel panel, Vector2 corner, Dictionary<string, LoadedAssetBundle> bundles)
    {
        // An empty collection gets no panel, whereas DrawSprites draws its panel even at zero,
        // which keeps the "GC" button reachable.
        if (bundles.Count == 0)
            return;
        DrawPanel(panel, corner, bundles.Count, () => DrawList(panel, bundles.Values, DrawBundle));
    }

    void DrawBundle(LoadedAssetBundle bundle)
    {
        using var row = DebugGui.Horizontal();
        DrawName(bundle);
        DebugGui.Label(bundle.m_ReferencedCount.ToString());
        if (DebugGui.Button("showinfo"))
            temp = bundle;
    }

    void DrawSprites(Vector2 corner)
    {
        var atlases = SpritePool.instance.abDict;
        DrawPanel(
            Panel.icon,
            corner,
            atlases.Count,
            () =>
            {
                if (DebugGui.Button("GC"))
                {
                    GC.Collect();
                    Assets.UnloadUnused();
                }
                DrawList(Panel.icon, atlases.Values, DrawAtlas);
            }
        );
    }

    static void DrawAtlas(SpritePool.SpriteAsset atlas)
    {
        DebugGui.Label(atlas.abname, size: ItemSize);
        foreach (var (name, item) in atlas.sprites)
        {
            using var row = DebugGui.Horizontal();
            DrawName(name, item.sp != null);
            if (item.sp != null)
                DebugGui.Label(item.sp.Texture?.Name ?? "");
        }
    }

    static void DrawPanel(Panel panel, Vector2 corner, int count, Action body) =>
        DebugGui.Window((int)panel, new Rect(corner.X, corner.Y, PanelSize.X, PanelSize.Y), $"{panel}__ {count}", body, pinned: true);

    void DrawList<T>(Panel panel, IEnumerable<T> entries, Action<T> draw) =>
        dicpos[panel] = DebugGui.ScrollView(
            dicpos.GetValueOrDefault(panel),
            0,
            0,
            () =>
            {
                // Runs over the live collection, so a draw callback must not add entries to it:
                // the enumeration would throw.
                foreach (var entry in entries)
                    draw(entry);
            }
        );

    void DrawDetails(LoadedAssetBundle bundle)
    {
        // The press that closes the window skips the content for this pass; from the next OnGUI
        // on, temp is null and no window is drawn.
        if (DebugGui.Button("close"))
            temp = null;
        else
            desppos = DebugGui.ScrollView(desppos, 0, 0, () => DrawReferences(bundle), background: Color.Black);
    }

    static void DrawReferences(LoadedAssetBundle bundle)
    {
        DebugGui.Label(bundle.m_assetBundleName);
        DebugGui.Space(20);
        DebugGui.Label("被引用");
        foreach (var (referrer, count) in bundle.parentList)
            DebugGui.Label(referrer + "    " + count);
        DebugGui.Space(20);
        DebugGui.Label("引用");
        bundle.deps.ForEach(DrawName);
    }

    static void DrawName(LoadedAssetBundle bundle) => DrawName(bundle.m_assetBundleName, bundle.m_AssetBundle != null);

    static void DrawName(string name, bool loaded) => DebugGui.Label(name, loaded ? Color.Green : Color.Red, ItemSize);
}
