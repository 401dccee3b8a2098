using uiext;

/// <summary>A handle that reports its drags to a <see cref="TweenContainer"/>.</summary>
[LuaVisible("TweenButton"), Authored]
public sealed class TweenButton : Component
{
    /// <summary>The path of the page's template.</summary>
    public string? prefab;
    public TweenContainer? container;

    public void Bind(TweenContainer cont)
    {
        container = cont;
        cont.Register(this);
    }

    protected override void OnStart()
    {
        var drags = GameObject.GetOrAdd<DragListener>();
        drags.begincb = e => container?.OnDragBegin(prefab, e);
        drags.dragcb = e => container?.OnDrag(prefab, e);
        drags.endcb = e => container?.OnDragEnd(prefab, e);
    }
}
