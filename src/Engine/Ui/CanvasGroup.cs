namespace Engine;

/// <summary>Fades and switches all elements below.</summary>
public sealed class CanvasGroup : Component
{
    /// <summary>Alpha never stops hits: 0.0009 is invisible and still hit.</summary>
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

    /// <summary>Whether every group from here up lets an answer pass.</summary>
    internal static bool Allows(Transform? t, Func<CanvasGroup, bool> answer)
    {
        for (; t is not null; t = t.Parent)
            foreach (var c in t.GameObject.Components)
                if (c is CanvasGroup { IsActive: true } group && !answer(group))
                    return false;
        return true;
    }
}
