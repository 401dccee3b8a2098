/*
 * Measures the user interface: layout, idle frames, allocation, glyphs and a recycling list. Each
 * measurement first calls Open, which empties the world and builds the same panel, and then times
 * its own change on top of it. The loops step the whole world, except for the text change, which
 * updates only the canvases, and the glyphs, which ask the font directly. ScrollList adds its view
 * to the root that Open made, so the panel's own cost is part of its frames.
 */
using System.Diagnostics;
using System.Numerics;
using Engine;

namespace Bench.Quick;

internal static class CanvasFigures
{
    /// <summary>
    /// The demand of 0 bytes means that the median stretch of 100 frames must allocate nothing at
    /// all. The steady frame has no demand and is only printed.
    /// </summary>
    public static readonly Figure[] Figures =
    [
        new("lay 500 elements out after one text change", 220, "µs", Change),
        new("a frame of the same panel without changes", null, "µs", Steady),
        new("  bytes allocated in it", 0, "B", () => Allocated()),
        new("a new glyph of 24 px", 50, "µs", NewGlyph),
        new("scroll a list of 10,000 recycled rows, a frame", 40, "µs", ScrollList),
    ];

    /// <summary>
    /// Opens a panel of 100 rows, each with an icon and three labels, all sized by layout groups. Returns one of the labels.
    /// </summary>
    private static Text Open()
    {
        Figure.EmptyWorld();
        var root = GameObject.NewElement("root");
        root.AddComponent<Canvas>().ReferenceHeight = 640;
        root.AddComponent<GraphicRaycaster>();
        new GameObject("events").AddComponent<EventSystem>();
        PushedInput.Move(new(600, 300));
        var list = GameObject.NewElement("list", root.Transform);
        list.AddComponent<VerticalLayoutGroup>().ChildForceExpandHeight = false;
        list.AddComponent<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        Text? label = null;
        // A row, its icon and its three labels are five elements, which makes 500 for the 100
        // rows.
        for (int i = 0; i < 100; i++)
        {
            var row = GameObject.NewElement("row", list.Transform);
            row.AddComponent<Image>();
            row.AddComponent<HorizontalLayoutGroup>().Spacing = 4;
            GameObject.NewElement("icon", row.Transform).AddComponent<LayoutElement>().PreferredWidth = 40;
            label = GameObject.NewElement("name", row.Transform).AddComponent<Text>();
            label.text = "诸葛亮 " + i;
            GameObject.NewElement("level", row.Transform).AddComponent<Text>().text = "等级 " + i;
            GameObject.NewElement("state", row.Transform).AddComponent<Text>().text = "出征";
        }
        // Two frames let the new panel settle, so that its first layout is not measured.
        World.Step(0.03f);
        World.Step(0.03f);
        // The name label of the last row; the loop has always set it.
        return label!;
    }

    private static Reading Change()
    {
        var label = Open();
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                {
                    // The two names have two and five characters, so the preferred width differs
                    // in each pass and the row has to be laid out again.
                    label.text = (n & 1) == 0 ? "赵云" : "诸葛亮孔明";
                    Canvas.UpdateAll();
                }
            }) / 1000;
    }

    private static Reading Steady()
    {
        Open();
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                    World.Step(0.03f);
            }) / 1000;
    }

    private static Reading Allocated()
    {
        Open();
        return Figure.Bytes(frames =>
        {
            for (int i = 0; i < frames; i++)
                World.Step(0.03f);
        });
    }

    private static Reading NewGlyph()
    {
        Open();
        const int batch = 100;
        var times = new List<double>();
        // Forty batches of 100 consecutive characters, none of which is in two batches, so that
        // the font does not meet them again from an earlier batch.
        for (int first = 0x4E00; first < 0x4E00 + 40 * batch; first += batch)
        {
            // Built before the clock starts, so that only the font's work counts.
            string some = string.Concat(Enumerable.Range(first, batch).Select(c => (char)c));
            long start = Stopwatch.GetTimestamp();
            // 24 pixels on a screen of 720 lines
            Font.Default.RequestCharacters(some, 21);
            // The time of the batch divided by its size gives one sample per glyph.
            times.Add(Stopwatch.GetElapsedTime(start).TotalMicroseconds / batch);
        }
        return Reading.Of(times);
    }

    /// <summary>Scrolls a list that recycles as game lists do: rows that leave the view get the data of those that enter it.</summary>
    private static Reading ScrollList()
    {
        const int count = 10_000;
        const int height = 40;
        // The view of 640 holds 16 rows of 40; one more is needed when the top and bottom rows are
        // both cut.
        const int shown = 17;
        Open();
        var root = (RectTransform)GameObject.Find("root")!.Transform;
        var view = GameObject.NewElement("view", root).Rect!;
        view.SizeDelta = new(300, 640);
        view.GameObject.AddComponent<RectMask>();
        var scroll = view.GameObject.AddComponent<ScrollView>();
        var content = scroll.Content = GameObject.NewElement("content", view).Rect!;
        // With the pivot at the top, the anchored Y is the distance scrolled down from the first
        // row.
        content.Pivot = new(0.5f, 1);
        content.SizeDelta = new(300, count * height);
        var rows = new Text[shown];
        for (int i = 0; i < shown; i++)
            rows[i] = GameObject.NewElement("row", content).AddComponent<Text>();
        // -1 means that no row has data yet, so the first call of Recycle fills all of them.
        int first = -1;
        void Recycle(Vector2 _)
        {
            // The index of the top row: at Y = 100 it is 2, and rows 2 to 18 are shown. The clamp
            // keeps the last index below count.
            int now = Math.Clamp((int)(content.AnchoredPosition.Y / height), 0, count - shown);
            for (int i = now; i < now + shown; i++)
            {
                // This row was already shown and keeps its text and place.
                if (first >= 0 && i >= first && i < first + shown)
                    continue;
                // Any 17 consecutive indexes have different remainders, so an entering row takes
                // the object of one that has left. When the top goes from 0 to 1, only row 17 is
                // new, and it reuses rows[0].
                var row = rows[i % shown];
                row.text = "第" + i + "行";
                row.Rect.SetInset(RectEdge.Top, i * height, height);
            }
            first = now;
        }
        scroll.OnValueChanged.AddListener(Recycle);
        // Fills the rows at the start, before any scrolling has raised the event.
        Recycle(default);
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                {
                    // Each frame scrolls by 25, so a new row enters in about five of eight frames.
                    // At 9,983 × 40 = 399,320 the list starts again from the top.
                    content.AnchoredPosition = new(0, (content.AnchoredPosition.Y + 25) % ((count - shown) * height));
                    World.Step(0.03f);
                }
            }) / 1000;
    }
}
