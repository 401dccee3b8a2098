namespace uiext;

/// <summary>A snapping scroll view that takes drags from its controls too, and may be dragged during the tutorial guide.</summary>
[LuaVisible("ScrollRectEx2"), Authored]
public sealed class ScrollRectEx2 : SnappingScrollView
{
    /// <summary>
    /// The values of <see cref="SnappingScrollView.DragChildPos"/>, under the name by which scripts reach them from here.
    /// </summary>
    [LuaVisible("ScrollRectEx2.DragChildPos")]
    public enum ScriptDragChildPos
    {
        None = DragChildPos.None,
        Center = DragChildPos.Center,
        Left = DragChildPos.Left,
        Right = DragChildPos.Right,
    }

    /// <summary>Whether drags work while the guide runs.</summary>
    public bool DoDray;

    protected override bool IsLockedByGuide => base.IsLockedByGuide && !DoDray;
}
