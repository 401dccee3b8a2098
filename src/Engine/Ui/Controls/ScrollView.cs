namespace Engine;

public enum ScrollMovement
{
    Unrestricted,
    Elastic,
    Clamped,
}

/// <summary>Moves its content by drags and the wheel. Game widgets override its steps.</summary>
public class ScrollView : Component, IPotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler, IScrollHandler
{
    [Authored]
    public RectTransform? Content { get; set; }

    /// <summary>The rectangle that shows the content; null means the scroll view's own rectangle.</summary>
    [Authored]
    public RectTransform? Viewport { get; set; }

    [Authored]
    public bool Horizontal { get; set; } = true;

    [Authored]
    public bool Vertical { get; set; } = true;

    [Authored]
    public ScrollMovement Movement { get; set; } = ScrollMovement.Elastic;

    /// <summary>Seconds in which the content comes back most of the way.</summary>
    [Authored]
    public float Elasticity { get; set; } = 0.1f;

    [Authored]
    public bool Inertia { get; set; } = true;

    /// <summary>The fraction of the speed that is left after a second.</summary>
    [Authored]
    public float DecelerationRate { get; set; } = 0.135f;

    /// <summary>The factor for the wheel: at 1 a notch scrolls 40 units.</summary>
    [Authored]
    public float ScrollSensitivity { get; set; } = 1;

    [Authored]
    public Scrollbar? HorizontalScrollbar
    {
        get;
        set
        {
            Unlink(field, horizontalChanged);
            field = value;
            Link(value, horizontalChanged);
        }
    }

    [Authored]
    public Scrollbar? VerticalScrollbar
    {
        get;
        set
        {
            Unlink(field, verticalChanged);
            field = value;
            Link(value, verticalChanged);
        }
    }

    /// <summary>Raised with the normalised position whenever the content moves, whatever moved it.</summary>
    [Authored]
    public Signal<Vector2> OnValueChanged { get; } = new();

    /// <summary>Whether a drag across the view's only axis goes to an outer scroll view that moves in that direction.</summary>
    public bool HandsOverCrossDrags { get; set; } = true;

    /// <summary>The rectangle through which the content is seen.</summary>
    public RectTransform View => Viewport != null ? Viewport : (RectTransform)Transform;
    protected internal override bool NeedsRect => true;

    /// <summary>The velocity of the content in units a second.</summary>
    public Vector2 Velocity { get; set; }

    /// <summary>The scroll position from 0 to 1 on each axis; 1 is the top and the right end.</summary>
    public Vector2 NormalizedPosition
    {
        get => new(HorizontalNormalizedPosition, VerticalNormalizedPosition);
        set
        {
            SetNormalizedPosition(value.X, RectAxis.Horizontal);
            SetNormalizedPosition(value.Y, RectAxis.Vertical);
        }
    }
    public float HorizontalNormalizedPosition
    {
        get => NormalizedAlong(RectAxis.Horizontal);
        set => SetNormalizedPosition(value, RectAxis.Horizontal);
    }
    public float VerticalNormalizedPosition
    {
        get => NormalizedAlong(RectAxis.Vertical);
        set => SetNormalizedPosition(value, RectAxis.Vertical);
    }

    public ScrollView()
    {
        horizontalChanged = value => SetNormalizedPosition(value, RectAxis.Horizontal);
        verticalChanged = value => SetNormalizedPosition(value, RectAxis.Vertical);
    }

    public virtual void StopMovement() => Velocity = default;

    public virtual void OnPotentialDrag(PointerEventData e)
    {
        if (e.Button == MouseButton.Left)
            Velocity = default;
    }

    public virtual void OnBeginDrag(PointerEventData e)
    {
        if (e.Button != MouseButton.Left || !IsActive)
            return;
        outer = OuterFor(e.Position - e.PressPosition);
        if (outer != null)
        {
            outerDrag = e;
            outer.OnBeginDrag(e);
            return;
        }
        // the way from the press to here belongs to the drag, but not when a script hands it over later, or takes a changed list anew
        var from = e.BeginsDrag ? e.PressPosition : e.Position;
        if (Content == null || !View.ScreenPointToLocal(from, e.PressCamera, out grip))
            return;
        contentStart = Content.AnchoredPosition;
        dragging = true;
        dragFrames = 0;
    }

    public virtual void OnDrag(PointerEventData e)
    {
        if (outer != null)
        {
            outer.OnDrag(e);
            return;
        }
        if (
            e.Button != MouseButton.Left
            || !dragging
            || !IsActive
            || Content == null
            || !View.ScreenPointToLocal(e.Position, e.PressCamera, out var at)
        )
            return;
        var position = contentStart + at - grip;
        var over = Overshoot(position - Content.AnchoredPosition);
        position += over;
        if (Movement == ScrollMovement.Elastic)
            position -= new Vector2(Rubber(over.X, View.Size.X), Rubber(over.Y, View.Size.Y));
        SetContentAnchoredPosition(position);
    }

    public virtual void OnEndDrag(PointerEventData e)
    {
        if (e.Button != MouseButton.Left)
            return;
        EndOuterDrag();
        released = dragging;
        dragging = false;
    }

    public virtual void OnScroll(PointerEventData e)
    {
        if (!IsActive || Content == null)
            return;
        var delta = WheelNotches(e) * (ScrollSensitivity * UnitsPerNotch);
        if (Movement != ScrollMovement.Unrestricted)
            delta += Overshoot(delta);
        SetContentAnchoredPosition(Content.AnchoredPosition + delta);
    }

    /// <summary>
    /// Returns the wheel's motion in notches. A view that scrolls on one axis only also takes the wheel's motion on the other axis.
    /// </summary>
    protected Vector2 WheelNotches(PointerEventData e)
    {
        var delta = new Vector2(e.ScrollDelta.X, -e.ScrollDelta.Y);
        if (!Vertical && delta.X == 0)
            delta = new(delta.Y, 0);
        if (!Horizontal && delta.Y == 0)
            delta = new(0, delta.X);
        return delta;
    }

    /// <summary>The content's rectangle in the view's space. <see cref="Content"/> must be set.</summary>
    protected Rect ContentBounds => Content!.AreaIn(View);

    /// <summary>Moves the content for drags, the wheel and inertia. An axis that is switched off keeps its position.</summary>
    protected virtual void SetContentAnchoredPosition(Vector2 position)
    {
        if (Content == null)
            return;
        if (!Horizontal)
            position.X = Content.AnchoredPosition.X;
        if (!Vertical)
            position.Y = Content.AnchoredPosition.Y;
        if (position != Content.AnchoredPosition)
            Content.AnchoredPosition = position;
    }

    protected virtual void SetNormalizedPosition(float value, RectAxis axis)
    {
        if (Content == null)
            return;
        LayoutRebuilder.RunPending();
        var content = ContentBounds;
        var view = View.Rect;
        int i = (int)axis;
        float hidden = content.Size[i] - view.Size[i];
        float passed = (hidden < 0 ? Content.Pivot[i] : value) * hidden; // content smaller than the view has one position only
        float move = view.Position[i] - passed - content.Position[i];
        if (Math.Abs(move) < 0.01f)
            return;
        var position = Content.AnchoredPosition;
        position[i] += move;
        Content.AnchoredPosition = position;
        var velocity = Velocity;
        velocity[i] = 0;
        Velocity = velocity;
    }

    /// <summary>Applies inertia and spring-back, reports motion and updates the scrollbars.</summary>
    protected override void OnLateUpdate()
    {
        if (Content == null)
            return;
        LayoutRebuilder.RunPending();
        float seconds = Time.UnscaledDelta;
        if (seconds <= 0)
            return;
        // the frame of the release may bring the last part of a flick, or all of it
        if (dragging || (released && Content.AnchoredPosition != lastPosition))
            MeasureVelocity(seconds);
        else
            Glide(seconds);
        released = false;
        Report();
    }

    protected override void OnDisabled()
    {
        EndOuterDrag(); // no event will come here to pass on
        dragging = released = false;
        Velocity = default;
    }

    const float UnitsPerNotch = 40;
    const float RubberStretch = 0.55f;
    const float Standstill = 1;

    readonly Action<float> horizontalChanged;
    readonly Action<float> verticalChanged;

    /// <summary>The pointer's position at the start of the drag, in the view's space.</summary>
    Vector2 grip;

    /// <summary>The content's position at the start of the drag.</summary>
    Vector2 contentStart;
    Vector2 lastPosition;
    (Rect Content, Rect View) reported;
    bool dragging;

    /// <summary>Whether the drag has ended in this frame.</summary>
    bool released;
    int dragFrames;

    /// <summary>The outer scroll view to which the current drag was handed over, if any.</summary>
    ScrollView? outer;
    PointerEventData? outerDrag;

    /// <summary>
    /// Follows the drag's velocity over about a tenth of a second. The first frames of a drag count as much as they are of the whole: a flick is
    /// over before that tenth.
    /// </summary>
    void MeasureVelocity(float seconds)
    {
        dragFrames++;
        if (Inertia)
            Velocity = Vector2.Lerp(
                Velocity,
                (Content!.AnchoredPosition - lastPosition) / seconds,
                Math.Clamp(Math.Max(seconds * 10, 1f / dragFrames), 0, 1)
            );
    }

    void EndOuterDrag()
    {
        var held = outer;
        outer = null;
        if (held is { IsActive: true })
            held.OnEndDrag(outerDrag!);
    }

    /// <summary>Returns the outer scroll view that takes a drag across this view's only axis; null when this view keeps the drag.</summary>
    ScrollView? OuterFor(Vector2 motion)
    {
        if (Horizontal == Vertical || !HandsOverCrossDrags)
            return null;
        bool across = Math.Abs(motion.X) > Math.Abs(motion.Y);
        if (across == Horizontal || Math.Abs(motion.X) == Math.Abs(motion.Y))
            return null;
        for (var t = Transform.Parent; t is not null; t = t.Parent)
            if (t.GameObject.GetComponent<ScrollView>() is { IsActive: true } view && (across ? view.Horizontal : view.Vertical))
                return view;
        return null;
    }

    float NormalizedAlong(RectAxis axis)
    {
        if (Content == null)
            return 0;
        var content = ContentBounds;
        var view = View.Rect;
        int i = (int)axis;
        float hidden = content.Size[i] - view.Size[i];
        float passed = view.Position[i] - content.Position[i];
        return hidden > 0.01f ? passed / hidden
            : passed > 0 ? 1
            : 0;
    }

    /// <summary>
    /// Returns how far the content must go back to leave no gap after a motion. Content smaller than the view rests at its pivot's side.
    /// </summary>
    Vector2 Overshoot(Vector2 delta)
    {
        if (Movement == ScrollMovement.Unrestricted || Content == null)
            return default;
        var content = ContentBounds;
        var view = View.Rect;
        Vector2 back = default;
        for (int i = 0; i < 2; i++)
        {
            if (i == 0 ? !Horizontal : !Vertical)
                continue;
            float min = content.Position[i] + delta[i];
            float max = min + content.Size[i];
            float viewMin = view.Position[i];
            float viewMax = viewMin + view.Size[i];
            float missing = view.Size[i] - content.Size[i];
            if (missing > 0)
            {
                min -= missing * Content.Pivot[i];
                max = min + view.Size[i];
            }
            float gapAfter = viewMax - max;
            float gapBefore = viewMin - min;
            back[i] =
                gapBefore < -0.001f ? gapBefore
                : gapAfter > 0.001f ? gapAfter
                : 0;
        }
        return back;
    }

    /// <summary>Returns how far the content follows a pull beyond its end: the farther the pull, the less the content follows.</summary>
    static float Rubber(float over, float view) =>
        view <= 0 ? 0 : (1 - 1 / (Math.Abs(over) * RubberStretch / view + 1)) * view * Math.Sign(over);

    void Glide(float seconds)
    {
        var over = Overshoot(default);
        if (over == default && Velocity == default)
            return;
        var position = Content!.AnchoredPosition;
        var velocity = Velocity;
        for (int i = 0; i < 2; i++)
        {
            if (Movement == ScrollMovement.Elastic && over[i] != 0)
            {
                (position[i], velocity[i]) = Spring(position[i], position[i] + over[i], velocity[i], Elasticity, seconds);
            }
            else if (Inertia)
            {
                velocity[i] *= MathF.Pow(DecelerationRate, seconds);
                if (Math.Abs(velocity[i]) < Standstill)
                    velocity[i] = 0;
                position[i] += velocity[i] * seconds;
            }
            else
                velocity[i] = 0;
        }
        Velocity = velocity;
        if (Movement == ScrollMovement.Clamped)
            position += Overshoot(position - Content.AnchoredPosition);
        SetContentAnchoredPosition(position);
    }

    /// <summary>A critically damped spring that arrives without swinging.</summary>
    static (float Position, float Velocity) Spring(float from, float to, float velocity, float smoothing, float seconds)
    {
        float omega = 2 / Math.Max(smoothing, 0.0001f);
        float away = from - to;
        float decay = MathF.Exp(-omega * seconds);
        float push = (velocity + omega * away) * seconds;
        float position = to + (away + push) * decay;
        float speed = (velocity - omega * push) * decay;
        return Math.Abs(position - to) < 0.1f && Math.Abs(speed) < Standstill ? (to, 0) : (position, speed);
    }

    void Report()
    {
        lastPosition = Content!.AnchoredPosition;
        var now = (ContentBounds, View.Rect);
        if (now == reported)
            return;
        bool first = reported == default;
        reported = now;
        Show(HorizontalScrollbar, RectAxis.Horizontal);
        Show(VerticalScrollbar, RectAxis.Vertical);
        if (!first)
            OnValueChanged.Raise(NormalizedPosition);
    }

    void Show(Scrollbar? bar, RectAxis axis)
    {
        if (bar == null)
            return;
        float content = reported.Content.Size[(int)axis];
        float view = reported.View.Size[(int)axis];
        bar.Size = content > 0 ? Math.Clamp(view / content, 0, 1) : 1;
        bar.SetSilently(NormalizedAlong(axis));
    }

    static void Link(Scrollbar? bar, Action<float> changed)
    {
        if (bar != null)
            bar.OnValueChanged.AddListener(changed);
    }

    static void Unlink(Scrollbar? bar, Action<float> changed)
    {
        if (bar != null)
            bar.OnValueChanged.RemoveListener(changed);
    }
}
