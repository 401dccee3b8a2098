/*
 * Keeps an on/off state that clicks and submits flip, and shows it by tinting a mark. Each change
 * goes through Set, which asks the group for permission, switches the others off, and then shows
 * and reports the new state. The toggle is a member of its group only while active, joining and
 * leaving as it is enabled and disabled.
 */
namespace Engine;

public class Toggle : Selectable, IPointerClickHandler, ISubmitHandler
{
    /// <summary>Whether the toggle is on. A change raises <see cref="OnValueChanged"/> at once.</summary>
    [Authored]
    public bool IsOn
    {
        get => isOn;
        set => Set(value, true);
    }

    /// <summary>The mark that is shown while the toggle is on.</summary>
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
            // Leaves the old group while the field still refers to it.
            if (field != null)
                field.Leave(this);
            field = value;
            // An inactive toggle joins later, in OnEnabled.
            if (value != null && IsActive)
                value.Join(this);
        }
    }

    [Authored]
    public Signal<bool> OnValueChanged { get; } = new();

    public void SetSilently(bool on) => Set(on, false);

    public virtual void OnPointerClick(PointerEventData e)
    {
        if (e.Button == MouseButton.Left)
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
        // Refuses to switch off the last toggle that is on, unless the group allows that.
        if (!on && group is { AllowSwitchOff: false } && !group.HasOnBeside(this))
            return;
        // Must precede switching the others off: they ask the group whether another toggle is on,
        // and would refuse if this one were not yet.
        isOn = on;
        if (on)
            group?.SwitchOthersOff(this, tell);
        ShowMark();
        if (tell && IsInWorld)
            OnValueChanged.Raise(on);
    }

    void ShowMark()
    {
        // The mark is hidden by a clear tint alone, so its own colour and active state stay
        // untouched.
        if (Graphic != null)
            Graphic.Tint = isOn ? Color.White : Color.Clear;
    }
}
