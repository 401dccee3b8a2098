namespace Engine;

public class Toggle : Selectable, IPointerClickHandler, ISubmitHandler
{
    /// <summary>Raises the event at once.</summary>
    [Authored]
    public bool IsOn
    {
        get => isOn;
        set => Set(value, true);
    }

    /// <summary>Shown while on.</summary>
    [Authored]
    public Graphic? Graphic
    {
        get;
        set
        {
            field = value;
            ShowMark();
        }
    }

    [Authored]
    public ToggleGroup? Group
    {
        get;
        set
        {
            if (field != null)
                field.Leave(this);
            field = value;
            if (value != null && IsActive)
                value.Join(this);
        }
    }

    [Authored]
    public Signal<bool> OnValueChanged { get; } = new();

    public void SetSilently(bool on) => Set(on, false);

    public virtual void OnPointerClick(PointerEventData e)
    {
        if (e.Button == 0)
            Switch();
    }

    public virtual void OnSubmit(PointerEventData e) => Switch();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (Group != null)
            Group.Join(this);
        ShowMark();
    }

    protected override void OnDisabled()
    {
        if (Group != null)
            Group.Leave(this);
        base.OnDisabled();
    }

    bool isOn;

    void Switch()
    {
        if (IsActive && IsInteractable)
            IsOn = !isOn;
    }

    void Set(bool on, bool tell)
    {
        if (isOn == on)
            return;
        var group = Group != null && Group.IsActive && IsActive ? Group : null;
        if (!on && group is { AllowSwitchOff: false } && !group.HasOnBeside(this))
            return;
        isOn = on;
        if (on)
            group?.SwitchOthersOff(this, tell);
        ShowMark();
        if (tell && IsInWorld)
            OnValueChanged.Raise(on);
    }

    void ShowMark()
    {
        if (Graphic != null)
            Graphic.Tint = isOn ? Color.White : Color.Clear;
    }
}

/// <summary>At most one of its toggles is on; the old one reports off before the new one reports on.</summary>
public class ToggleGroup : Component
{
    /// <summary>Pressing the one that is on switches it off.</summary>
    [Authored]
    public bool AllowSwitchOff { get; set; }

    /// <summary>The active ones.</summary>
    public IReadOnlyList<Toggle> Toggles => toggles;
    public Toggle? Active => toggles.Find(static t => t.IsOn);

    readonly List<Toggle> toggles = [];

    internal void Join(Toggle toggle)
    {
        if (toggles.Contains(toggle))
            return;
        toggles.Add(toggle);
        if (toggle.IsOn)
            SwitchOthersOff(toggle, true);
    }

    internal bool HasOnBeside(Toggle one)
    {
        foreach (var toggle in toggles)
            if (toggle.IsOn && !ReferenceEquals(toggle, one))
                return true;
        return false;
    }

    internal void Leave(Toggle toggle) => toggles.Remove(toggle);

    internal void SwitchOthersOff(Toggle on, bool tell)
    {
        for (int i = 0; i < toggles.Count; i++)
        {
            var other = toggles[i];
            if (ReferenceEquals(other, on) || !other.IsOn)
                continue;
            if (tell)
                other.IsOn = false;
            else
                other.SetSilently(false);
        }
    }
}
