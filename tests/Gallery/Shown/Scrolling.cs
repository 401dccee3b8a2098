/*
 * Fills four windows with different ways to scroll or arrange items: a snapping row, a carousel,
 * columns nested in a row, and a fan of buttons. Fill makes each window and passes it to the
 * method that furnishes it. The windows share no state. Within a method the order counts: scroll
 * view and layout come first, then the items, then the calls that act on the items.
 */
using Engine;
using uiext;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class Scrolling : ListScene
{
    public override string Name => "scrolling";
    public override string Shows => "a snapping row, nested scroll views, a carousel and a fan menu";
    public override float SettleTime => 1.3f;

    protected override void Fill()
    {
        SnappingRow(Window("snaps to the left edge", 16, 16, 520, 130));
        Carousel(Window("carousel", 582, 16, 520, 130));
        Nested(Window("columns in a row: a cross drag goes outwards", 16, 216, 520, 354));
        Fan(Window("fan", 582, 216, 520, 354));
    }

    static void SnappingRow(RectTransform window)
    {
        var view = Scroll<ScrollRectEx>(window, RectAxis.Horizontal);
        view.DragChildType = SnappingScrollView.DragChildPos.Left;
        view.ElasticitySpeed = view.totargetSpeed = 10;
        view.Content!.GameObject.AddComponent<HorizontalLayoutGroupOffset>().Spacing = 10;
        // Ten items of 140 with gaps of 10 need 1,490 units, well over the window's 520, so there
        // is a way to scroll.
        ListOn(view.Content, new(140, 130)).UpdateItems(10);
        // Snapping is set up once the items exist, and the target index 3 refers to one of them.
        view.CenterInit(view.Content.GameObject, "row");
        view.ResetTargetIndex(3);
    }

    static void Carousel(RectTransform window)
    {
        var strip = window.GameObject.AddComponent<NewCarouselImage>();
        strip.prefab = Item;
        // A cell as large as the window shows one picture at a time. These settings precede
        // UpdateItems, which builds the strip from them.
        strip.mCellSize = window.Size;
        strip.mSpacing = new(10, 0);
        strip.mTweenStepNum = 20;
        strip.mAutoLoop = strip.mDrag = true;
        strip.UpdateItems(4);
    }

    static void Nested(RectTransform window)
    {
        var outer = Scroll<ScrollView>(window, RectAxis.Horizontal);
        outer.Content!.GameObject.AddComponent<HorizontalLayoutGroup>().Spacing = 10;
        for (int i = 0; i < 6; i++)
        {
            var column = Box(outer.Content, "Column", 0, 0, 140, window.Size.Y, Shade).Rect;
            // The row's layout takes a column's width from here. Six columns and their gaps make
            // 890 units, so the outer view can scroll too.
            column.GameObject.AddComponent<LayoutElement>().PreferredWidth = 140;
            var content = Scroll<ScrollView>(column, RectAxis.Vertical).Content!;
            // Ties the column to the outer view, which is how a sideways drag begun on a column
            // can move the row.
            column.GameObject.AddComponent<ScrollRectCons>().Init(outer);
            content.GameObject.AddComponent<VerticalLayoutGroup>().Spacing = 6;
            // The columns hold 3, 6, 9 and up to 18 items. Three take 162 units and nine take 498,
            // so some columns fit the window and others must scroll.
            ListOn(content, new(140, 50)).UpdateItems(3 + 3 * i);
        }
    }

    /// <summary>Adds a fan of buttons. A click hides the button, and the others fan out anew.</summary>
    static void Fan(RectTransform window)
    {
        // The fan has no size: it is just the point around which the buttons are laid out.
        var fan = Element(window, "Fan", 260, 150, 0, 0);
        fan.GameObject.AddComponent<MyCircleLayoutGroup>();
        for (int i = 1; i <= 9; i++)
        {
            var button = Button(fan, i.ToString(), 0, 0, 56, 56);
            // A middle pivot makes the layout place a button by its centre, not by the upper left
            // corner that Element sets.
            button.GameObject.Rect!.Pivot = new(0.5f);
            // The variable is declared inside the loop, so each listener hides its own button.
            button.OnClick.AddListener(() => button.GameObject.SetActive(false));
        }
    }
}
