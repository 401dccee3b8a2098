/*
 * Plays pointer and key input into controls on an overlay canvas and checks their values, their
 * events and where their parts end up. The constructor sets up the canvas and the event system;
 * Box and Control place rectangles from the lower left corner, while List and Field build the
 * controls that several tests share. PushedInput only queues input, and World.Step lets the
 * controls act on it, so a test has to step before it looks. How many steps it takes matters: a
 * press uses up a frame, and the moves queued behind it come in the next.
 */
namespace Engine.Tests;

/// <summary>Controls on an overlay canvas, used by pointer and keys. Positions are logical pixels from the lower left corner.</summary>
public class ControlTests : WorldTest
{
    readonly Transform root;
    readonly EventSystem events;

    public ControlTests()
    {
        var canvas = GameObject.NewElement("canvas").AddComponent<Canvas>();
        canvas.ReferenceHeight = 720;
        canvas.GameObject.AddComponent<GraphicRaycaster>();
        root = canvas.Transform;
        events = new GameObject("events").AddComponent<EventSystem>();
        // Lets the canvas and the event system run their first frames before a test adds controls
        // or pushes input.
        Steps();
    }

    static RectTransform Box(string name, Transform parent, float x, float y, float width, float height)
    {
        var rect = GameObject.NewElement(name, parent).Rect!;
        // A pivot in the lower left corner makes local points count from there too: the dropdown
        // test relies on it when it turns 20, 15 into a spot inside an item.
        rect.Pivot = default;
        rect.SetInset(RectEdge.Left, x, width);
        rect.SetInset(RectEdge.Bottom, y, height);
        rect.GameObject.AddComponent<RawImage>();
        return rect;
    }

    /// <summary>
    /// The image of Box is already there when the control is added, so a control can find a graphic
    /// on its object as it starts.
    /// </summary>
    static T Control<T>(string name, Transform parent, float x, float y, float width, float height)
        where T : Component, new() => Box(name, parent, x, y, width, height).GameObject.AddComponent<T>();

    /// <summary>
    /// Two frames by default, as a press and what is queued behind it are handled one after the
    /// other. Tests that look in between ask for a single frame.
    /// </summary>
    static void Steps(int frames = 2)
    {
        for (int i = 0; i < frames; i++)
            World.Step(0.1f);
    }

    static void Click(float x, float y)
    {
        PushedInput.Click(new(x, y));
        Steps();
    }

    [Fact]
    public void A_group_reports_the_old_toggle_off_before_the_new_one_on()
    {
        var group = new GameObject("group").AddComponent<ToggleGroup>();
        List<string> told = [];
        Toggle Make(string name, float x)
        {
            var toggle = Control<Toggle>(name, root, x, 0, 50, 50);
            toggle.Group = group;
            // Notes the group's active toggle at the moment of the report, which shows that the
            // group has already changed to b when a says it is off.
            toggle.OnValueChanged.AddListener(on => told.Add($"{name} {on} {group.Active?.Name}"));
            return toggle;
        }
        Toggle a = Make("a", 0);
        Toggle b = Make("b", 100);
        a.IsOn = true;
        Click(120, 20);
        Assert.Equal(["a True a", "a False b", "b True b"], told);
        // A second click on the active toggle changes nothing as long as the group may not be
        // empty, and it reports nothing either: the fourth entry comes only with AllowSwitchOff.
        Click(120, 20);
        Assert.True(b.IsOn);
        group.AllowSwitchOff = true;
        Click(120, 20);
        Assert.False(b.IsOn);
        a.SetSilently(true);
        Assert.Equal(4, told.Count);
    }

    [Fact]
    public void Values_that_a_copy_takes_over_are_no_news()
    {
        var original = Control<Toggle>("toggle", root, 0, 0, 50, 50);
        // A listener that is wired to a component by the name of its method goes along into a
        // copy, as the last check of this test shows.
        var heard = original.GameObject.AddComponent<Recorder>();
        original.OnValueChanged.Wire(heard, "Hear", true, 7);
        original.IsOn = true;
        Assert.EndsWith("heard 7", Recorder.Take());
        var copy = GameObject.Instantiate(original.GameObject, root).GetComponent<Toggle>()!;
        Assert.True(copy.IsOn);
        // The copy is on from the start, which must not count as a change. Take empties the
        // record, so the earlier "heard 7" cannot be mistaken for a new one.
        Assert.DoesNotContain("heard", Recorder.Take());
        copy.IsOn = false;
        Assert.Equal("heard 7", Recorder.Take());
    }

    [Fact]
    public void Controls_that_are_off_hear_no_clicks()
    {
        var panel = Box("panel", root, 0, 0, 400, 400);
        var button = Control<Button>("button", panel, 0, 0, 50, 50);
        int clicks = 0;
        button.OnClick.AddListener(() => clicks++);
        Click(10, 10);
        button.Interactable = false;
        Click(10, 10);
        // Given back first, so that from here on only the group stands in the way of the button.
        button.Interactable = true;
        var group = panel.GameObject.AddComponent<CanvasGroup>();
        group.Interactable = false;
        // The tint follows the group at once, without a frame in between, and returns just as fast
        // when the group is disabled below.
        Assert.Equal(button.DisabledColor, button.TargetGraphic!.Tint);
        Click(10, 10);
        Assert.Equal(1, clicks);
        group.Enabled = false;
        Assert.Equal(Color.White, button.TargetGraphic!.Tint);
        // Calls the handler directly, without pointer or frame. Of the three clicks above only the
        // first has counted, so this makes the second.
        EventSystem.Execute<ISubmitHandler>(button.GameObject, new(), static (h, e) => h.OnSubmit(e));
        Assert.Equal(2, clicks);
    }

    [Fact]
    public void A_slider_follows_the_pointer_from_the_press_on()
    {
        var slider = Control<Slider>("slider", root, 100, 0, 200, 20);
        slider.HandleRect = Box("handle", slider.Transform, 0, 0, 20, 20);
        slider.MaxValue = 10;
        slider.WholeNumbers = true;
        List<float> told = [];
        slider.OnValueChanged.AddListener(told.Add);
        // The slider runs from 100 to 300, so a press at 200 gives 5 of 10. The moves wait for the
        // next frame and only the last of them counts: 262 would give 8, which is never told, and
        // 900 is held at 10.
        PushedInput.Button(new(200, 10), true);
        PushedInput.Move(new(262, 10));
        PushedInput.Move(new(900, 10));
        Steps(1);
        Assert.Equal([5], told);
        Steps(1);
        Assert.Equal([5, 10], told);
        Assert.Equal(1, slider.HandleRect.AnchorMin.X);
    }

    (ScrollView View, RectTransform Content) List(float contentHeight = 500)
    {
        var view = Control<ScrollView>("list", root, 0, 0, 100, 200);
        var content = Box("content", view.Transform, 0, 0, 100, contentHeight);
        // Hung up by its upper edge, the content is at y 0 when the list shows its top, and y
        // grows as it scrolls down. With 500 units of content in a view of 200 it can go to 300.
        // The normalized position runs the other way, from 1 at the top to 0 at the end.
        content.Pivot = new(0, 1);
        content.SetInset(RectEdge.Top, 0, contentHeight);
        view.Content = content;
        view.Horizontal = false;
        Steps();
        return (view, content);
    }

    [Fact]
    public void A_list_follows_the_finger_and_glides_on()
    {
        var (view, content) = List();
        List<float> told = [];
        view.OnValueChanged.AddListener(p => told.Add(p.Y));
        PushedInput.Button(new(50, 50), true);
        PushedInput.Move(new(50, 65));
        Steps();
        PushedInput.Move(new(50, 95));
        Steps(1);
        // The whole way since the press counts, 95 - 50 = 45, including the 15 that started the
        // drag. As a normalized position that is 1 - 45 / 300 = 0.85.
        Assert.Equal(45, content.AnchoredPosition.Y, 0.01f);
        Assert.Equal(0.85f, view.VerticalNormalizedPosition, 0.01f);
        PushedInput.Button(new(50, 95), false);
        Steps();
        Assert.True(content.AnchoredPosition.Y > 50);
        // Ten seconds, enough for the glide to end with a velocity of exactly zero.
        Steps(100);
        Assert.Equal(default, view.Velocity);
        Assert.Equal(view.VerticalNormalizedPosition, told[^1], 0.001f);
        int count = told.Count;
        // A move made by a script is reported as well, and once only, though two frames pass.
        content.AnchoredPosition = new(0, 120);
        Steps();
        Assert.Equal(count + 1, told.Count);

        // pulled beyond its end, the content gives way less and less, then comes back
        view.VerticalNormalizedPosition = 1;
        PushedInput.Button(new(50, 150), true);
        PushedInput.Move(new(50, 130));
        Steps();
        PushedInput.Move(new(50, 30));
        Steps(1);
        // The finger has gone 120 down from the top of the list, but the content follows by less
        // than half of that.
        Assert.InRange(content.AnchoredPosition.Y, -60, -20);
        PushedInput.Button(new(50, 30), false);
        Steps(30);
        Assert.Equal(0, content.AnchoredPosition.Y, 0.01f);
    }

    /// <summary>A finger flicks over 100 pixels in so many frames of a thirtieth of a second; the first one brings the press.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(4)]
    public void A_quick_flick_takes_the_list_along_and_on(int frames)
    {
        var (_, content) = List(5000);
        PushedInput.Button(new(50, 50), true);
        World.Step(1 / 30f);
        for (int i = 1; i <= frames; i++)
        {
            // With 4 frames the finger covers 25 pixels in each. The last move and the release
            // share a frame, and the content must still arrive at 100.
            PushedInput.Move(new(50, 50 + 100f * i / frames));
            if (i == frames)
                PushedInput.Button(new(50, 150), false);
            World.Step(1 / 30f);
        }
        Assert.Equal(100, content.AnchoredPosition.Y, 0.01f);
        World.Step(1 / 30f);
        float speed = 100f / frames;
        // One frame after the release the list goes on at nearly the finger's pace. For 4 frames
        // that is 22.5 to 25 further, for a single one 90 to 100.
        Assert.InRange(content.AnchoredPosition.Y, 100 + speed * 0.9f, 100 + speed);
    }

    /// <summary>
    /// Sits beside the scroll view and keeps the event that begins the drag, so that a test can end
    /// the drag and begin it again by hand.
    /// </summary>
    sealed class DragKeeper : Component, IBeginDragHandler
    {
        public PointerEventData? Drag;

        public void OnBeginDrag(PointerEventData e) => Drag = e;
    }

    /// <summary>As scripts do that put rows into a list under the finger.</summary>
    [Fact]
    public void A_list_that_is_taken_hold_of_anew_in_a_drag_goes_on_from_where_it_is()
    {
        var (view, content) = List();
        var keeper = view.GameObject.AddComponent<DragKeeper>();
        PushedInput.Button(new(50, 50), true);
        Steps(1);
        PushedInput.Move(new(50, 110));
        Steps(1);
        Assert.Equal(60, content.AnchoredPosition.Y, 0.01f);
        view.OnEndDrag(keeper.Drag!);
        view.OnBeginDrag(keeper.Drag!);
        PushedInput.Move(new(50, 120));
        Steps(1);
        // Only the 10 since the new beginning are added to the 60. Measured from the press at 50
        // again, the way would be 70 and the content would jump to 130.
        Assert.Equal(70, content.AnchoredPosition.Y, 0.01f);
    }

    [Fact]
    public void A_list_in_a_window_that_pops_up_opens_where_it_was_told_to()
    {
        var (view, content) = List();
        var window = Box("window", root, 0, 0, 100, 200);
        view.Transform.SetParent(window, false);
        // A scale of zero cannot be undone, so no point can be brought back from the world into
        // the window. The list has to find its place from local sizes alone: 0.5 of the 300 it can
        // scroll is 150.
        window.LocalScale = Vector3.Zero;
        view.VerticalNormalizedPosition = 0.5f;
        Steps(20);
        Assert.Equal(150, content.AnchoredPosition.Y, 0.01f);
        view.VerticalNormalizedPosition = 1;
        Steps(20);
        window.LocalScale = Vector3.One;
        Steps(20);
        Assert.Equal((0, 1), (content.AnchoredPosition.Y, view.VerticalNormalizedPosition));
    }

    [Theory]
    [InlineData(10)]
    [InlineData(60)]
    public void A_gliding_list_slows_down_by_time_whatever_the_frame_rate(int frames)
    {
        var (view, _) = List(5000);
        view.DecelerationRate = 0.25f;
        view.Velocity = new(0, 400);
        for (int i = 0; i < frames; i++)
            World.Step(1f / frames);
        // The rate is what is left of the speed after one second: 400 * 0.25 = 100. Each frame
        // must take its share as a power, about 0.871 in ten frames and 0.977 in sixty, for both
        // to end alike. The list is long enough not to reach its end meanwhile.
        Assert.Equal(100, view.Velocity.Y, 0.1f);
    }

    [Fact]
    public void The_wheel_and_the_scrollbar_move_a_list_within_its_ends()
    {
        var (view, content) = List();
        var bar = Control<Scrollbar>("bar", root, 110, 0, 20, 200);
        bar.Direction = SliderDirection.BottomToTop;
        bar.HandleRect = Box("handle", bar.Transform, 0, 0, 0, 0);
        view.VerticalScrollbar = bar;
        // The wheel works on what lies under the pointer, so the pointer has to be over the list
        // first.
        PushedInput.Move(new(50, 50));
        PushedInput.Scroll(-2);
        Steps();
        // Each step of the wheel moves 40. The handle takes the visible share, 200 / 500 = 0.4,
        // and a hundred steps further down stop at the end, 300.
        Assert.Equal(80, content.AnchoredPosition.Y, 0.01f);
        Assert.Equal(0.4f, bar.Size, 0.01f);
        Assert.Equal(1 - 80 / 300f, bar.Value, 0.01f);
        PushedInput.Scroll(-100);
        Steps();
        Assert.Equal(300, content.AnchoredPosition.Y, 0.01f);
        bar.Value = 0.5f;
        // The bar moves the content at once, with no frame in between: half of 300.
        Assert.Equal(150, content.AnchoredPosition.Y, 0.01f);
    }

    [Fact]
    public void A_drag_across_an_inner_list_belongs_to_the_outer_one()
    {
        var (outer, content) = List();
        outer.Horizontal = true;
        outer.Vertical = false;
        // Turns the list into a wide one: 400 in a view of 100, to be moved sideways only.
        content.SizeDelta = new(400, 200);
        var inner = Control<ScrollView>("inner", content, 0, 0, 100, 200);
        inner.Horizontal = false;
        inner.Content = Box("rows", inner.Transform, 0, 0, 100, 600);
        inner.Movement = ScrollMovement.Clamped;
        Steps();
        // Read after the frames above, when the clamped list has settled, so that any later
        // difference comes from the drag.
        float rows = inner.Content.AnchoredPosition.Y;
        PushedInput.Button(new(80, 50), true);
        // 20 across and only 2 up: the first stretch decides whose drag it is, and the outer list
        // keeps it although the finger then climbs further. From 80 to 20 makes the -60 below.
        PushedInput.Move(new(60, 52));
        Steps();
        PushedInput.Move(new(20, 60));
        Steps(1);
        Assert.Equal(-60, content.AnchoredPosition.X, 0.01f);
        Assert.Equal(rows, inner.Content.AnchoredPosition.Y);

        // the outer list comes to rest even when the inner one vanishes meanwhile
        PushedInput.Move(new(200, 60));
        Steps(1);
        Assert.True(content.AnchoredPosition.X > 20);
        // The press began on the inner list. If the end of the drag got lost with it, the outer
        // content would stay pulled out beyond its edge.
        inner.GameObject.SetActive(false);
        PushedInput.Button(new(200, 60), false);
        Steps(30);
        Assert.Equal(0, content.AnchoredPosition.X, 0.01f);
    }

    [Fact]
    public void A_dropdown_lists_its_options_behind_the_template()
    {
        var dropdown = Control<Dropdown>("dropdown", root, 100, 300, 200, 40);
        dropdown.CaptionText = GameObject.NewElement("caption", dropdown.Transform).AddComponent<Text>();
        var template = Box("template", dropdown.Transform, 0, -120, 200, 110);
        // The copy of the template keeps these names, and the test later finds the open list by
        // the path made of them.
        var content = Box("Content", Box("Viewport", template, 0, 0, 200, 110), 0, 0, 200, 100);
        Control<Toggle>("item", content, 0, 0, 200, 30);
        GameObject.NewElement("label", content.GetChild(0)).AddComponent<Text>();
        dropdown.Template = template;
        dropdown.AddOptions(["洛阳", "长安", "成都"]);
        List<int> told = [];
        dropdown.OnValueChanged.AddListener(told.Add);
        Steps();

        Click(150, 320);
        var items = dropdown.Transform.Find("Dropdown List/Viewport/Content")!;
        // The item of the template stays as the first child, followed by one copy for each of the
        // three options. Option i is therefore child i + 1, and the toggle that is on at index 1
        // stands for option 0.
        Assert.Equal(4, items.ChildCount);
        Assert.Equal(
            [false, true, false, false],
            Enumerable.Range(0, 4).Select(i => items.GetChild(i).GameObject.GetComponent<Toggle>()!.IsOn)
        );
        var second = (RectTransform)items.GetChild(2);
        var place = second.TransformPoint(new(20, 15, 0));
        Click(place.X, place.Y);
        Assert.Equal([1], told);
        Assert.Equal("长安", dropdown.CaptionText.text);
        Assert.False(dropdown.IsOpen);
        // The list counts as closed at once, but its object is looked for only after further
        // frames.
        Steps();
        Assert.Null(dropdown.Transform.Find("Dropdown List"));

        // a press anywhere else closes the list and does nothing more
        Click(150, 320);
        Click(800, 600);
        Assert.False(dropdown.IsOpen);
        Assert.Equal([1], told);
    }

    InputField Field(float width = 200)
    {
        var field = Control<InputField>("field", root, 100, 100, width, 40);
        var text = GameObject.NewElement("text", field.Transform).AddComponent<Text>();
        text.Rect.Stretch();
        field.TextComponent = text;
        Steps();
        return field;
    }

    [Fact]
    public void Typing_replaces_the_selection_and_obeys_the_limits()
    {
        var field = Field();
        field.CharacterLimit = 6;
        List<string> told = [];
        field.OnValueChanged.AddListener(told.Add);
        field.OnEndEdit.AddListener(s => told.Add("end " + s));
        PushedInput.Type("lost"); // nobody has the focus
        Click(120, 110);
        PushedInput.Type("刘备\n玄德");
        Steps();
        PushedInput.Press(Key.Left);
        PushedInput.Press(Key.Left, shift: true);
        Steps();
        PushedInput.Type("😀xyz");
        Steps();
        // The line break is dropped and the selected 玄 replaced, which leaves three of six units.
        // The emoji takes two of them and x the last, so y and z find no room.
        Assert.Equal("刘备😀x德", field.Text);
        PushedInput.Press(Key.Backspace);
        PushedInput.Press(Key.Backspace); // deletes the whole surrogate pair
        Steps();
        Assert.Equal("刘备德", field.Text);
        PushedInput.Press(Key.A, control: true);
        PushedInput.Press(Key.C, control: true);
        PushedInput.Press(Key.End);
        PushedInput.Press(Key.V, control: true);
        PushedInput.Press((Key)SDL.SDL_Scancode.SDL_SCANCODE_KP_ENTER);
        Steps();
        Assert.Equal("end 刘备德刘备德", told[^1]);
        Assert.False(field.IsFocused);
        Assert.Null(events.Selected);

        field.Text = "刘备玄德x😀"; // the limit would split the last character
        Assert.Equal("刘备玄德x", field.Text);
        field.Text = "😀";
        // Lies between the two halves of the emoji. The typed letter must land in front of the
        // pair and not tear it apart.
        field.CaretPosition = 1;
        field.Activate();
        PushedInput.Type("x");
        Steps();
        Assert.Equal("x😀", field.Text);
        field.Deactivate();

        field.ContentType = InputContent.Integer;
        field.Text = "";
        field.Activate();
        PushedInput.Type("a-1b2-3");
        Steps();
        // A minus is taken only in front and letters not at all. Escape then brings back the text
        // from before the editing, which was empty.
        Assert.Equal("-123", field.Text);
        PushedInput.Press(Key.Escape);
        Steps();
        Assert.Equal("", field.Text);
    }

    [Fact]
    public void The_field_shows_the_part_around_the_caret_and_what_is_being_composed()
    {
        var field = Field(100);
        field.Activate();
        PushedInput.Type("一二三四五六七八九十");
        Steps();
        // The field has room for five of these characters, and the caret stands behind the last.
        Assert.Equal("六七八九十", field.TextComponent!.text);
        PushedInput.Press(Key.Home);
        PushedInput.Compose("ni");
        Steps();
        // Text that is still being composed is shown at the caret and pushes 五 out of view, but it
        // does not enter Text until it is typed.
        Assert.Equal("ni一二三四", field.TextComponent.text);
        Assert.Equal("一二三四五六七八九十", field.Text);
        PushedInput.Compose("");
        PushedInput.Type("你");
        Steps();
        Assert.Equal("你一二三四", field.TextComponent.text);
        field.ContentType = InputContent.Password;
        Assert.DoesNotContain("你", field.TextComponent.text);

        // a long text is not measured from each of its characters
        field.ContentType = InputContent.Standard;
        field.Text = new string('一', 100_000) + "二三四五六";
        field.CaretPosition = field.Text.Length;
        Assert.Equal("二三四五六", field.TextComponent.text);
        field.CaretPosition = 50_000;
        Assert.Equal("一一一一一", field.TextComponent.text);
    }

    [Theory]
    [InlineData(VerticalOverflow.Truncate)]
    [InlineData(VerticalOverflow.Overflow)]
    public void Several_lines_stay_in_their_field_and_scroll_with_the_caret(VerticalOverflow overflow)
    {
        var field = Field(100);
        var label = field.TextComponent!;
        field.MultiLine = true;
        label.VerticalOverflow = overflow;
        field.GameObject.Rect!.SizeDelta = new(100, 80); // three lines
        field.Activate();
        PushedInput.Type("一二三四五六七\n八\n\n九");
        Steps();
        // The first line wraps after five characters, so the text makes five rows: 一二三四五, 六七, 八,
        // an empty one and 九. The field shows the three that end at the caret.
        Assert.Equal("八\n\n九", label.text);

        // to the right of a wrapped line: behind its last character
        PushedInput.Press(Key.Home, control: true);
        Steps();
        Assert.Equal("一二三四五六七\n八", label.text);
        Click(199, 170);
        PushedInput.Type("x");
        Steps();
        Assert.Equal("一二三四五x六七\n八\n\n九", field.Text);

        // The fixed seed repeats the same 300 rounds in each run, so a failure can be followed up.
        var random = new Random(5);
        Key[] keys = [Key.Up, Key.Down, Key.Left, Key.Right, Key.End, Key.Backspace, Key.Return];
        for (int i = 0; i < 300; i++)
        {
            string before = label.text;
            switch (random.Next(4))
            {
                case 0:
                    PushedInput.Type(string.Concat(random.GetItems("一二 a-3".ToCharArray(), random.Next(1, 9))));
                    break;
                case 1:
                    World.Step(1); // no double click
                    // Stays within the field, which covers 100 to 200 across and 100 to 180
                    // upwards.
                    Click(random.Next(101, 199), random.Next(101, 179));
                    Assert.Equal(before, label.text); // nothing scrolls under the pointer
                    break;
                default:
                    PushedInput.Press(keys[random.Next(keys.Length)]);
                    break;
            }
            Steps();
            label.UpdateLayout();
            Assert.InRange(label.Layout.Size.Y, 0, 80);
            Assert.Contains(label.text, field.Text);
            int shown = field.Text.IndexOf(label.text, StringComparison.Ordinal);
            // The caret can be checked only when the shown text occurs once; otherwise its place
            // in the whole text is not known. An empty label is found at both ends and so passes
            // over this, unless the field is empty too.
            if (field.Text.LastIndexOf(label.text, StringComparison.Ordinal) == shown)
                Assert.InRange(field.CaretPosition, shown, shown + label.text.Length);
        }
    }

    [Fact]
    public void Images_fill_slice_and_tile_their_rectangle()
    {
        var image = GameObject.NewElement("image", root).AddComponent<Image>();
        image.Rect.SizeDelta = new(100, 100);
        // A picture of 40 with a border of 10 on each side leaves a middle of 20, on which the
        // count of tiles below depends.
        image.Sprite = new Sprite(new Texture2D(64, 64), new(0, 0, 40, 40), new(0.5f, 0.5f), 100, new(10, 10, 10, 10));

        (int Quads, float Area) Mesh(ImageType type)
        {
            image.Type = type;
            image.Rebuild();
            var c = image.Corners;
            float area = 0;
            for (int i = 0; i < c.Length; i += 4)
            for (int k = 0; k < 4; k++)
            {
                Vector3 a = c[i + k].Position;
                Vector3 b = c[i + (k + 1) % 4].Position;
                // Sums up the signed area, positive for corners that run clockwise. Quads that
                // turn against each other would cancel out instead of hiding a mistake.
                area += (b.X * a.Y - a.X * b.Y) / 2;
            }
            return (c.Length / 4, MathF.Round(area));
        }

        Assert.Equal((1, 10000), Mesh(ImageType.Simple));
        Assert.Equal((9, 10000), Mesh(ImageType.Sliced));
        // Inside the borders 80 units remain, which take four tiles of 20. With a border at either
        // end that makes 6 by 6 quads.
        Assert.Equal((36, 10000), Mesh(ImageType.Tiled));
        image.FillAmount = 0.375f;
        foreach (var method in Enum.GetValues<FillMethod>())
        foreach (bool clockwise in (bool[])[true, false])
            for (int origin = 0; origin < 4; origin++)
            {
                image.FillMethod = method;
                image.FillClockwise = clockwise;
                image.FillOrigin = origin;
                // radial fills go by angle: only Radial360 ends on a corner here, and so covers exactly 0.375 of the area
                float expected = method switch
                {
                    FillMethod.Radial90 => 3341,
                    FillMethod.Radial180 => 3965,
                    _ => 3750,
                };
                float area = Math.Abs(Mesh(ImageType.Filled).Area);
                // The leeway of 60 is smaller than the distance between any two of the expected
                // areas, so one method cannot pass for another with a different value.
                Assert.True(Math.Abs(expected - area) < 60, $"{method} {clockwise} {origin}: {area}");
            }
    }
}
