/*
 * Sets lists that make their items in different ways side by side: at once, deferred, recycled
 * over 10,000 slots, and fed from a host-side list. The base class prepares the shared template
 * and the pool, then calls Fill. Column wraps a scrolling window around a plain vertical group,
 * while Recycling puts a virtual layout and its list on the content.
 */
using Engine;
using uiext;

namespace Gallery.Shown;

sealed class Lists : ListScene
{
    const float Width = 196;
    const float Height = 430;

    public override string Name => "lists";
    public override string Shows => "immediate, deferred, recycling and host-side lists";

    protected override void Fill()
    {
        ListOn(Column("immediate, 12", 0), new(Width, 50)).UpdateItems(12);

        var deferred = ListOn(Column("deferred, 300", 1), new(Width, 50));
        // The template is shared, so this height also holds for items copied from it later by
        // other lists.
        Template.GetComponent<LayoutElement>()!.PreferredHeight = 50;
        deferred.delay = true;
        deferred.InitItems(300);

        Recycling<VirtualVerticalLayoutGroup>(Upright("recycling, 10,000", 2), RectAxis.Vertical, Width, 50).spacing = 6;
        var grid = Recycling<VirtualGridLayoutGroup>(Upright("recycling grid", 3), RectAxis.Vertical, 61, 61);
        grid.cellSize = new(61, 61);
        grid.spacing = new(6, 6);
        Recycling<VirtualHorizontalLayoutGroup>(Window("recycling row", 13, 510, 1092, 60), RectAxis.Horizontal, 110, 60).spacing = 6;

        var host = Column("host-side, selectable", 4).GameObject.AddComponent<ListView>();
        // Template, selectable and selection are set before Data, so they are in place when the
        // items are made.
        host.ItemPrefab = Template;
        host.selectable = true;
        host.lastSelected = 1;
        host.Data = new ListData(new[] { "林泽", "苏晚", "陈石", "何青", "顾岩" });
    }

    /// <summary>
    /// Place 4 starts at 13 + 4 * 224 = 909. A sheet is 216 wide, which leaves a gap of 8.
    /// </summary>
    RectTransform Upright(string caption, int place) => Window(caption, 13 + place * 224, 16, Width, Height);

    RectTransform Column(string caption, int place)
    {
        var content = Scroll<ScrollView>(Upright(caption, place), RectAxis.Vertical).Content!;
        content.GameObject.AddComponent<VerticalLayoutGroup>().Spacing = 6;
        return content;
    }

    /// <summary>Makes a recycling list of 10,000 slots, scrolled to the middle.</summary>
    static T Recycling<T>(RectTransform window, RectAxis axis, float width, float height)
        where T : VirtualLayoutGroup, new()
    {
        var content = Scroll<ScrollRectEx>(window, axis).Content!.GameObject;
        var layout = content.AddComponent<T>();
        var list = content.AddComponent<UIListExt>();
        list.prefab = Item;
        (list.pWide, list.pHigh) = (width, height);
        list.delay = true;
        list.InitItems(10_000);
        // Delayed because callers set spacing and cell size only after this method returns, and
        // the position of slot 5000 depends on them.
        Tween.Call(0.05f, () => list.CenterOnItem(5000)).Owner(list);
        return layout;
    }
}
