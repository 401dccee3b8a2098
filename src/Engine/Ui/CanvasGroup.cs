namespace Engine;

/// <summary>Fades all elements below it, and switches their input on or off.</summary>
public sealed class CanvasGroup : Component
{
    /// <summary>The opacity of the elements below. Alpha never stops hits: an element at 0.0009 is invisible and still hit.</summary>
    [Authored]
    public float Alpha { get; set; } = 1;

    [Authored]
    public bool Interactable
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                if (IsActive)
                    Selectable.RefreshBelow(Transform);
            }
        }
    } = true;

    [Authored]
    public bool BlocksRaycasts { get; set; } = true;

    protected override void OnEnabled() => Switched();

    protected override void OnDisabled() => Switched();

    void Switched()
    {
        Transform.MarkTreeChanged();
        if (!Interactable)
            Selectable.RefreshBelow(Transform);
    }

    /// <summary>Whether the test holds for every active group on the object and above it.</summary>
    internal static bool Allows(Transform? t, Func<CanvasGroup, bool> answer)
    {
        for (; t is not null; t = t.Parent)
            foreach (var c in t.GameObject.Components)
                if (c is CanvasGroup { IsActive: true } group && !answer(group))
                    return false;
        return true;
    }
}
