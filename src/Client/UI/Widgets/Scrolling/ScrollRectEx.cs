namespace uiext;

/// <summary>
/// The usual scroll view of panels: it snaps, scrolls to a stop by index, and leaves drags that begin on a control to that control.
/// </summary>
[LuaVisible("ScrollRectEx"), Authored]
public class ScrollRectEx : SnappingScrollView
{
    /// <summary>The distance below which scrolling to an index ends, whatever <see cref="accuracy"/> says.</summary>
    const float NEAR_ENOUGH = 0.5f;

    /// <summary>The part of the remaining distance that scrolling to an index covers in a second.</summary>
    public float totargetSpeed = 5;

    /// <summary>The distance at which scrolling to an index hands over to snapping.</summary>
    public float accuracy;

    bool isDrag;

    /// <summary>The goal of scrolling to an index; null when there is none.</summary>
    float? indexTarget;

    protected override bool IgnoresDrags => base.IgnoresDrags || EventSystem.Current?.Selected != null;

    /// <summary>Scrolls to a stop, counted from 0.</summary>
    public void ResetTargetIndex(int index)
    {
        if (index >= 0 && index < Stops.Count)
            indexTarget = Stops[index];
    }

    public override void OnEndDrag(PointerEventData e)
    {
        isDrag = false;
        if (!SelectedControl.TakesRelease(e))
            base.OnEndDrag(e);
    }

    public override void OnScroll(PointerEventData e)
    {
        if (!IsLockedByGuide)
            indexTarget = null;
        base.OnScroll(e);
    }

    protected override void OnStart() => Inertia = false;

    protected override void OnDisabled()
    {
        base.OnDisabled();
        isDrag = false;
    }

    protected override void OnGrabbed()
    {
        isDrag = true;
        indexTarget = null;
    }

    protected override void Approach()
    {
        if (isDrag || indexTarget is not { } goal)
        {
            base.Approach();
            return;
        }
        float before = ContentX;
        float left = StepTowards(goal, totargetSpeed);
        if (left < NEAR_ENOUGH || ContentX == before)
            ContentX = goal;
        else if (left > accuracy)
            return;
        indexTarget = null;
        RecordTargetPos();
    }
}
