/*
 * Lets an object state its own layout sizes, or drop out of its parent's layout. Groups read the
 * values through LayoutUtility, where a negative size leaves the answer to another element.
 * Changed values and lifecycle events queue a rebuild through LayoutRebuilder.
 */
namespace Engine;

public class LayoutElement : Component, ILayoutElement, ILayoutIgnorer
{
    [Authored]
    public bool IgnoreLayout
    {
        get;
        set => Set(ref field, value);
    }

    [Authored]
    public float MinWidth
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float PreferredWidth
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float FlexibleWidth
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float MinHeight
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float PreferredHeight
    {
        get;
        set => Set(ref field, value);
    } = -1;

    [Authored]
    public float FlexibleHeight
    {
        get;
        set => Set(ref field, value);
    } = -1;

    /// <summary>
    /// At 1 it outranks a LayoutGroup's 0 on the same object: MinWidth 50 here beats the group's
    /// 80, while -1 lets the 80 through.
    /// </summary>
    [Authored]
    public int LayoutPriority
    {
        get;
        set => Set(ref field, value);
    } = 1;

    protected internal override bool NeedsRect => true;

    public virtual void CalculateInputHorizontal() { }

    public virtual void CalculateInputVertical() { }

    protected override void OnEnabled() => MarkDirty();

    /// <summary>
    /// Queues without testing IsActive, so the parent group also reacts when this element's sizes
    /// drop out.
    /// </summary>
    protected override void OnDisabled() => MarkDirty();

    protected override void OnParentChanged() => MarkDirty();

    protected override void OnAnimatedProperties() => MarkDirty();

    void Set<T>(ref T field, T value)
    {
        // An equal value returns early, so writing the same size every frame queues nothing.
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        if (IsActive)
            MarkDirty();
    }

    void MarkDirty()
    {
        if (Transform is RectTransform rect)
            LayoutRebuilder.MarkForRebuild(rect);
    }
}
