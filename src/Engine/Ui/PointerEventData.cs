namespace Engine;

public readonly record struct HitResult(GameObject GameObject, Vector3 WorldPosition, float Distance, Camera? Camera);

/// <summary>The state of one pointer button, passed to event handlers. Code may create its own, and may keep one across frames.</summary>
public sealed class PointerEventData
{
    public int PointerId { get; set; }
    public int Button { get; set; }
    public Vector2 Position { get; set; }
    public Vector2 PressPosition { get; set; }
    public Vector2 Delta { get; set; }
    public Vector2 ScrollDelta { get; set; }

    /// <summary>Whether the press has become a drag. Still true during the up, click and drop events after a drag.</summary>
    public bool Dragging { get; set; }

    /// <summary>Whether the press becomes a drag just now, so that handlers hear of its beginning, and not from a script in the middle of it.</summary>
    internal bool BeginsDrag { get; set; }

    /// <summary>
    /// Whether a drag begins only beyond the threshold. Set at the press; a handler of the potential drag clears it to get every motion.
    /// </summary>
    public bool UseDragThreshold { get; set; } = true;

    /// <summary>Whether the finger is what is left of a pinch. It drags on, but the player has not put it down to drag.</summary>
    public bool WasPinching { get; set; }
    public int ClickCount { get; set; }
    public Camera? PressCamera { get; set; }

    /// <summary>The object whose handler took the press.</summary>
    public GameObject? PointerPress { get; set; }
    public GameObject? PointerDrag { get; set; }

    /// <summary>The topmost object below the pointer.</summary>
    public GameObject? PointerEnter { get; set; }
    public GameObject? Selected => EventSystem.Current?.Selected;
    public HitResult Hit { get; set; }
}
