/*
 * Shows a list of 10,000 entries with a handful of row objects. Build makes a content rectangle as
 * tall as the whole list, 520,000 units, so the scroll view and its bar work as if every row
 * existed. Filler makes enough rows to cover the viewport and, after each scroll, moves and
 * relabels them. It must get its content and view through Begin before its first update.
 */
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

/// <summary>A long list in which only the visible rows exist; they are filled anew while the list scrolls.</summary>
sealed class Rows : GalleryScene
{
    const int Count = 10_000;
    const float RowHeight = 52;

    public override string Name => "rows";
    public override string Shows => "a list with 10,000 rows";

    public override void Build()
    {
        var root = Open();
        var frame = Box(root, "List", 200, 40, 738, 560, Paper);
        Label(frame.Transform, "名册  10,000", 24, 8, 400, 44, 24, Red);
        var view = Element(frame.Transform, "Viewport", 16, 60, 680, 484);
        view.GameObject.AddComponent<RectMask>();
        var content = Element(view, "Content", 0, 0, 680, Count * RowHeight);
        var rail = Box(frame.Transform, "Scrollbar", 706, 60, 16, 484, Shade);
        var handle = Box(rail.Transform, "Handle", 0, 0, 16, 40, Red).Rect;
        handle.Pivot = new(0.5f);
        handle.AnchoredPosition = default;
        // The handle stands for 484 of 520,000 units, less than one unit of the rail, so the extra
        // 30 keep it large enough to see and grab.
        handle.SizeDelta = new(0, 30);
        var bar = rail.GameObject.AddComponent<Scrollbar>();
        bar.HandleRect = handle;
        bar.Direction = SliderDirection.BottomToTop;
        var scroll = frame.GameObject.AddComponent<ScrollView>();
        scroll.Content = content;
        scroll.Viewport = view;
        scroll.Horizontal = false;
        scroll.VerticalScrollbar = bar;
        scroll.ScrollSensitivity = 80;
        frame.GameObject.AddComponent<Filler>().Begin(content, view);
        // The middle leaves 259,758 units above the view, so the first row shown is number 4,996.
        scroll.VerticalNormalizedPosition = 0.5f;
    }

    sealed class Filler : Component
    {
        static readonly string[] names = ["刘备", "关羽", "张飞", "赵云", "马超", "黄忠", "诸葛亮", "庞统", "魏延", "姜维", "曹操", "孙权"];
        RectTransform content = null!;
        (RectTransform Place, Text Name, Text Number)[] rows = [];
        /// <summary>
        /// No row index is -1, so the first update fills the rows even at the top of the list.
        /// </summary>
        int first = -1;

        public void Begin(RectTransform content, RectTransform view)
        {
            this.content = content;
            // 484 / 52 gives 9 whole rows, and two more cover the cut ones at both ends: scrolled
            // by 40, the view shows 12 units of one row, 9 full rows and 4 units of another, 11 in
            // all.
            rows = new (RectTransform, Text, Text)[(int)(view.Size.Y / RowHeight) + 2];
            for (int i = 0; i < rows.Length; i++)
            {
                var row = Box(content, "Row", 0, 0, 680, RowHeight - 6, Shade);
                rows[i] = (
                    row.Rect,
                    Label(row.Transform, "", 20, 0, 300, RowHeight - 6, 20),
                    Label(row.Transform, "", 460, 0, 200, RowHeight - 6, 20, Red, TextAlignment.MiddleRight)
                );
            }
        }

        /// <summary>
        /// Runs late in the frame, to use the position that scrolling has left. It returns early
        /// while the same row is on top.
        /// </summary>
        protected override void OnLateUpdate()
        {
            // The clamp holds the last index within the list, also when the content is pulled past
            // an end: the highest start is 9,989 with 11 rows.
            int now = Math.Clamp((int)(content.AnchoredPosition.Y / RowHeight), 0, Count - rows.Length);
            if (now == first)
                return;
            first = now;
            for (int i = now; i < now + rows.Length; i++)
            {
                // The remainder ties an entry to one row object while it stays in view. Going from
                // start 0 to 1, entry 11 takes over the object of entry 0, and the others keep
                // their places.
                var (place, name, number) = rows[i % rows.Length];
                place.AnchoredPosition = place.AnchoredPosition with { Y = -i * RowHeight };
                name.text = names[i % names.Length];
                number.text = $"{i + 1:N0}";
            }
        }
    }
}
