/*
 * Declares the interactive UI controls: their settings, the signals they expose and the pointer
 * and submit handlers they implement. The controls that can be pressed derive from Selectable,
 * which carries the enabled switch and the looks of the normal, pressed and disabled states;
 * ToggleGroup and ScrollView are plain components. Settings are auto-properties that store what
 * they are given, while the methods and the computed properties throw NotImplementedException. The
 * signals have no setter, so listeners attach to the one instance made with the control.
 */
namespace Engine;

/// <summary>
/// None is the zero value, yet a Selectable starts with ColorTint, so a control without a
/// transition must be set to None explicitly.
/// </summary>
public enum ButtonTransition { None, ColorTint, SpriteSwap, Animation }

/// <summary>Base of controls that can be pressed, selected and switched off.</summary>
public abstract class Selectable : Component, IPointerDownHandler, IPointerUpHandler, IPointerEnterHandler, IPointerExitHandler, ISelectHandler, IDeselectHandler
{
    /// <summary>
    /// The control's own switch only. Button and Dropdown ask IsInteractable before they act, so
    /// true here is not enough when a group above is switched off.
    /// </summary>
    [Authored] public bool Interactable { get; set; } = true;
    /// <summary>Groups above included.</summary>
    public bool IsInteractable => throw new NotImplementedException();
    /// <summary>
    /// May be null, so code that changes the look has to check it first.
    /// </summary>
    [Authored] public Graphic? TargetGraphic { get; set; }
    [Authored] public ButtonTransition Transition { get; set; } = ButtonTransition.ColorTint;
    [Authored] public Color NormalColor { get; set; } = Color.White;
    [Authored] public Color PressedColor { get; set; } = new(0.78f, 0.78f, 0.78f);
    /// <summary>
    /// The same grey as PressedColor; only the fourth component, 0.5, tells the two apart.
    /// </summary>
    [Authored] public Color DisabledColor { get; set; } = new(0.78f, 0.78f, 0.78f, 0.5f);
    /// <summary>
    /// Both sprites start as null, so choosing SpriteSwap alone supplies no picture for either
    /// state.
    /// </summary>
    [Authored] public Sprite? PressedSprite { get; set; }
    [Authored] public Sprite? DisabledSprite { get; set; }
    public virtual void OnPointerDown(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnPointerUp(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnPointerEnter(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnPointerExit(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnSelect(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnDeselect(PointerEventData e) => throw new NotImplementedException();
}

public class Button : Selectable, IPointerClickHandler, ISubmitHandler
{
    /// <summary>
    /// Carries no argument. Dropdown adds its Hide here on the button that covers the screen, so a
    /// click outside closes the list.
    /// </summary>
    [Authored] public Signal OnClick { get; } = new();
    public virtual void OnPointerClick(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnSubmit(PointerEventData e) => throw new NotImplementedException();
}

public class Toggle : Selectable, IPointerClickHandler, ISubmitHandler
{
    /// <summary>Raises the event at once.</summary>
    [Authored] public bool IsOn { get; set; }
    /// <summary>Shown while on.</summary>
    [Authored] public Graphic? Graphic { get; set; }
    /// <summary>
    /// The toggle points to its group, and this is the settable side of the link:
    /// ToggleGroup.Toggles is read-only. Null leaves the toggle on its own.
    /// </summary>
    [Authored] public ToggleGroup? Group { get; set; }
    /// <summary>
    /// The list items of a Dropdown listen here and ignore the argument, so a raise with false
    /// chooses the item just as one with true does.
    /// </summary>
    [Authored] public Signal<bool> OnValueChanged { get; } = new();
    /// <summary>
    /// Dropdown.Fill marks the chosen item with this, before it adds its listener; setting IsOn
    /// would raise the event.
    /// </summary>
    public void SetSilently(bool on) => throw new NotImplementedException();
    public virtual void OnPointerClick(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnSubmit(PointerEventData e) => throw new NotImplementedException();
}

/// <summary>At most one of its toggles is on; the old one reports off before the new one reports on.</summary>
public class ToggleGroup : Component
{
    /// <summary>
    /// False unless set, as it has no initial value.
    /// </summary>
    [Authored] public bool AllowSwitchOff { get; set; }
    public IReadOnlyList<Toggle> Toggles => throw new NotImplementedException();
    /// <summary>
    /// A single toggle is enough as the result because at most one is on; null stands for none.
    /// </summary>
    public Toggle? Active => throw new NotImplementedException();
    public void SetAllOff() => throw new NotImplementedException();
}

/// <summary>
/// Shared by Slider and Scrollbar. LeftToRight is the zero value and so the direction of both until
/// another is set.
/// </summary>
public enum SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

public class Slider : Selectable, IPotentialDragHandler, IDragHandler
{
    /// <summary>
    /// Fill and handle are separate and both may be null, so neither can be taken for granted.
    /// </summary>
    [Authored] public RectTransform? FillRect { get; set; }
    [Authored] public RectTransform? HandleRect { get; set; }
    [Authored] public SliderDirection Direction { get; set; }
    /// <summary>
    /// Starts at 0, which with the 1 of MaxValue gives an untouched slider the range 0 to 1.
    /// </summary>
    [Authored] public float MinValue { get; set; }
    [Authored] public float MaxValue { get; set; } = 1;
    [Authored] public bool WholeNumbers { get; set; }
    [Authored] public float Value { get; set; }
    [Authored] public Signal<float> OnValueChanged { get; } = new();
    public void SetSilently(float value) => throw new NotImplementedException();
    public virtual void OnPotentialDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnDrag(PointerEventData e) => throw new NotImplementedException();
}

/// <summary>
/// Unlike Slider, this also handles the begin of a drag, so a subclass has one more step to
/// override.
/// </summary>
public class Scrollbar : Selectable, IPotentialDragHandler, IBeginDragHandler, IDragHandler
{
    [Authored] public RectTransform? HandleRect { get; set; }
    [Authored] public SliderDirection Direction { get; set; }
    [Authored] public float Value { get; set; }
    /// <summary>Part of the bar that the handle takes.</summary>
    [Authored] public float Size { get; set; } = 0.2f;
    [Authored] public Signal<float> OnValueChanged { get; } = new();
    public virtual void OnPotentialDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnBeginDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnDrag(PointerEventData e) => throw new NotImplementedException();
}

/// <summary>
/// As a record it is compared by content: two options with equal text and image are equal, so a
/// search in the list finds the first of them. The properties are init-only; to change an option,
/// put a new one in its place.
/// </summary>
public sealed record DropdownOption(string Text, Sprite? Image = null);

/// <summary>The open list is "Dropdown List/Viewport/Content": child 0 is the item template, then one toggle an item.</summary>
public class Dropdown : Selectable, IPointerClickHandler, ISubmitHandler
{
    [Authored] public RectTransform? Template { get; set; }
    [Authored] public Text? CaptionText { get; set; }
    [Authored] public Image? CaptionImage { get; set; }
    /// <summary>
    /// A plain list reports no changes, so the caption needs a call of RefreshShownValue after an
    /// edit.
    /// </summary>
    public List<DropdownOption> Options { get; } = [];
    /// <summary>
    /// An index into Options, not an option itself: 0 is the first. Inserting or removing entries
    /// before it makes the same number mean another option.
    /// </summary>
    [Authored] public int Value { get; set; }
    [Authored] public Signal<int> OnValueChanged { get; } = new();
    public bool IsOpen => throw new NotImplementedException();
    /// <summary>After the options were changed.</summary>
    public void RefreshShownValue() => throw new NotImplementedException();
    public virtual void Show() => throw new NotImplementedException();
    public virtual void Hide() => throw new NotImplementedException();
    public virtual void OnPointerClick(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnSubmit(PointerEventData e) => throw new NotImplementedException();
}

/// <summary>
/// Standard is the zero value. In the editing code Integer lets through only ASCII digits and a
/// leading minus, and Password keeps the selection from being copied to the clipboard.
/// </summary>
public enum InputContent { Standard, Integer, Password }

public class InputField : Selectable, IBeginDragHandler, IDragHandler, IEndDragHandler, IPointerClickHandler, ISubmitHandler
{
    [Authored] public Text? TextComponent { get; set; }
    [Authored] public Graphic? Placeholder { get; set; }
    [Authored] public string Text { get; set; } = "";
    /// <summary>
    /// Zero, the initial value, means no limit, as editing applies only limits above zero. The
    /// count is in UTF-16 units, so a character made of a surrogate pair uses up two.
    /// </summary>
    [Authored] public int CharacterLimit { get; set; }
    /// <summary>
    /// Also decides what Return does: a line break when true, the end of editing when false.
    /// </summary>
    [Authored] public bool MultiLine { get; set; }
    [Authored] public InputContent ContentType { get; set; }
    /// <summary>
    /// Blocks inserting and erasing, while moving the caret and copying still work.
    /// </summary>
    [Authored] public bool ReadOnly { get; set; }
    [Authored] public Signal<string> OnValueChanged { get; } = new();
    [Authored] public Signal<string> OnEndEdit { get; } = new();
    public bool IsFocused => throw new NotImplementedException();
    public int CaretPosition { get; set; }
    public int SelectionAnchor { get; set; }
    public void Activate() => throw new NotImplementedException();
    public void Deactivate() => throw new NotImplementedException();
    public void SelectAll() => throw new NotImplementedException();
    public virtual void OnBeginDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnEndDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnPointerClick(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnSubmit(PointerEventData e) => throw new NotImplementedException();
}

/// <summary>
/// Unrestricted is the zero value, but a ScrollView starts with Elastic.
/// </summary>
public enum ScrollMovement { Unrestricted, Elastic, Clamped }

/// <summary>Moves its content by drags and the wheel. Game widgets override its steps.</summary>
public class ScrollView : Component, IPotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler, IScrollHandler
{
    [Authored] public RectTransform? Content { get; set; }
    [Authored] public RectTransform? Viewport { get; set; }
    /// <summary>
    /// Both axes start switched on, so a list that scrolls one way has to turn the other off.
    /// </summary>
    [Authored] public bool Horizontal { get; set; } = true;
    [Authored] public bool Vertical { get; set; } = true;
    [Authored] public ScrollMovement Movement { get; set; } = ScrollMovement.Elastic;
    [Authored] public float Elasticity { get; set; } = 0.1f;
    [Authored] public bool Inertia { get; set; } = true;
    [Authored] public float DecelerationRate { get; set; } = 0.135f;
    [Authored] public float ScrollSensitivity { get; set; } = 1;
    /// <summary>
    /// The bars are optional; either may be null.
    /// </summary>
    [Authored] public Scrollbar? HorizontalScrollbar { get; set; }
    [Authored] public Scrollbar? VerticalScrollbar { get; set; }
    /// <summary>Whenever the content moves, whatever moved it.</summary>
    [Authored] public Signal<Vector2> OnValueChanged { get; } = new();
    public Vector2 Velocity { get; set; }
    /// <summary>1 is the top and the right end.</summary>
    public Vector2 NormalizedPosition { get; set; }
    public float HorizontalNormalizedPosition { get; set; }
    public float VerticalNormalizedPosition { get; set; }
    public virtual void StopMovement() => throw new NotImplementedException();
    public virtual void OnPotentialDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnBeginDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnEndDrag(PointerEventData e) => throw new NotImplementedException();
    public virtual void OnScroll(PointerEventData e) => throw new NotImplementedException();
    /// <summary>
    /// This and SetNormalizedPosition are protected: subclasses can override or call them, while
    /// other code has only the public properties.
    /// </summary>
    protected virtual void SetContentAnchoredPosition(Vector2 position) => throw new NotImplementedException();
    /// <summary>
    /// Takes one axis a call, so a change of both needs two calls.
    /// </summary>
    protected virtual void SetNormalizedPosition(float value, RectAxis axis) => throw new NotImplementedException();
}
