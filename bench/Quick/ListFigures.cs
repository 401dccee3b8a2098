/*
 * Measures a virtual list of 10,000 rows at rest and while it scrolls. Open builds the whole
 * scene: a Lua state, a row template in the model pool, a scroll view and the list, which it
 * scrolls until rows are showing. Pass, Scroll and Allocated each start from a fresh Open and
 * differ in what they repeat and count. ScrollRows is the shared step, one row and one frame at a
 * time.
 */
using Engine;
using Scripting;
using uiext;

namespace Bench.Quick;

/// <summary>A recycling list of 10,000 rows, whose script gets a callback for each row that comes and goes.</summary>
internal static class ListFigures
{
    const int Count = 10_000;
    const float RowHeight = 40;

    public static readonly Figure[] Figures =
    [
        new("visibility pass over 10,000 slots", 40, "µs", Pass),
        new("scroll that list by a row, a frame", null, "µs", Scroll),
        new("  bytes allocated in that frame", 0, "B", () => Allocated()),
    ];

    private static UIListExt Open()
    {
        Figure.EmptyWorld();
        var scripts = new GameObject("gameroot").AddComponent<LuaManager>().luaState!;
        // The script's callbacks are empty, so they add little beyond the call itself. The preload
        // entry lets Lua's require find "Row" without a script file.
        scripts.Run("Row = { Awake = function() end, Start = function() end, OnClose = function() end } package.preload.Row = Row.Awake");
        var shelf = GameObject.NewElement("templates");
        // The template's parent is inactive, so the template itself takes no part in the frames.
        shelf.SetActive(false);
        var row = GameObject.NewElement("row", shelf.Transform);
        row.AddComponent<Image>();
        row.AddComponent<LayoutElement>();
        row.AddComponent<LuaBehaviour>().luaFile = "Row";
        UIModelPool.GetInst().AddPrefab("prefab/row.vaskel", row);

        var root = GameObject.NewElement("root");
        root.AddComponent<Canvas>().ReferenceHeight = 640;
        var view = GameObject.NewElement("view", root.Transform).AddComponent<ScrollRectEx>();
        // A height of 640 shows 16 rows of 40 at a time.
        view.GameObject.Rect!.SizeDelta = new(300, 640);
        view.GameObject.AddComponent<RectMask>();
        var content = GameObject.NewElement("content", view.Transform);
        view.Content = content.Rect!;
        view.Content.Pivot = new(0.5f, 1);
        view.Content.SetInset(RectEdge.Top, 0, 0);
        content.AddComponent<VirtualVerticalLayoutGroup>();
        content.AddComponent<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;

        var list = content.AddComponent<UIListExt>();
        list.prefab = "Row";
        (list.pWide, list.pHigh) = (300, RowHeight);
        list.delay = true;
        // The chunk returns a function, which Run hands back as the first of its results. It only
        // sets a global, to keep the script's share small.
        list.createItemCb = (LuaFunctionRef)scripts.Run("return function(index, row) shown = index end")![0]!;
        list.onItemHide = (LuaFunctionRef)scripts.Run("return function(index) hidden = index end")![0]!;
        // Comes after the prefab, the row size and the callbacks, so the list has them all when it
        // sets up its items.
        list.InitItems(Count);
        ScrollRows(list, 100);
        // 100 steps of 40 move the content by 4,000, which brings row 101 into view. An empty list
        // would otherwise give flattering times.
        if (list.GetItem(101) == null)
            throw new InvalidOperationException("the list shows no rows");
        return list;
    }

    private static void ScrollRows(UIListExt list, int frames)
    {
        var content = list.GameObject.Rect!;
        while (frames-- > 0)
        {
            // Moves by one row and wraps at 9,980 rows, or 399,200: after 399,160 comes 0. The
            // view thus stays within the content however many frames are asked for.
            content.AnchoredPosition = new(0, (content.AnchoredPosition.Y + RowHeight) % ((Count - 20) * RowHeight));
            World.Step(0.03f);
        }
    }

    private static Reading Pass()
    {
        // Nothing scrolls between the repeats, so this times the pass over unchanged rows.
        var list = Open();
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                    list.updateChildVisible2();
            }) / 1000;
    }

    private static Reading Scroll()
    {
        var list = Open();
        // The warm-up of 600 frames scrolls on by 600 rows before timing starts.
        return Figure.Nanoseconds(n => ScrollRows(list, n), warmUp: 600) / 1000;
    }

    private static Reading Allocated()
    {
        var list = Open();
        return Figure.Bytes(frames => ScrollRows(list, frames));
    }
}
