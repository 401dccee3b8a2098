namespace uiext;

/// <summary>Turns the release of a drag that began on a control of a scroll view into that control's click.</summary>
static class SelectedControl
{
    /// <summary>Returns true when a control is selected. The control gets its click when the pointer is still over it.</summary>
    public static bool TakesRelease(PointerEventData e)
    {
        if (EventSystem.Current?.Selected is not { } selected)
            return false;
        if (selected == e.PointerEnter)
            EventSystem.Execute<IPointerClickHandler>(selected, e, static (handler, e) => handler.OnPointerClick(e));
        return true;
    }
}
