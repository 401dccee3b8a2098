/*
 * Shows a list of 10,000 rows with just 13 row objects. OnStart builds a viewport, a content as
 * tall as the full list, the rows and a scrollbar, then ties them to a ScrollView. After that a
 * change of the scroll position calls Fill, which moves the rows that left the window to the
 * places that entered it.
 */
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class LongList : GalleryScene
{
    public override string Name => "rows";
    public override string Shows => "a list with 10,000 rows, of which only the visible ones exist";

    public override void Build()
    {
        var frame = Box(Open(), "List", 269, 30, 600, 580, Paper);
        frame.GameObject.AddComponent<RecycledRows>();
    }
}

/// <summary>A few rows that take the place and the text of whatever comes into view.</summary>
sealed class RecycledRows : Component
{
    const int Count = 10_000, Height = 48;

    readonly List<(RectTransform Place, Text Label)> rows = [];
    ScrollView scroll = null!;
    /// <summary>
    /// Index of the topmost filled row; -1 means that nothing is filled yet, so the first Fill
    /// skips no row.
    /// </summary>
    int first = -1;

    protected override void OnStart()
    {
        var view = Element(Transform, "Viewport", 10, 10, 556, 560);
        view.GameObject.AddComponent<RectMask>();
        var content = Element(view, "Content", 0, 0, 556, Count * Height);
        // 560 / 48 is 11 in whole numbers, so 13 rows are made: 11 full ones and one cut off at
        // each edge.
        for (int i = 0; i <= 560 / Height + 1; i++)
        {
            var row = Box(content, "Row", 0, 0, 556, Height - 6, Shade);
            rows.Add((row.Rect, Label(row.Transform, "", 16, 0, 520, Height - 6, 22)));
        }
        var rail = Box(Transform, "Scrollbar", 576, 10, 14, 560, Shade);
        var bar = rail.GameObject.AddComponent<Scrollbar>();
        bar.HandleRect = Box(rail.Transform, "Handle", 0, 0, 14, 14, Red).Rect;
        (bar.HandleRect.SizeDelta, bar.HandleRect.AnchoredPosition) = (default, default);
        bar.Direction = SliderDirection.BottomToTop;
        scroll = GameObject.AddComponent<ScrollView>();
        (scroll.Content, scroll.Viewport, scroll.Horizontal, scroll.VerticalScrollbar) = (content, view, false, bar);
        scroll.OnValueChanged.AddListener(_ => Fill());
        scroll.Velocity = new(0, 4000);
        Fill();
    }

    void Fill()
    {
        // The upper bound is 9,987, so the last window still ends at row 10,000; the lower one
        // holds when the list is pulled past its top.
        int now = Math.Clamp((int)(scroll.Content!.AnchoredPosition.Y / Height), 0, Count - rows.Count);
        for (int i = now; i < now + rows.Count; i++)
        {
            // Rows that were already in the window keep their object. Going from 0 to 2, rows 2 to
            // 12 stay, while 13 and 14 take objects 0 and 1.
            if (first >= 0 && i >= first && i < first + rows.Count) continue;
            var (place, label) = rows[i % rows.Count];
            place.SetInset(RectEdge.Top, i * Height, Height - 6);
            label.text = $"<color=#A82B21>{i + 1}</color>  第 {i + 1} 位武将";
        }
        first = now;
    }
}
