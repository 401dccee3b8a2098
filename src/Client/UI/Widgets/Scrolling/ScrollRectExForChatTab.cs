namespace uiext;

/// <summary>
/// The scroll view for a list of chat partners: a sideways swipe over a row shows or hides that row's button.
/// Nothing here uses it; kept for the templates of chat panels, which name it.
/// </summary>
public sealed class ScrollRectExForChatTab : SnappingScrollView
{
    const float SWIPE_HEIGHT = 20;

    protected override void OnReleased(PointerEventData e)
    {
        var swipe = e.Position - e.PressPosition;
        if (Math.Abs(swipe.Y) < SWIPE_HEIGHT && e.Selected?.Transform.Parent is { } row)
            row.GameObject.GetComponent<LuaBehaviour>()?.CallFunction("SetBtnVisible", [swipe.X > 0]);
    }

    /// <summary>Does nothing: this list stays without inertia.</summary>
    protected override void ResumeInertia() { }
}
