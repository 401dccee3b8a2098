/*
 * Pushes mouse and finger input at an event system and compares which handlers hear of it, and in
 * what order. The constructor builds a camera, a canvas with a raycaster and the event system; a
 * test adds boxes, pushes input and calls Steps. Handlers append words to the shared list told,
 * and Steps runs frames, joins the words and empties the list, so an expected string covers just
 * what came since the last call. Pushed input can need several frames, hence the different frame
 * counts. The last test replaces expected strings by objects that keep books and write only
 * faults.
 */
namespace Engine.Tests;

/// <summary>Elements and colliders before one camera, with handlers that write down what reaches them.</summary>
public class PointerTests : WorldTest
{
    /// <summary>
    /// Static, so that the nested handlers can reach it. It outlives a test object, which is why
    /// the constructor clears it.
    /// </summary>
    static readonly List<string> told = [];

    class Pressed : Component, IPointerDownHandler, IPointerUpHandler
    {
        public void OnPointerDown(PointerEventData e) => Tell("down", e);

        public void OnPointerUp(PointerEventData e) => Tell("up", e);

        /// <summary>
        /// The mark "!" says that the pointer was dragging at that moment, as in "map.up!".
        /// </summary>
        protected void Tell(string what, PointerEventData e) => told.Add($"{Name}.{what}{(e.Dragging ? "!" : "")}");
    }

    sealed class Clicked : Pressed, IPointerClickHandler
    {
        public void OnPointerClick(PointerEventData e) => Tell("click", e);
    }

    sealed class Dragged : Pressed, IPointerClickHandler, IPotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler
    {
        public void OnPointerClick(PointerEventData e) => Tell("click", e);

        public void OnPotentialDrag(PointerEventData e) => Tell("potential", e);

        public void OnBeginDrag(PointerEventData e) => Tell("begin", e);

        public void OnDrag(PointerEventData e) => Tell("drag", e);

        public void OnEndDrag(PointerEventData e) => Tell("end", e);
    }

    sealed class Entered : Component, IPointerEnterHandler, IPointerExitHandler, IDropHandler
    {
        public void OnPointerEnter(PointerEventData e) => told.Add(Name + ".enter");

        public void OnPointerExit(PointerEventData e) => told.Add(Name + ".exit");

        public void OnDrop(PointerEventData e) => told.Add(Name + ".drop" + (e.Dragging ? "!" : ""));
    }

    readonly Camera camera;
    readonly Transform root;
    readonly EventSystem events;

    public PointerTests()
    {
        told.Clear();
        camera = new GameObject("camera").AddComponent<Camera>();
        camera.Orthographic = true;
        // Half the height of the view: 6.4 world units match the 640 units of the canvas, so one
        // world unit is 100 canvas units. The collider test relies on this.
        camera.OrthographicSize = 3.2f;
        var canvas = GameObject.NewElement("root").AddComponent<Canvas>();
        canvas.Camera = camera;
        canvas.ReferenceHeight = 640;
        canvas.GameObject.AddComponent<GraphicRaycaster>();
        root = canvas.Transform;
        events = new GameObject("events").AddComponent<EventSystem>();
        // Puts the pointer in a corner of the screen, then lets the canvas and the event system
        // run one frame before a test adds boxes.
        PushedInput.Move(default);
        World.Step(0.1f);
    }

    /// <summary>Adds a square element. The position is in units from the middle of the screen.</summary>
    static GameObject Box(string name, Transform parent, float x = 0, float y = 0, float size = 100)
    {
        var rect = GameObject.NewElement(name, parent).Rect!;
        rect.AnchoredPosition = new(x, y);
        rect.SizeDelta = new(size);
        // The picture is what a raycaster can hit. A box added later to the same parent lies above
        // the earlier ones.
        rect.GameObject.AddComponent<RawImage>();
        return rect.GameObject;
    }

    /// <summary>
    /// Turns canvas units from the middle into pixels: 720 pixels show 640 units, so At(80) is 90
    /// pixels right of the middle.
    /// </summary>
    static Vector2 At(float x, float y = 0) => new Vector2(Screen.Width, Screen.Height) / 2 + new Vector2(x, y) * (720 / 640f);

    /// <summary>
    /// With 0 frames it only collects what has been told and empties the list.
    /// </summary>
    static string Steps(int frames = 1)
    {
        for (int i = 0; i < frames; i++)
            World.Step(0.1f);
        string all = string.Join(" ", told);
        told.Clear();
        return all;
    }

    [Fact]
    public void A_click_reaches_all_handlers_of_the_nearest_object_that_has_one()
    {
        var parent = Box("parent", root, size: 200);
        parent.AddComponent<Clicked>();
        parent.AddComponent<Clicked>();
        parent.AddComponent<Entered>();
        var child = Box("child", parent.Transform);
        child.AddComponent<Entered>();
        // The child has no press handler, so the press climbs to the parent, where both components
        // hear each event. Enter goes to the child and the parent alike. At(80) is then outside
        // the child, which ends at 50, but inside the parent, which ends at 100.
        PushedInput.Click(At(0));
        Assert.Equal("child.enter parent.enter parent.down parent.down parent.up parent.up parent.click parent.click", Steps(3));
        // leaving the child for the parent does not leave the parent
        PushedInput.Move(At(80));
        Assert.Equal("child.exit", Steps());
        PushedInput.Move(At(300));
        Assert.Equal("parent.exit", Steps());
        // a release elsewhere: up, but no click
        PushedInput.Button(At(0), true);
        PushedInput.Move(At(300));
        PushedInput.Button(At(300), false);
        Assert.Equal("child.enter parent.enter parent.down parent.down child.exit parent.exit parent.up parent.up", Steps(3));
    }

    [Fact]
    public void A_button_that_moves_away_while_it_is_pressed_gets_its_click()
    {
        Box("back", root, size: 600).AddComponent<Clicked>();
        var panel = GameObject.NewElement("panel", root).Transform;
        panel.LocalScale = new(0.5f);
        // At half scale the button shows at 100, from 75 to 125. At full scale it lies from 150 to
        // 250, so the release at 100 falls on the back, yet the button is clicked because the
        // pointer has not moved.
        var button = Box("button", panel, 200);
        button.AddComponent<Clicked>();
        PushedInput.Button(At(100), true);
        Steps();
        panel.LocalScale = new(1);
        PushedInput.Button(At(100), false);
        Assert.Equal("button.up button.click", Steps());

        // the pointer has left it, whether it moves or not
        PushedInput.Button(At(200), true);
        Steps();
        panel.LocalScale = new(0.5f);
        PushedInput.Move(At(-100));
        PushedInput.Button(At(-100), false);
        Assert.Equal("button.up", Steps());

        // something else has come over it
        PushedInput.Button(At(100), true);
        Steps();
        panel.LocalScale = new(1);
        // Unlike the back, which lay there all along, this box is new and on top at the place of
        // the press, so the button loses its click.
        Box("cover", root, size: 600).AddComponent<Clicked>();
        PushedInput.Button(At(100), false);
        Assert.Equal("button.up", Steps());

        // who drags it moves it on purpose
        var knob = Box("knob", root);
        knob.AddComponent<Dragged>();
        PushedInput.Button(At(0), true);
        PushedInput.Move(At(20));
        Steps(3);
        // The knob now spans 150 to 250 and the pointer is at 20. As a drag is running, the rule
        // for buttons that move away does not apply and no click comes.
        knob.Rect!.AnchoredPosition = new(200, 0);
        PushedInput.Button(At(20), false);
        Assert.Equal("knob.up! knob.end!", Steps());
    }

    /// <summary>
    /// IHearsEndWhileHidden sets this component apart from Dragged on the same object: it still
    /// hears up and end when the object is inactive.
    /// </summary>
    sealed class Telling : Component, IPointerDownHandler, IPointerUpHandler, IEndDragHandler, IDragHandler, IHearsEndWhileHidden
    {
        public void OnPointerDown(PointerEventData e) => told.Add("telling.down");

        public void OnPointerUp(PointerEventData e) => told.Add("telling.up");

        public void OnDrag(PointerEventData e) => told.Add("telling.drag");

        public void OnEndDrag(PointerEventData e) => told.Add("telling.end");
    }

    /// <summary>Whoever tells others of a press must tell them of its end; the others were disabled, and know.</summary>
    [Fact]
    public void The_end_of_a_press_reaches_a_hidden_object_that_tells_others()
    {
        var knob = Box("knob", root);
        knob.AddComponent<Dragged>();
        knob.AddComponent<Telling>();
        PushedInput.Button(At(0), true);
        PushedInput.Move(At(20));
        Steps(3);
        knob.SetActive(false);
        // The move after hiding gives no drag event to either component; only the end of the press
        // is passed on.
        PushedInput.Move(At(40));
        PushedInput.Button(At(40), false);
        Assert.Equal("telling.up telling.end", Steps(2));
    }

    /// <summary>
    /// Hides its object when clicked, so that the next click at this place meets whatever lay
    /// below.
    /// </summary>
    sealed class Closing : Component, IPointerClickHandler
    {
        public void OnPointerClick(PointerEventData e) => GameObject.SetActive(false);
    }

    [Fact]
    public void A_double_click_does_not_reach_what_the_first_click_uncovers()
    {
        Box("below", root).AddComponent<Clicked>();
        var panel = Box("panel", root);
        panel.AddComponent<Closing>();
        // The panel tells nothing when it closes, hence the empty string. The second click follows
        // at once and gives the box below its down and up but no click; after a pause of 0.3
        // seconds the box is clicked as usual.
        Assert.Equal("", Click(0));
        Assert.False(panel.ActiveSelf);
        Assert.Equal("below.down below.up", Click(0));
        World.Step(0.3f);
        Assert.Equal("below.down below.up below.click", Click(0));

        // another place is another click
        World.Step(0.3f);
        panel.SetActive(true);
        // The first click closes the panel at 0. The next one, 40 units away, comes just as
        // quickly but is not taken for a double click, so the box below gets it whole.
        Assert.Equal("", Click(0));
        Assert.Equal("below.down below.up below.click", Click(40));

        // the first click may have been on the scene, below all elements
        World.Step(0.3f);
        // Nothing lies at 200 yet. A box that opens there afterwards is still kept from the click
        // that follows at once.
        Assert.Equal("", Click(200));
        Box("opened", root, 200).AddComponent<Clicked>();
        Assert.Equal("opened.down opened.up", Click(200));

        // of many quick taps on a list whose rows move up, only the second is lost
        World.Step(0.3f);
        GameObject[] rows = [.. Enumerable.Range(0, 6).Select(i => Box($"row {i}", root))];
        Array.ForEach(rows, row => row.AddComponent<Closing>());
        // The rows lie on one another. The first tap closes the top row, the second is lost, and
        // the other four close one each: five of six are gone. A lost tap must therefore not hold
        // up the tap after it.
        foreach (var _ in rows)
            Click(0);
        Assert.Single(rows, row => row.ActiveSelf);

        // Runs two short frames, 0.1 seconds in all, so that clicks made one after another count
        // as quick. Steps(0) then only collects.
        static string Click(float x)
        {
            PushedInput.Click(At(x));
            World.Step(0.05f);
            World.Step(0.05f);
            return Steps(0);
        }
    }

    [Fact]
    public void A_picture_on_a_plain_object_turns_it_into_an_element()
    {
        // The back at 200 is there to show that the order of siblings survives: the plain object
        // is moved before it and must stay at index 0.
        Box("back", root, 200).AddComponent<Clicked>();
        var plain = new GameObject("plain");
        plain.Transform.SetParent(root, false);
        plain.Transform.LocalPosition = new(-200, 0, 0);
        plain.Transform.SetAsFirstSibling();
        Box("child", plain.Transform, 100).AddComponent<Clicked>();
        plain.AddComponent<RawImage>();
        plain.AddComponent<Clicked>();
        // Adding the picture gives the object a RectTransform in place of its plain one. Parent,
        // sibling index, child and position must carry over, and the size becomes 100.
        Assert.Equal((root, 0, "child"), (plain.Rect!.Parent, plain.Rect.SiblingIndex, plain.Rect.GetChild(0).Name));
        Assert.Same(plain.Rect, plain.Rect.GetChild(0).Parent);
        Assert.Equal((new Vector2(-200, 0), new Vector2(100)), (plain.Rect.AnchoredPosition, plain.Rect.Size));
        // One click each on the plain object, on its child at -200 + 100 = -100, and on the back,
        // with three frames to a click.
        foreach (float x in new[] { -200, -100, 200 })
            PushedInput.Click(At(x));
        Assert.Equal("plain.down plain.up plain.click child.down child.up child.click back.down back.up back.click", Steps(9));
    }

    [Fact]
    public void A_drag_ends_with_up_click_drop_and_end()
    {
        Box("goal", root, 0, 0, 400).AddComponent<Entered>();
        var map = Box("map", root.Find("goal")!, 0, 0, 300);
        map.AddComponent<Dragged>();
        PushedInput.Button(At(0), true);
        // A move of 5 units is too short to start a drag. At 20 units it starts, and begin and the
        // first drag come in the same frame.
        PushedInput.Move(At(5));
        Assert.Equal("goal.enter map.down map.potential", Steps(2));
        PushedInput.Move(At(20));
        Assert.Equal("map.begin! map.drag!", Steps());
        PushedInput.Move(At(40));
        Assert.Equal("map.drag!", Steps());
        // The pointer is still on the map, so its own drag does not cost it the click. The map
        // takes no drops, so the drop climbs to the goal. End comes last, after the drop.
        PushedInput.Button(At(40), false);
        Assert.Equal("map.up! map.click! goal.drop! map.end!", Steps());
        Assert.Equal("", Steps());
    }

    [Fact]
    public void A_drag_of_somebody_else_takes_the_click_away()
    {
        var list = Box("list", root, size: 300);
        list.AddComponent<Dragged>();
        Box("row", list.Transform).AddComponent<Clicked>();
        // The row hears the press, but it cannot be dragged, so the potential drag goes to the
        // list around it.
        PushedInput.Button(At(0), true);
        Assert.Equal("row.down list.potential", Steps());
        // When the list starts to drag, the row gets its up at once and no click. The list never
        // had a down, so on release it hears only the end.
        PushedInput.Move(At(0, 30));
        Assert.Equal("list.begin! row.up! list.drag!", Steps());
        PushedInput.Button(At(0, 30), false);
        Assert.Equal("list.end!", Steps());
    }

    [Fact]
    public void Colliders_get_the_same_events_where_no_element_lies_above()
    {
        camera.GameObject.AddComponent<ColliderRaycaster>();
        var map = new GameObject("map");
        map.AddComponent<BoxCollider>().Size = new(6, 6, 1);
        map.AddComponent<Dragged>();
        // The house at depth 150 is nearer than the map at 200 and lies before its left part. The
        // map reaches 3 world units to each side, which is 300 canvas units.
        map.Transform.Position = new(0, 0, 200);
        var near = new GameObject("house");
        near.AddComponent<BoxCollider>();
        near.AddComponent<Clicked>();
        near.Transform.Position = new(-2, 0, 150);
        Box("button", root).AddComponent<Clicked>();

        PushedInput.Click(At(0));
        Assert.Equal("button.down button.up button.click", Steps(2));
        // Only elements count here: over the button the answer is true, over the house, a
        // collider, it is false.
        Assert.True(events.IsPointerOver());
        PushedInput.Click(At(-200));
        Assert.Equal("house.down house.up house.click", Steps(2));
        Assert.False(events.IsPointerOver());
        PushedInput.Click(At(150));
        Assert.Equal("map.down map.potential map.up map.click", Steps(2));

        List<HitResult> hits = [];
        // Hits come nearest first, elements before colliders. The second call replaces what the
        // list held.
        events.RaycastAll(new() { Position = At(-200) }, hits);
        Assert.Equal(["house", "map"], hits.Select(h => h.GameObject.Name));
        events.RaycastAll(new() { Position = At(0) }, hits);
        Assert.Equal(["button", "map"], hits.Select(h => h.GameObject.Name));
    }

    /// <summary>
    /// Takes hits only in the right half of the screen, so a test can aim beside the middle to pass
    /// or fail it.
    /// </summary>
    sealed class Half : Component, IHitFilter
    {
        public bool IsHitValid(Vector2 screen, Camera? camera) => screen.X > At(0).X;
    }

    [Fact]
    public void The_topmost_element_that_takes_hits_is_found()
    {
        Box("low", root);
        Box("high", root);
        var above = Box("canvas", root);
        root.Find("canvas")!.SetAsFirstSibling();
        // As first sibling this box would lie below the others; its own sorting order of 5 puts it
        // above them, and -5 puts it below again.
        var own = above.AddComponent<Canvas>();
        own.OverrideSorting = true;
        own.SortingOrder = 5;

        // Runs a frame first so that the changes just made take effect. The default of 10 lies
        // right of the middle, where Half lets hits through.
        string Top(float x = 10)
        {
            World.Step(0.1f);
            List<HitResult> hits = [];
            events.RaycastAll(new() { Position = At(x) }, hits);
            return string.Join(" ", hits.Select(h => h.GameObject.Name));
        }

        Assert.Equal("high low", Top()); // a canvas without a raycaster takes no hits
        above.AddComponent<GraphicRaycaster>();
        Assert.Equal("canvas high low", Top());
        own.SortingOrder = -5;
        Assert.Equal("high low canvas", Top());
        var group = root.Find("high")!.GameObject.AddComponent<CanvasGroup>();
        group.Alpha = 0;
        Assert.Equal("high low canvas", Top()); // unseen things are still hit
        group.BlocksRaycasts = false;
        Assert.Equal("low canvas", Top());
        root.Find("low")!.GameObject.AddComponent<Half>();
        Assert.Equal("low canvas", Top());
        Assert.Equal("canvas", Top(-10));
        above.GetComponent<RawImage>()!.RaycastTarget = false;
        Assert.Equal("", Top(-10));

        // The window spans -250 to -150 and its child -210 to -110. At -155 both are hit; at -140
        // only the child is there, and the mask cuts it off.
        var window = Box("window", root, -200);
        window.AddComponent<RectMask>();
        Box("inside", window.Transform, 40);
        Assert.Equal("inside window", Top(-155));
        Assert.Equal("", Top(-140)); // the child reaches out of the mask
    }

    [Fact]
    public void A_press_selects_what_can_be_selected_before_it_is_told()
    {
        var button = Box("button", root, -100).AddComponent<Button>();
        Box("wall", root, 100).AddComponent<Clicked>();
        GameObject? seen = null;
        // Notes the selection at the moment of the click, which shows that the button was selected
        // before its listeners ran.
        button.OnClick.AddListener(() => seen = events.Selected);
        PushedInput.Click(At(-100));
        Steps(2);
        Assert.Same(button.GameObject, seen);
        Assert.Same(button.GameObject, events.Selected);
        // The press alone clears the selection, since the wall cannot be selected; no release is
        // needed.
        PushedInput.Button(At(100), true);
        Steps();
        Assert.Null(events.Selected);
        // Without an active event system the click reaches nobody, and there is no current system.
        events.GameObject.SetActive(false);
        PushedInput.Click(At(-100));
        seen = null;
        Steps(3);
        Assert.Null(seen);
        Assert.Null(EventSystem.Current);
    }

    [Fact]
    public void Fingers_are_pointers_of_their_own_and_the_first_one_is_the_mouse()
    {
        Box("left", root, -100).AddComponent<Clicked>();
        Box("right", root, 100).AddComponent<Clicked>();
        PushedInput.Finger(0, At(-100), TouchPhase.Began);
        PushedInput.Finger(1, At(100), TouchPhase.Began);
        Assert.Equal("left.down right.down", Steps(2));
        Assert.True(events.IsPointerOver(1));
        PushedInput.Finger(0, At(-100), TouchPhase.Ended);
        Assert.Equal("left.up left.click", Steps());
        // A cancelled finger ends its press with an up but without a click.
        PushedInput.Finger(1, At(100), TouchPhase.Cancelled);
        Assert.Equal("right.up", Steps());
        Steps();
        Assert.False(events.IsPointerOver(1));

        // of two fingers on one button the first to be lifted taps it, the other does not; one that rests keeps nobody from tapping again
        PushedInput.Finger(0, At(-100), TouchPhase.Began);
        // At(-90) is on the same button as the resting finger. Both taps of finger 1 get a click,
        // and finger 0 gets only its up when it is lifted at last.
        for (int tap = 0; tap < 2; tap++)
        {
            PushedInput.Finger(1, At(-90), TouchPhase.Began);
            PushedInput.Finger(1, At(-90), TouchPhase.Ended);
        }
        Assert.Equal("left.down left.down left.up left.click left.down left.up left.click", Steps(5));
        PushedInput.Finger(0, At(-100), TouchPhase.Ended);
        Assert.Equal("left.up", Steps(2));
    }

    sealed class Pinched : Component, IPinchHandler
    {
        /// <summary>
        /// Writes "new" when a pinch starts afresh, otherwise the change of the distance between
        /// the two fingers, rounded to whole pixels.
        /// </summary>
        public void OnPinch(Pinch pinch) => told.Add($"{Name}.{(pinch.IsNew ? "new" : MathF.Round(pinch.Parted))}");
    }

    [Fact]
    public void A_second_finger_takes_the_drag_over_and_neither_of_the_two_taps()
    {
        var list = Box("list", root, size: 400);
        list.AddComponent<Dragged>();
        Box("row", list.Transform, -100).AddComponent<Clicked>();
        PushedInput.Finger(0, At(-100), TouchPhase.Began);
        Steps(2);
        // The second finger lands on the list beside the row. The list can be dragged by one
        // finger only, so the first finger's press on the row ends without a click and the new
        // finger takes over.
        PushedInput.Finger(1, At(100), TouchPhase.Began);
        Assert.Equal("row.up list.down list.potential", Steps());
        // Both fingers move, but the list hears one begin and one drag: those of the finger that
        // holds it.
        PushedInput.Finger(0, At(-100, 50), TouchPhase.Moved);
        PushedInput.Finger(1, At(100, 50), TouchPhase.Moved);
        Assert.Equal("list.begin! list.drag!", Steps());
        // A third finger ends the running drag in the same way, and its press goes to the row
        // below it.
        PushedInput.Finger(2, At(-100), TouchPhase.Began);
        Assert.Equal("list.up! list.end! row.down list.potential", Steps());
        // The third finger took the list from another one, so lifting it gives the row an up but
        // no click.
        for (int finger = 0; finger < 3; finger++)
            PushedInput.Finger(finger, At(-100), TouchPhase.Ended);
        Assert.Equal("row.up", Steps(4));
    }

    [Fact]
    public void Two_fingers_pinch_a_map_until_one_is_left_which_drags_it()
    {
        var map = Box("map", root, size: 500);
        map.AddComponent<Dragged>();
        map.AddComponent<Pinched>();
        Box("town", map.Transform, -100).AddComponent<Clicked>();
        PushedInput.Finger(0, At(0), TouchPhase.Began);
        PushedInput.Finger(0, At(0, 20), TouchPhase.Moved);
        Assert.Equal("map.down map.potential map.begin! map.drag!", Steps(2));
        // The finger lands on the town, but the map around it can be pinched and is already held.
        // The pinch starts, the drag of the first finger ends, and the town hears nothing.
        PushedInput.Finger(1, At(-100), TouchPhase.Began);
        Assert.Equal("map.new map.up! map.end!", Steps());
        // The first finger is at height 20, so the distance grows from about 102 to 181 units. The
        // 79 units are 89 pixels.
        PushedInput.Finger(1, At(-180), TouchPhase.Moved);
        Assert.Equal("map.89", Steps());

        // of three fingers the last two pinch; whichever lifts, the distance does not leap
        PushedInput.Finger(2, At(100), TouchPhase.Began);
        Assert.Equal("map.new", Steps());
        // The first finger no longer belongs to the pinch, so its move is not told.
        PushedInput.Finger(0, At(0), TouchPhase.Moved);
        Assert.Equal("", Steps());
        // Fingers 0 and 1 are left and form a new pair. Starting afresh keeps the change of
        // partner from being told as a leap in distance.
        PushedInput.Finger(2, At(100), TouchPhase.Ended);
        Assert.Equal("map.new", Steps());
        PushedInput.Finger(0, At(0), TouchPhase.Ended);
        Assert.Equal("", Steps());
        // The last finger may drag the map, but its press was never told to it, so begin comes
        // without a down and the end without an up.
        PushedInput.Finger(1, At(-100), TouchPhase.Moved);
        PushedInput.Finger(1, At(-100), TouchPhase.Ended);
        Assert.Equal("map.begin! map.drag! map.end!", Steps(2));
    }

    /// <summary>An object that keeps the books on what it is told, and objects to what cannot be.</summary>
    sealed class Watched
        : Component,
            IPointerEnterHandler,
            IPointerExitHandler,
            IPointerDownHandler,
            IPointerUpHandler,
            IPointerClickHandler,
            IBeginDragHandler,
            IDragHandler,
            IEndDragHandler
    {
        /// <summary>The fingers that are on the object, and those that have shared it with its holder.</summary>
        readonly HashSet<int> fingers = [];
        /// <summary>
        /// Fingers in this set must not click; a number leaves it only when it is put down anew on
        /// this object.
        /// </summary>
        readonly HashSet<int> sharing = [];
        /// <summary>
        /// The finger in charge of the object, or null when nobody holds it.
        /// </summary>
        int? holder;
        readonly HashSet<int> inside = [];
        readonly HashSet<int> down = [];
        /// <summary>
        /// The pointer whose drag is running; begin sets it, end clears it.
        /// </summary>
        int? dragger;

        public bool IsAtRest => inside.Count + down.Count == 0 && dragger == null;

        public bool IsPinchable => GameObject.GetComponent<WatchedPinch>() != null;
        public bool MayBePinched => fingers.Count > 1;

        /// <summary>
        /// The number is first taken out of sharing, because it may come from an earlier touch. If
        /// somebody holds the object, both fingers then count as sharing: with finger 0 on it and
        /// finger 1 landing, the set is 0 and 1, and 1 becomes the holder.
        /// </summary>
        public void Put(int finger)
        {
            sharing.Remove(finger);
            if (holder is { } other)
                sharing.UnionWith([finger, other]);
            fingers.Add(finger);
            holder = finger;
        }

        /// <summary>
        /// A finger that is not on the object changes nothing, so this may be called for any
        /// number. When the holder leaves, a pinchable object passes to one of the remaining
        /// fingers, while another object is held by nobody.
        /// </summary>
        public void Lift(int finger)
        {
            if (fingers.Remove(finger) && holder == finger)
                holder = IsPinchable && fingers.Count > 0 ? fingers.First() : null;
        }

        /// <summary>
        /// Add gives false for a second enter and Remove gives false for an exit without an enter,
        /// so the check and the bookkeeping are one step. Down and up work alike.
        /// </summary>
        public void OnPointerEnter(PointerEventData e) => Expect(inside.Add(e.PointerId), "enter", e);

        public void OnPointerExit(PointerEventData e) => Expect(inside.Remove(e.PointerId), "exit", e);

        public void OnPointerDown(PointerEventData e) => Expect(down.Add(e.PointerId), "down", e);

        public void OnPointerUp(PointerEventData e) => Expect(down.Remove(e.PointerId), "up", e);

        public void OnPointerClick(PointerEventData e) => Expect(!sharing.Contains(e.PointerId), "click", e);

        public void OnBeginDrag(PointerEventData e)
        {
            // Must be checked before the field is set: a begin while another drag runs is a fault.
            Expect(dragger == null, "begin", e);
            dragger = e.PointerId;
        }

        public void OnDrag(PointerEventData e) => Expect(dragger == e.PointerId, "drag", e);

        public void OnEndDrag(PointerEventData e)
        {
            Expect(dragger == e.PointerId, "end", e);
            dragger = null;
        }

        /// <summary>
        /// Writes only when a rule is broken, so an empty result of Steps means that all went well.
        /// </summary>
        public void Expect(bool isRight, string what, PointerEventData? e = null)
        {
            if (!isRight)
                told.Add($"{Name}.{what} of {e?.PointerId}");
        }
    }

    /// <summary>
    /// Kept apart from Watched so that an object can be watched without being pinchable. A pinch is
    /// right only while more than one finger is on the object.
    /// </summary>
    sealed class WatchedPinch : Component, IPinchHandler
    {
        public void OnPinch(Pinch pinch)
        {
            var map = GameObject.GetComponent<Watched>()!;
            map.Expect(map.MayBePinched, "pinch");
        }
    }

    [Fact]
    public void Whatever_five_fingers_do_an_object_sees_whole_gestures_of_one_at_a_time()
    {
        // Boxes of 180 at a distance of 200 leave gaps of 20, so a moving finger can leave one and
        // enter the next.
        Watched[] things = [.. new[] { -200, 0, 200 }.Select(x => Box($"at {x}", root, x, size: 180).AddComponent<Watched>())];
        things[0].GameObject.AddComponent<WatchedPinch>();
        for (int seed = 0; seed < 200; seed++)
        {
            var dice = new Random(seed);
            // The index is the number of the finger; null means that it does not touch the screen.
            var fingers = new Vector2?[5];
            for (int step = 0; step < 60; step++)
            {
                // Each touching finger moves in about half of the steps, by up to 30 pixels to
                // either side.
                for (int finger = 0; finger < fingers.Length; finger++)
                    if (fingers[finger] is { } at && dice.Next(2) == 0)
                        PushedInput.Finger(finger, (fingers[finger] = at + new Vector2(dice.Next(-30, 31), 0)).Value, TouchPhase.Moved);
                int changed = dice.Next(fingers.Length);
                if (dice.Next(20) == 0)
                {
                    // Losing the focus ends all touches, so the array is cleared. The move pushed
                    // after it belongs to no touch in the books and must not cause a fault.
                    PushedInput.Focus(false);
                    PushedInput.Finger(changed, At(dice.Next(-300, 301)), TouchPhase.Moved);
                    Array.Clear(fingers);
                }
                else if (fingers[changed] is { } last)
                {
                    PushedInput.Finger(changed, last, TouchPhase.Ended);
                    fingers[changed] = null;
                }
                else
                {
                    // The drawn slot is empty, so a free one is certain to be found; the new touch
                    // takes the lowest.
                    changed = Array.IndexOf(fingers, null); // the game numbers them so
                    int thing = dice.Next(things.Length);
                    // The offset of at most 80 stays within the 90 units from the middle to the
                    // edge, so the finger surely lands on the chosen object.
                    fingers[changed] = At(200 * (thing - 1) + dice.Next(-80, 81));
                    PushedInput.Finger(changed, fingers[changed]!.Value, TouchPhase.Began);
                    // Entered before the frame runs, since the events of this touch are judged by
                    // the books.
                    things[thing].Put(changed);
                }
                string faults = Steps();
                Assert.True(faults == "", $"seed {seed}, step {step}: {faults}");
                // Only after the frame: the last events of a lifted finger arrive in it and are
                // judged with the finger still on the object.
                LiftAll(finger => fingers[finger] == null);
            }
            // The next seed uses the same objects, so all touches must end and every enter, down
            // and begin must have found its counterpart.
            PushedInput.Focus(false);
            Steps(2);
            Assert.Equal((seed, true, 0), (seed, things.All(thing => thing.IsAtRest), Input.TouchCount));
            LiftAll(_ => true);
        }

        void LiftAll(Predicate<int> isLifted)
        {
            foreach (var thing in things)
                for (int finger = 0; finger < 5; finger++)
                    if (isLifted(finger))
                        thing.Lift(finger);
        }
    }
}
