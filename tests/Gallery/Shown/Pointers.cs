/*
 * Shows which pointer events reach which object, and lets cards be dragged about. Build puts a
 * Reporter on the tray, on each card and on a model with a collider, and hands them one shared log
 * text. Each Reporter adds its events to that text, and moves its own rectangle while it is
 * dragged. Build ends by pushing a made-up drag into the input, so the log fills without a user.
 */
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class Pointers : GalleryScene
{
    public override string Name => "pointers";
    public override string Shows => "the order of pointer events; drag cards and a model's collider";
    public override float SettleTime => 0.6f;

    public override void Build()
    {
        var root = Open();
        var camera = root.GameObject.GetComponent<Canvas>()!.Camera!;
        camera.Transform.Position = new(0, 0, -20);
        Box(root, "Log", 700, 30, 410, 580, Paper);
        var log = Label(root, "", 720, 45, 370, 550, 18, Ink, TextAlignment.UpperLeft);
        var tray = Box(root, "Tray", 40, 330, 620, 230, Shade with { R = 0.78f });
        // Write uses Log without a check, so it is assigned as soon as the component is added,
        // before an event can arrive.
        tray.GameObject.AddComponent<Reporter>().Log = log;
        Label(tray.Transform, "drop here", 20, 10, 300, 30, 18);
        for (int i = 0; i < 4; i++)
        {
            var card = Box(root, "Card " + (i + 1), 50 + i * 150, 60, 130, 180, i % 2 == 0 ? Red : Gold);
            Label(card.Transform, (i + 1).ToString(), 0, 0, 130, 180, 36, Paper, TextAlignment.MiddleCenter);
            card.GameObject.AddComponent<Reporter>().Log = log;
        }
        var soldier = Clay.Soldier(Red, new(0.2f, -2.6f, 0));
        foreach (var part in soldier.GetComponentsInChildren<Renderer>())
            part.SortingOrder = 1;
        soldier.Transform.LocalEulerAngles = new(0, 170, 0);
        // The capsule gives the pointer something to hit on the model; its centre is raised
        // because it counts from the model's origin.
        soldier.AddComponent<CapsuleCollider>().Center = new(0, 0.85f, 0);
        soldier.AddComponent<Reporter>().Log = log;

        // a simulated drag, so that a screenshot has something to show
        var screen = new Vector2(Screen.Width, Screen.Height);
        // Fractions of the screen keep the path independent of resolution. At 16:9 the canvas is
        // about 1138 wide, so with y counted upwards the drag starts near (137, 141) from the
        // upper left, on Card 1, and ends near (341, 416), over the tray.
        Vector2 from = screen * new Vector2(0.12f, 0.78f);
        Vector2 to = screen * new Vector2(0.3f, 0.35f);
        PushedInput.Move(from);
        PushedInput.Button(from, true);
        // The way is cut into thirds, so the drag arrives as several moves with the button held;
        // the release follows at the end point.
        for (int i = 1; i <= 3; i++)
            PushedInput.Move(Vector2.Lerp(from, to, i / 3f));
        PushedInput.Button(to, false);
    }

    /// <summary>Writes down each event, and follows the pointer.</summary>
    sealed class Reporter
        : Component,
            IPointerEnterHandler,
            IPointerExitHandler,
            IPointerDownHandler,
            IPointerUpHandler,
            IPointerClickHandler,
            IPotentialDragHandler,
            IBeginDragHandler,
            IDragHandler,
            IEndDragHandler,
            IDropHandler
    {
        const int Lines = 24;
        public Text Log = null!;

        /// <summary>
        /// Joins the old text and the new entry, then keeps the last 24 lines. The log starts
        /// empty, which would leave a blank first line, so empty pieces are dropped. A 25th entry
        /// pushes out the oldest.
        /// </summary>
        void Write(string what) =>
            Log.text = string.Join(
                '\n',
                $"{Log.text}\n{GameObject.Name}: {what}".Split('\n', StringSplitOptions.RemoveEmptyEntries).TakeLast(Lines)
            );

        public void OnPointerEnter(PointerEventData e) => Write("enter");

        public void OnPointerExit(PointerEventData e) => Write("exit");

        public void OnPointerDown(PointerEventData e) => Write("down");

        public void OnPointerUp(PointerEventData e) => Write("up");

        public void OnPointerClick(PointerEventData e) => Write("click " + e.ClickCount);

        public void OnPotentialDrag(PointerEventData e) => Write("potential drag");

        public void OnBeginDrag(PointerEventData e) => Write("begin drag");

        public void OnEndDrag(PointerEventData e) => Write("end drag");

        public void OnDrop(PointerEventData e) => Write("drop of " + e.PointerDrag?.Name);

        /// <summary>
        /// Converts the present and the previous pointer position into the parent's space and adds
        /// the difference, so the card keeps its offset from the pointer at any canvas scale: 20
        /// pixels on a screen 1280 high are 10 units. Nothing moves if the object has no rectangle,
        /// its parent has none, or a conversion fails. Drags are not logged, as they would crowd
        /// out the other events.
        /// </summary>
        public void OnDrag(PointerEventData e)
        {
            if (
                GameObject.Rect is { } rect
                && Transform.Parent is RectTransform parent
                && parent.ScreenPointToLocal(e.Position, e.PressCamera, out var now)
                && parent.ScreenPointToLocal(e.Position - e.Delta, e.PressCamera, out var before)
            )
                rect.AnchoredPosition += now - before;
        }
    }
}
