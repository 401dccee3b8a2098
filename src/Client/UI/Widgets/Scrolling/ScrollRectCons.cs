namespace uiext;

/// <summary>Sits on the object of a nested scroll view, and hands drags along the other axis to the given outer scroll view.</summary>
[LuaVisible("ScrollRectCons")]
public sealed class ScrollRectCons : Component, IBeginDragHandler, IDragHandler, IEndDragHandler
{
    [Authored]
    public ScrollView? ParentScrollRect;

    ScrollView? own;
    bool scrollVerticalBol;

    /// <summary>Whether the running drag was handed to the outer view.</summary>
    bool scrollOther;

    public void Init(ScrollView parent)
    {
        ParentScrollRect = parent;
        own = GetComponent<ScrollView>();
        if (own == null)
            return;
        scrollVerticalBol = own.Vertical;
        own.HandsOverCrossDrags = false; // else the outer view would get the drag twice
    }

    public void OnBeginDrag(PointerEventData e)
    {
        var way = Vector2.Abs(e.Position - e.PressPosition);
        bool crosses = scrollVerticalBol ? way.X > way.Y : way.X < way.Y;
        if (!crosses || own == null || ParentScrollRect == null)
            return;
        scrollOther = true;
        own.Enabled = false;
        ParentScrollRect.OnBeginDrag(e);
    }

    public void OnDrag(PointerEventData e)
    {
        if (scrollOther)
            ParentScrollRect?.OnDrag(e);
    }

    public void OnEndDrag(PointerEventData e)
    {
        if (TakeBack())
            ParentScrollRect?.OnEndDrag(e);
    }

    protected override void OnCreated()
    {
        if (ParentScrollRect != null)
            Init(ParentScrollRect);
    }

    /// <summary>Ends a handed-over drag: a view that is hidden during a drag never hears of its end.</summary>
    protected override void OnDisabled() => TakeBack();

    /// <summary>Gives the drags back to the inner view. Returns true when a drag had been handed over.</summary>
    bool TakeBack()
    {
        if (!scrollOther)
            return false;
        scrollOther = false;
        own?.Enabled = true;
        return true;
    }
}
