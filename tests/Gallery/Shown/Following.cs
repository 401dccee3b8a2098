/*
 * Checks that layouts follow content that changes after they were first arranged. Build makes name
 * plates, chat bubbles, rows and two scrolling lists, then starts Change on a Runner component.
 * Half a second later Change swaps texts, resizes rows, switches one off and scales the hidden
 * window up. It asks for no new layout itself, so what is seen afterwards is the work of the
 * groups and fitters. Fitted is the shared base: plates, bubbles, columns and list contents all
 * get their group and fitter from it.
 */
using System.Collections;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

/// <summary>Rows and columns whose content changes after the first layout, and lists in windows that pop up or stand at an angle.</summary>
sealed class Following : GalleryScene
{
    public override string Name => "layouts";
    public override string Shows => "groups that follow their children, a list in a window that pops up, a tilted list";
    /// <summary>
    /// Change needs 0.5 s of waiting and 0.4 s of scaling, so all has come to rest by then.
    /// </summary>
    public override float SettleTime => 2;

    public override void Build()
    {
        var root = Open();
        var paper = Box(root, "Paper", 20, 20, 1098, 600, Paper);
        Label(paper.Transform, "names with badges", 24, 10, 300, 36, 18, Red);
        Label(paper.Transform, "chat", 24, 210, 300, 36, 18, Red);
        Label(paper.Transform, "rows unfold, one is gone", 400, 10, 300, 36, 18, Red);
        Label(paper.Transform, "popped up: starts at row 1", 740, 10, 340, 36, 18, Red);
        Label(paper.Transform, "tilted", 740, 300, 340, 36, 18, Red);
        var names = Enumerable.Range(0, 3).Select(i => Plate(paper.Transform, 50 + i * 50)).ToArray();
        var chat = Chat(paper.Transform);
        var rows = Rows(paper.Transform);
        var window = Box(paper.Transform, "Window", 740, 50, 320, 230, Shade).Rect;
        List(window);
        // Hidden by zero scale only after its list is built, so the list has its first layout
        // while the window has no visible size.
        window.LocalScale = default;
        var tilted = Box(paper.Transform, "Tilted", 800, 350, 220, 190, Shade).Rect;
        List(tilted);
        tilted.LocalEulerAngles = new(0, 0, -15);
        // Started last, because Change uses the plates, bubbles, rows and window made above.
        paper.GameObject.AddComponent<Runner>().StartTask(Change());

        IEnumerator Change()
        {
            // Lets the first layout happen with the short texts and equal rows; without the wait
            // there would be no later change to follow.
            yield return Wait.Seconds(0.5f);
            string[] longer = ["赵云", "西凉太守马超孟起", "诸葛亮"];
            for (int i = 0; i < names.Length; i++)
                names[i].text = longer[i];
            chat[0].text = "主公，粮草已经运到城外的大营，只等一声令下。";
            chat[1].text = "好！";
            // The array counts from 0, so this is the second row. The column goes from 6 * 44 + 5
            // * 6 = 294 high to 44 + 120 + 44 + 90 + 44 + 4 * 6 = 366, as the inactive row and its
            // gap no longer count.
            rows[1].SizeDelta = new(300, 120);
            rows[3].GameObject.SetActive(false);
            rows[4].SizeDelta = new(300, 90);
            Tween.Scale(window, 1f, 0.4f);
        }
    }

    /// <summary>
    /// Has no behaviour of its own; it is there to run the coroutine.
    /// </summary>
    sealed class Runner : Component;

    /// <summary>Makes an element as large as its content, in a group that leaves all sizes to its children.</summary>
    static T Fitted<T>(RectTransform rect, float spacing)
        where T : HorizontalOrVerticalLayoutGroup, new()
    {
        // With control and expansion off, the group only places its children and adds up their own
        // sizes. The fitter below then gives that sum to the element itself.
        var group = rect.GameObject.AddComponent<T>();
        (group.ChildControlWidth, group.ChildControlHeight) = (false, false);
        (group.ChildForceExpandWidth, group.ChildForceExpandHeight) = (false, false);
        group.Spacing = spacing;
        var fitter = rect.GameObject.AddComponent<ContentSizeFitter>();
        (fitter.HorizontalFit, fitter.VerticalFit) = (FitMode.PreferredSize, FitMode.PreferredSize);
        return group;
    }

    static Text Plate(Transform paper, float y)
    {
        var row = Element(paper, "Plate", 24, y, 100, 40);
        Fitted<HorizontalLayoutGroup>(row, 8);
        var name = Label(row, "曹操", 0, 0, 10, 36, 24);
        // The name fits its own width, so its starting width of 10 does not last. A longer name
        // widens the row and pushes the badge to the right.
        name.GameObject.AddComponent<ContentSizeFitter>().HorizontalFit = FitMode.PreferredSize;
        Box(row, "Badge", 0, 0, 36, 36, Gold);
        return name;
    }

    /// <summary>Bubbles as wide and high as their texts, each below the one before.</summary>
    static Text[] Chat(Transform paper)
    {
        var column = Element(paper, "Chat", 24, 250, 100, 40);
        Fitted<VerticalLayoutGroup>(column, 10);
        return [.. Enumerable.Range(0, 3).Select(_ => Bubble(column))];
    }

    /// <summary>
    /// The words stay 240 wide and only their height follows the text, so a long message wraps and
    /// the bubble grows downwards. Across, the bubble takes 14 + 240 + 14 = 268.
    /// </summary>
    static Text Bubble(Transform column)
    {
        var bubble = Box(column, "Bubble", 0, 0, 100, 40, Shade).Rect;
        Fitted<HorizontalLayoutGroup>(bubble, 0).Padding = new(14, 14, 8, 8);
        var words = Label(bubble, "诺。", 0, 0, 240, 30, 20);
        words.GameObject.AddComponent<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        return words;
    }

    /// <summary>Rows without a component of their own.</summary>
    static RectTransform[] Rows(Transform paper)
    {
        var column = Element(paper, "Rows", 400, 50, 300, 40);
        Fitted<VerticalLayoutGroup>(column, 6);
        return
        [
            .. Enumerable
                .Range(1, 6)
                .Select(i =>
                {
                    var row = Element(column, "Row", 0, 0, 300, 44);
                    // Stretched over the row, so the background grows along when Change resizes
                    // the row.
                    Box(row, "Back", 0, 0, 300, 44, Shade).Rect.Stretch();
                    Label(row, "第" + i + "行", 14, 0, 200, 44, 20);
                    return row;
                }),
        ];
    }

    /// <summary>
    /// Twenty rows of 40 with gaps of 4 make 876, far more than either window's height, so there is
    /// always something to scroll.
    /// </summary>
    static void List(RectTransform window)
    {
        window.GameObject.AddComponent<RectMask>();
        var content = Element(window, "Content", 0, 0, window.Size.X, 100);
        Fitted<VerticalLayoutGroup>(content, 4);
        for (int i = 1; i <= 20; i++)
            Label(Box(content, "Row", 0, 0, window.Size.X, 40, Gold).Transform, i.ToString(), 14, 0, 200, 40, 20);
        var scroll = window.GameObject.AddComponent<ScrollView>();
        scroll.Content = content;
        scroll.Horizontal = false;
        // 1 is the top end, so the list starts at row 1.
        scroll.VerticalNormalizedPosition = 1;
    }
}
