/*
 * Keeps whether a control is pressed and combines it with interactability into one state, which
 * Refresh shows by tint, sprite or animator trigger. Pointer events, enabling, a new parent and
 * most property setters lead to Refresh. Interactability also depends on the canvas groups above,
 * which is computed at each read, so a change there becomes visible only when Refresh runs again;
 * RefreshBelow does that for a whole subtree. A left press also selects the control in the event
 * system, and switching it off or disabling it gives that selection up.
 */
namespace Engine;

public enum ButtonTransition
{
    None,
    ColorTint,
    SpriteSwap,
    Animation,
}

/// <summary>Base of controls that can be pressed, selected and switched off.</summary>
public abstract class Selectable
    : Component,
        IPointerDownHandler,
        IPointerUpHandler,
        IPointerEnterHandler,
        IPointerExitHandler,
        ISelectHandler,
        IDeselectHandler
{
    [Authored]
    public bool Interactable
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            if (!value)
                GiveUpSelection();
            Refresh();
        }
    } = true;

    /// <summary>Whether the control and all canvas groups above it are interactable.</summary>
    public bool IsInteractable => Interactable && CanvasGroup.Allows(Transform, static g => g.Interactable);

    /// <summary>The graphic that shows the control's state; by default the graphic on the same object.</summary>
    [Authored]
    public Graphic? TargetGraphic
    {
        // Looked up at each read while none is assigned, so the result may be null and Refresh
        // then skips the tint or sprite.
        get => field != null ? field : GetComponent<Graphic>();
        set
        {
            field = value;
            Refresh();
        }
    }

    [Authored]
    public ButtonTransition Transition
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    } = ButtonTransition.ColorTint;

    [Authored]
    public Color NormalColor
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    } = Color.White;

    [Authored]
    public Color PressedColor
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    } = new(0.78f, 0.78f, 0.78f);

    [Authored]
    public Color DisabledColor
    {
        get;
        set
        {
            field = value;
            Refresh();
        }
    } = new(0.78f, 0.78f, 0.78f, 0.5f);

    [Authored]
    public Sprite? PressedSprite { get; set; }

    [Authored]
    public Sprite? DisabledSprite { get; set; }

    public virtual void OnPointerDown(PointerEventData e)
    {
        if (e.Button != MouseButton.Left)
            return;
        if (IsInteractable && EventSystem.Current is { } events)
            events.Selected = GameObject;
        // Set even when the control is not interactable, because Refresh ranks Disabled above
        // Pressed.
        pressed = true;
        Refresh();
    }

    public virtual void OnPointerUp(PointerEventData e)
    {
        if (e.Button != MouseButton.Left)
            return;
        pressed = false;
        Refresh();
    }

    public virtual void OnPointerEnter(PointerEventData e) { }

    public virtual void OnPointerExit(PointerEventData e) { }

    public virtual void OnSelect(PointerEventData e) { }

    public virtual void OnDeselect(PointerEventData e) { }

    /// <summary>
    /// Whether the control is in the world. False while a template is read or copied: values filled in then raise no events.
    /// </summary>
    private protected bool IsInWorld => GameObject is { InWorld: true };

    protected override void OnEnabled()
    {
        // Starts unpressed, so a press from before the control was disabled cannot leave it
        // looking held down.
        pressed = false;
        Refresh();
    }

    protected override void OnDisabled()
    {
        pressed = false;
        GiveUpSelection();
    }

    /// <summary>
    /// A new parent can bring other canvas groups and so change IsInteractable without any setter
    /// being called.
    /// </summary>
    protected override void OnParentChanged() => Refresh();

    /// <summary>Shows the state that the control is in.</summary>
    protected virtual void Refresh()
    {
        // An inactive control keeps its old look and its old "shown"; OnEnabled catches up.
        if (!IsActive)
            return;
        var state =
            !IsInteractable ? State.Disabled
            : pressed ? State.Pressed
            : State.Normal;
        switch (Transition)
        {
            case ButtonTransition.ColorTint when TargetGraphic is { } graphic:
                graphic.Tint = state switch
                {
                    State.Disabled => DisabledColor,
                    State.Pressed => PressedColor,
                    _ => NormalColor,
                };
                break;
            case ButtonTransition.SpriteSwap when TargetGraphic is Image image:
                // Normal assigns null, which takes away the override left by a press or by the
                // disabled state.
                image.OverrideSprite = state switch
                {
                    State.Disabled => DisabledSprite,
                    State.Pressed => PressedSprite,
                    _ => null,
                };
                break;
            // Refresh also runs when nothing but a colour changed, so the trigger is sent only for
            // a new state. As "shown" starts as Normal, a control that is first shown in that
            // state sends none.
            case ButtonTransition.Animation when state != shown && GetComponent<Animator>() is { } animator:
                animator.SetTrigger(state.ToString());
                break;
        }
        shown = state;
    }

    internal static void RefreshBelow(Transform t)
    {
        // The list is borrowed and goes back after the loop, so nothing may keep it.
        var controls = Scratch<Selectable>.Rent();
        t.GameObject.GetComponentsInChildren(controls);
        foreach (var control in controls)
            control.Refresh();
        Scratch<Selectable>.Return(controls);
    }

    /// <summary>
    /// The names double as animator triggers through ToString, so renaming one changes the trigger
    /// that is sent. Normal must stay the zero value, from which "shown" starts.
    /// </summary>
    enum State
    {
        Normal,
        Pressed,
        Disabled,
    }

    State shown;
    bool pressed;

    void GiveUpSelection()
    {
        // Clears the selection only if this object holds it; otherwise disabling one control would
        // deselect another. Interactable may be set before there is a GameObject, hence the null
        // check.
        if (GameObject is not null && EventSystem.Current is { } events && ReferenceEquals(events.Selected, GameObject))
            events.Selected = null;
    }
}
