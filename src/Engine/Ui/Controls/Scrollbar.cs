/*
 * Turns presses and drags on a bar into a value from 0 to 1 and places the handle to match.
 * OnPointerDown records where the handle is held, and Follow, then and at each drag, converts the
 * pointer's share of the bar into Value. Set stores the result, moves the handle and may raise
 * OnValueChanged. ScrollView listens to that signal and writes its own position back through
 * SetSilently.
 */
namespace Engine;

public class Scrollbar : Selectable, IPotentialDragHandler, IBeginDragHandler, IDragHandler
{
    [Authored]
    public RectTransform? HandleRect
    {
        get;
        set
        {
            field = value;
            ShowValue();
        }
    }

    [Authored]
    public SliderDirection Direction
    {
        get;
        set
        {
            field = value;
            ShowValue();
        }
    }

    [Authored]
    public float Value
    {
        get => current;
        set => Set(value, true);
    }

    /// <summary>The fraction of the bar that the handle takes.</summary>
    [Authored]
    public float Size
    {
        get;
        set
        {
            if (field != value)
            {
                field = Math.Clamp(value, 0, 1);
                ShowValue();
            }
        }
    } = 0.2f;

    [Authored]
    public Signal<float> OnValueChanged { get; } = new();

    /// <summary>
    /// Moves the handle without raising OnValueChanged, so a scroll view that reports its position
    /// does not get it back as a command.
    /// </summary>
    public void SetSilently(float value) => Set(value, false);

    public override void OnPointerDown(PointerEventData e)
    {
        base.OnPointerDown(e);
        if (e.Button != MouseButton.Left || !IsActive || !IsInteractable || !Direction.TryShare(Area, e, out float at))
            return;
        float size = HandleSize;
        // The handle travels only the part it leaves free: with size 0.2 and value 0.5 it spans
        // 0.4 to 0.6. A press at 0.45 gives grip 0.05 and the value stays; a press at 0.9 gives
        // grip 0.1 and value 1.
        float start = current * (1 - size);
        // a press beside the handle moves the handle's middle to the pointer
        grip = at >= start && at <= start + size ? at - start : size / 2;
        Follow(e);
    }

    public virtual void OnPotentialDrag(PointerEventData e) => e.UseDragThreshold = false;

    public virtual void OnBeginDrag(PointerEventData e) { }

    public virtual void OnDrag(PointerEventData e)
    {
        if (e.Button == MouseButton.Left && IsActive && IsInteractable)
            Follow(e);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowValue();
    }

    /// <summary>The shortest handle in units, so that it can be grasped however long the list is.</summary>
    const float SmallestHandle = 24;

    float current;
    float grip;

    RectTransform? Area => HandleRect != null ? HandleRect.Parent as RectTransform : null;

    /// <summary>
    /// On a bar 200 units long a Size of 0.05 becomes 24 / 200 = 0.12.
    /// </summary>
    float HandleSize =>
        Area is { } area && area.Size[(int)Direction.Axis()] is > 0 and var length
            ? Math.Max(Size, Math.Min(1, SmallestHandle / length))
            : Size;

    void Follow(PointerEventData e)
    {
        // A handle that fills the bar has no way to go, and 1 - size would divide by zero.
        if (HandleSize is < 1 and var size && Direction.TryShare(Area, e, out float at))
            Value = (at - grip) / (1 - size);
    }

    void Set(float value, bool tell)
    {
        value = Math.Clamp(value, 0, 1);
        if (value == current)
            return;
        current = value;
        ShowValue();
        if (tell && IsInWorld)
            OnValueChanged.Raise(value);
    }

    void ShowValue()
    {
        float size = HandleSize;
        float start = current * (1 - size);
        Direction.Span(HandleRect, start, start + size);
    }
}
