/*
 * Lays out a single panel with samples of the interface controls, each in a state worth seeing:
 * switched on, disabled, half filled, selected or opened. Build makes the paper, and one method
 * per kind of control then fills its own area of it. Positions are fixed numbers counted from the
 * parent's upper left corner, so moving one group means checking its neighbours. Box, Label,
 * Button and Element come from Panel, while Part and Field hold what several controls here share.
 */
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class Controls : GalleryScene
{
    public override string Name => "controls";
    public override string Shows => "a panel with every control";

    public override void Build()
    {
        var root = Open();
        var paper = Box(root, "Paper", 30, 30, 1078, 580, Paper).Transform;
        Label(paper, "设置 Settings", 0, 10, 1078, 50, 30, Red, TextAlignment.MiddleCenter);
        Buttons(paper);
        Toggles(paper);
        Sliders(paper);
        Fields(paper);
        Pictures(paper);
        List(paper);
        Choice(paper);
    }

    static void Buttons(Transform paper)
    {
        Button(paper, "开始游戏", 30, 75, 180, 54);
        Button(paper, "停用", 225, 75, 120, 54).Interactable = false;
        var group = Box(paper, "Group", 360, 75, 150, 54, Gold).GameObject.AddComponent<CanvasGroup>();
        // Set on the group, not on the box, so the label inside fades together with its
        // background.
        group.Alpha = 0.5f;
        Label(group.Transform, "半透明", 0, 0, 150, 54, 24, Ink, TextAlignment.MiddleCenter);
    }

    static void Toggles(Transform paper)
    {
        var group = GameObject.NewElement("Group", paper).AddComponent<ToggleGroup>();
        string[] names = ["魏国", "蜀国", "吴国"];
        for (int i = 0; i < names.Length; i++)
        {
            var box = Box(paper, names[i], 30 + i * 130, 150, 32, 32, Shade);
            var toggle = box.GameObject.AddComponent<Toggle>();
            toggle.Graphic = Box(box.Transform, "Mark", 6, 6, 20, 20, Red);
            // The toggle joins its group before IsOn is set, so the group is already in place when
            // the state is given. With i == 1 the middle one, 蜀国, is on.
            toggle.Group = group;
            toggle.IsOn = i == 1;
            Label(paper, names[i], 70 + i * 130, 150, 80, 32, 20);
        }
    }

    static void Sliders(Transform paper)
    {
        var bar = Box(paper, "Slider", 30, 210, 300, 16, Shade);
        var slider = bar.GameObject.AddComponent<Slider>();
        // Fill adds no width of its own, while the handle gets 24, so that it can be seen and
        // gripped at any value.
        slider.FillRect = Part(bar.Transform, "Fill", Gold, 0);
        slider.HandleRect = Part(bar.Transform, "Handle", Red, 24);
        slider.Value = 0.4f;
        // The handle is the part that shows the slider's state, so its image becomes the target
        // graphic.
        slider.TargetGraphic = slider.HandleRect.GameObject.GetComponent<Image>();
        // Written by hand to match the value of 0.4, because the listener is added after that
        // value was set and hears later changes only.
        var shown = Label(paper, "40%", 350, 200, 100, 36, 20);
        // The percent format multiplies by 100, so 0.4 is shown as 40%.
        slider.OnValueChanged.AddListener(v => shown.text = $"{v:0%}");
    }

    /// <summary>
    /// Makes a moving part for a slider or scrollbar, centred on its pivot. The height is half the
    /// width: 24 gives a SizeDelta of (24, 12), and 0 gives (0, 0), which leaves the size to the
    /// anchors.
    /// </summary>
    static RectTransform Part(Transform parent, string name, Color color, float width)
    {
        var part = Box(parent, name, 0, 0, 10, 10, color).Rect;
        part.Pivot = new(0.5f, 0.5f);
        part.AnchoredPosition = default;
        part.SizeDelta = new(width, width / 2);
        return part;
    }

    static void Fields(Transform paper)
    {
        // An empty text lets the hint show; the next two fields have text and need no hint.
        Field(paper, 245, "", "请输入名字", false);
        var field = Field(paper, 300, "诸葛亮 Kongming", "", false);
        var notes = Field(paper, 355, "出师未捷身先死，长使英雄泪满襟。\nSecond line", "", true);
        // The caret and the selection are set once the field is active. From 3 to 7 they cover
        // four characters, 捷身先死.
        notes.Activate();
        notes.CaretPosition = 7;
        notes.SelectionAnchor = 3;
    }

    static InputField Field(Transform paper, float y, string text, string hint, bool lines)
    {
        // A field of one line is 44 high, which leaves 11 units to the next one at the steps of 55
        // used above.
        float height = lines ? 110 : 44;
        var box = Box(paper, "Field", 30, y, 300, height, Shade);
        var field = box.GameObject.AddComponent<InputField>();
        field.MultiLine = lines;
        // The ink colour at half strength, so the hint does not pass for typed text.
        field.Placeholder = Label(box.Transform, hint, 12, 6, 276, height - 12, 20, new(0.16f, 0.12f, 0.1f, 0.5f));
        field.TextComponent = Label(
            box.Transform,
            "",
            12,
            6,
            276,
            height - 12,
            20,
            alignment: lines ? TextAlignment.UpperLeft : TextAlignment.MiddleLeft
        );
        // Set last, when the label that displays it is already connected.
        field.Text = text;
        return field;
    }

    static void Pictures(Transform paper)
    {
        ImageType[] types = [ImageType.Simple, ImageType.Sliced, ImageType.Tiled];
        for (int i = 0; i < types.Length; i++)
        {
            // Steps of 85 put the three samples at 540, 625 and 710, so the last ends at 785,
            // before the list at 810.
            Box(paper, types[i].ToString(), 540 + i * 85, 75, 75, 54, Gold).Type = types[i];
            Label(paper, types[i].ToString(), 540 + i * 85, 130, 75, 20, 14, alignment: TextAlignment.MiddleCenter);
        }
        FillMethod[] methods =
        [
            FillMethod.Horizontal,
            FillMethod.Vertical,
            FillMethod.Radial90,
            FillMethod.Radial180,
            FillMethod.Radial360,
        ];
        for (int i = 0; i < methods.Length; i++)
        {
            var image = Box(paper, methods[i].ToString(), 365 + i * 70, 245, 60, 60, Red);
            image.Type = ImageType.Filled;
            image.FillMethod = methods[i];
            // The same amount for each method, so the shapes can be compared side by side.
            image.FillAmount = 0.65f;
        }
        var disc = Box(paper, "Mask", 365, 330, 120, 120, Paper);
        disc.Type = ImageType.Simple;
        disc.Sprite = Card;
        // The disc's own shape cuts its children, the stripes that follow.
        disc.GameObject.AddComponent<StencilMask>();
        // The stripes run from -6 to 126 across and from -10 to 130 down, past the 120 wide disc
        // on all sides, so a mask that fails to cut is easy to see.
        for (int i = 0; i < 6; i++)
            Box(disc.Transform, "Stripe", i * 24 - 6, -10, 12, 140, i % 2 == 0 ? Red : Gold).Sprite = null;
        var rim = Box(paper, "Rim", 510, 345, 90, 90, Gold).GameObject.AddComponent<Outline>();
        rim.EffectColor = Ink;
        rim.EffectDistance = new(2, 2);
    }

    static void Choice(Transform paper)
    {
        var box = Box(paper, "Dropdown", 630, 330, 160, 40, Shade);
        var dropdown = box.GameObject.AddComponent<Dropdown>();
        dropdown.CaptionText = Label(box.Transform, "", 14, 0, 130, 40, 20);
        var template = Box(box.Transform, "Template", 0, 44, 160, 200, Shade);
        var view = Element(template.Transform, "Viewport", 4, 4, 152, 192);
        // Stretching comes first, and the offsets then draw the view in by 4 on each side: 160 by
        // 200 becomes 152 by 192.
        view.Stretch();
        (view.OffsetMin, view.OffsetMax) = (new(4, 4), new(-4, -4));
        view.GameObject.AddComponent<RectMask>();
        var content = Element(view, "Content", 0, 0, 152, 100);
        // The pattern for one option: a toggle with a mark for the chosen one, and a label for its
        // text.
        var item = Box(content, "Item", 0, 0, 152, 36, Paper);
        item.GameObject.AddComponent<Toggle>().Graphic = Box(item.Transform, "Mark", 8, 12, 12, 12, Red);
        Label(item.Transform, "", 30, 0, 110, 36, 18);
        // Assigned when the tree below it is complete. The options come before the value, since
        // index 1 (长安) must exist to be chosen, and Show opens the list for the picture.
        dropdown.Template = template.Rect;
        dropdown.AddOptions(["洛阳", "长安", "建业", "成都"]);
        dropdown.Value = 1;
        dropdown.Show();
    }

    static void List(Transform paper)
    {
        var frame = Box(paper, "List", 810, 75, 238, 475, Shade);
        var view = Element(frame.Transform, "Viewport", 8, 8, 204, 459);
        view.GameObject.AddComponent<RectMask>();
        var content = Element(view, "Content", 0, 0, 204, 100);
        var column = content.GameObject.AddComponent<VerticalLayoutGroup>();
        column.Spacing = 6;
        // Neither stretches nor resizes the rows, so they keep their height of 44.
        column.ChildForceExpandHeight = false;
        column.ChildControlHeight = false;
        // Lets the content grow with its rows: 12 of 44 and 11 gaps of 6 make 594, more than the
        // 459 of the view, so there is something to scroll.
        content.GameObject.AddComponent<ContentSizeFitter>().VerticalFit = FitMode.PreferredSize;
        string[] heroes = ["刘备", "关羽", "张飞", "赵云", "马超", "黄忠", "诸葛亮", "庞统", "魏延", "姜维", "曹操", "孙权"];
        foreach (string hero in heroes)
            Label(Box(content, hero, 0, 0, 204, 44, Paper).Transform, hero, 12, 0, 180, 44, 20);

        // Starts 4 units right of the view, which ends at 212, and leaves 8 to the frame's edge.
        var rail = Box(frame.Transform, "Scrollbar", 216, 8, 14, 459, Paper);
        var scrollbar = rail.GameObject.AddComponent<Scrollbar>();
        scrollbar.HandleRect = Part(rail.Transform, "Handle", Red, 0);
        scrollbar.Direction = SliderDirection.BottomToTop;
        var scroll = frame.GameObject.AddComponent<ScrollView>();
        scroll.Content = content;
        scroll.Viewport = view;
        scroll.Horizontal = false;
        // Connected after content and viewport, so the scroll view has both when it gets its bar.
        scroll.VerticalScrollbar = scrollbar;
    }
}
