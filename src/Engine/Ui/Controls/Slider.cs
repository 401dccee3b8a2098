/*
 * Turns a pointer position into a number in a range, and shows that number by anchoring a fill and
 * a handle inside their parents. A press or drag is measured as a share of the track, corrected by
 * the grip taken at the press, and passed through NormalizedValue and Value into Set, which
 * limits, stores, shows and reports it. The direction helpers hide axis and mirroring, so the
 * slider itself only handles shares from 0 to 1. Changing a limit runs the last requested value
 * through Set again.
 */
namespace Engine;

public enum SliderDirection
{
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom,
}

static class SliderDirections
{
    /// <summary>
    /// The comparison relies on the enum declaring both horizontal directions before the vertical
    /// ones.
    /// </summary>
    public static RectAxis Axis(this SliderDirection d) => d < SliderDirection.BottomToTop ? RectAxis.Horizontal : RectAxis.Vertical;

    public static bool IsReversed(this SliderDirection d) => d is SliderDirection.RightToLeft or SliderDirection.TopToBottom;

    /// <summary>Stretches a part along the axis, from one fraction of its parent to another.</summary>
    public static void Span(this SliderDirection d, RectTransform? part, float from, float to)
    {
        if (part == null)
            return;
        // Mirroring also swaps the ends, so that from stays below to: a span of 0 to 0.3 becomes
        // 0.7 to 1.
        if (d.IsReversed())
            (from, to) = (1 - to, 1 - from);
        bool across = d.Axis() == RectAxis.Horizontal;
        part.AnchorMin = across ? new(from, 0) : new(0, from);
        part.AnchorMax = across ? new(to, 1) : new(1, to);
    }

    /// <summary>Finds the pointer's position in a rectangle, as a fraction along the direction.</summary>
    public static bool TryShare(this SliderDirection d, RectTransform? area, PointerEventData e, out float share)
    {
        share = 0;
        if (area == null || !area.ScreenPointToLocal(e.Position, e.PressCamera, out var p))
            return false;
        int axis = (int)d.Axis();
        float length = area.Size[axis];
        // A track without length has no fractions, and dividing by it would give infinity or NaN.
        if (length <= 0)
            return false;
        // The share is not clamped here; a pointer beyond the track gives a value below 0 or above
        // 1.
        share = (p[axis] - area.Rect.Position[axis]) / length;
        if (d.IsReversed())
            share = 1 - share;
        return true;
    }
}

public class Slider : Selectable, IPotentialDragHandler, IDragHandler
{
    [Authored]
    public RectTransform? FillRect
    {
        get;
        set
        {
            field = value;
            ShowValue();
        }
    }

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
    public float MinValue
    {
        get;
        set
        {
            field = value;
            // Starts from the request, not the limited value: 50 requested under a maximum of 1
            // shows as 1, and becomes 50 once the maximum is 100.
            Set(wanted, true);
        }
    }

    [Authored]
    public float MaxValue
    {
        get;
        set
        {
            field = value;
            Set(wanted, true);
        }
    } = 1;

    [Authored]
    public bool WholeNumbers
    {
        get;
        set
        {
            field = value;
            Set(wanted, true);
        }
    }

    [Authored]
    public float Value
    {
        get => current;
        set
        {
            wanted = value;
            Set(value, true);
        }
    }

    /// <summary>The value as a fraction of its range, from 0 to 1.</summary>
    public float NormalizedValue
    {
        // Equal limits would divide by zero, so the share is then 0.
        get => MaxValue == MinValue ? 0 : (current - MinValue) / (MaxValue - MinValue);
        set => Value = MinValue + (MaxValue - MinValue) * Math.Clamp(value, 0, 1);
    }

    [Authored]
    public Signal<float> OnValueChanged { get; } = new();

    public void SetSilently(float value)
    {
        wanted = value;
        Set(value, false);
    }

    public override void OnPointerDown(PointerEventData e)
    {
        base.OnPointerDown(e);
        if (e.Button != MouseButton.Left || !IsActive || !IsInteractable)
            return;
        // a press on the handle keeps the pointer's offset from it, so that the handle does not jump
        grip =
            HandleRect != null && HandleRect.ContainsScreenPoint(e.Position, e.PressCamera) && Direction.TryShare(Area, e, out float at)
                ? at - NormalizedValue
                : 0;
        // With the handle at 0.5 and a press on it at 0.53, grip is 0.03 and the value stays.
        // Elsewhere grip is 0 and the value jumps to the pointer.
        Follow(e);
    }

    public virtual void OnPotentialDrag(PointerEventData e) => e.UseDragThreshold = false;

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

    /// <summary>The requested value before clamping, kept because the limits may be set after the value.</summary>
    float wanted;
    float current;
    float grip;

    /// <summary>
    /// The track is the parent of the handle, or of the fill when there is no handle; shares are
    /// measured in the same rectangle that the anchors refer to.
    /// </summary>
    RectTransform? Area => (HandleRect != null ? HandleRect : FillRect)?.Parent as RectTransform;

    void Follow(PointerEventData e)
    {
        if (Direction.TryShare(Area, e, out float share))
            NormalizedValue = share - grip;
    }

    void Set(float value, bool tell)
    {
        // Ordering the limits first allows MinValue to exceed MaxValue, for which Math.Clamp would
        // throw.
        value = Math.Clamp(value, Math.Min(MinValue, MaxValue), Math.Max(MinValue, MaxValue));
        if (WholeNumbers)
            value = MathF.Round(value);
        bool changed = value != current;
        current = value;
        // Shown before the signal is raised, so listeners already find the new value and picture.
        ShowValue();
        if (changed && tell && IsInWorld)
            OnValueChanged.Raise(value);
    }

    void ShowValue()
    {
        float share = NormalizedValue;
        // A filled image is cut by its fill amount and keeps its anchors; other fills are
        // stretched instead.
        if (FillRect != null && FillRect.GameObject.GetComponent<Image>() is { Type: ImageType.Filled } image)
            image.FillAmount = share;
        else
            Direction.Span(FillRect, 0, share);
        // Equal ends pin the handle to one point along the axis.
        Direction.Span(HandleRect, share, share);
    }
}
