namespace Engine;

public enum InputContent
{
    Standard,
    Integer,
    Password,
}

/// <summary>
/// A text that people type, with input methods, selection and clipboard. The text component shows the part around the caret.
/// </summary>
public partial class InputField : Selectable, IBeginDragHandler, IDragHandler, IEndDragHandler, IPointerClickHandler, ISubmitHandler
{
    [Authored]
    public Text? TextComponent
    {
        get;
        set
        {
            field = value;
            ShowText();
        }
    }

    /// <summary>The graphic that is shown while there is no text.</summary>
    [Authored]
    public Graphic? Placeholder
    {
        get;
        set
        {
            field = value;
            ShowText();
        }
    }

    [Authored]
    public string Text
    {
        get => content;
        set => SetText(value ?? "");
    }

    /// <summary>The greatest number of characters; 0 means no limit.</summary>
    [Authored]
    public int CharacterLimit { get; set; }

    [Authored]
    public bool MultiLine { get; set; }

    [Authored]
    public InputContent ContentType
    {
        get;
        set
        {
            field = value;
            ShowText();
        }
    }

    [Authored]
    public bool ReadOnly { get; set; }

    [Authored]
    public Signal<string> OnValueChanged { get; } = new();

    /// <summary>Raised when editing ends: by Return in a single line, by Escape, or because the focus went elsewhere.</summary>
    [Authored]
    public Signal<string> OnEndEdit { get; } = new();

    /// <summary>Raised only by Return in a single line, after <see cref="OnEndEdit"/>.</summary>
    [Authored]
    public Signal OnReturn { get; } = new();
    public bool IsFocused { get; private set; }
    public int CaretPosition
    {
        get => caret;
        set => MoveCaret(value, false);
    }

    /// <summary>The other end of the selection; equal to the caret when nothing is selected.</summary>
    public int SelectionAnchor
    {
        get => anchor;
        set
        {
            anchor = CharacterStart(content, value);
            ShowText();
        }
    }

    public void Activate()
    {
        if (IsFocused || !IsActive || !IsInteractable)
            return;
        IsFocused = true;
        before = content;
        if (EventSystem.Current is { } events)
            events.Selected = GameObject;
        TextInput.Start();
        ShowText();
    }

    public void Deactivate()
    {
        if (!IsFocused)
            return;
        IsFocused = false;
        TextInput.Stop();
        anchor = caret;
        ShowText();
        OnEndEdit.Raise(content);
    }

    public void SelectAll()
    {
        anchor = 0;
        MoveCaret(content.Length, true);
    }

    public override void OnPointerDown(PointerEventData e)
    {
        base.OnPointerDown(e);
        if (e.Button != MouseButton.Left || !IsInteractable)
            return;
        Activate();
        MoveCaret(CaretAt(e), TextInput.IsShiftHeld);
        if (e.ClickCount == 2)
            SelectAll();
    }

    public override void OnSelect(PointerEventData e) => Activate();

    public override void OnDeselect(PointerEventData e) => Deactivate();

    public virtual void OnPointerClick(PointerEventData e) { }

    public virtual void OnSubmit(PointerEventData e) => Activate();

    public virtual void OnBeginDrag(PointerEventData e) { }

    public virtual void OnDrag(PointerEventData e)
    {
        if (IsFocused && e.Button == MouseButton.Left)
            MoveCaret(CaretAt(e), true);
    }

    public virtual void OnEndDrag(PointerEventData e) { }

    protected override void OnStart() => ShowText();

    protected override void OnDisabled()
    {
        Deactivate();
        base.OnDisabled();
    }

    protected override void OnUpdate()
    {
        if (TextComponent != null && TextComponent.Rect.Size != room)
            ShowText();
        if (!IsFocused)
            return;
        // no foreach: a stroke may end the editing, which clears the list, and a listener may then focus the field again
        for (int i = 0; i < TextInput.Strokes.Count; i++)
        {
            Press(TextInput.Strokes[i]);
            if (!IsFocused)
                return;
        }
        if (TextInput.Typed.Length > 0)
            Insert(TextInput.Typed);
        if (TextInput.Composition != composition)
            ShowText();
        cursor?.Blink();
    }

    const int LongestLine = 2000;
    string content = "";
    string before = "";
    string composition = "";
    int caret;

    /// <summary>Whether the caret stands at the end of a wrapped line, not at the start of the next one.</summary>
    bool endsLine;
    int anchor;

    /// <summary>The label's size when its text was last chosen.</summary>
    Vector2 room;

    /// <summary>First character that the text component shows.</summary>
    int first;
    InputCursor? cursor;

    /// <summary>The text with its characters hidden if it is a password.</summary>
    string Masked => ContentType == InputContent.Password ? new string('*', content.Length) : content;

    /// <summary>The caret's place under a pointer, which may also be above or below the lines that are shown.</summary>
    CaretPlace CaretAt(PointerEventData e)
    {
        if (TextComponent == null || !TextComponent.Rect.ScreenPointToLocal(e.Position, e.PressCamera, out var local))
            return new(caret, endsLine);
        TextComponent.UpdateLayout();
        var view = TextComponent.Layout;
        if (!MultiLine || view.LineCount == 0)
            return new(first + view.CaretAt(local).Index);
        bool isBelow = local.Y < TextComponent.Rect.Rect.Y;
        if (!isBelow)
            local.Y = Math.Max(local.Y, view.TopOf(view.LineCount - 1) - 1); // the rest below the last line belongs to it
        var whole = TextComponent.LayOut(Masked);
        local.Y += whole.TopOf(whole.LineOf(new(first))) - view.TopOf(0);
        return whole.CaretAt(local);
    }

    void MoveCaret(int to, bool select) => MoveCaret(new CaretPlace(to), select);

    void MoveCaret(CaretPlace to, bool select)
    {
        caret = CharacterStart(content, to.Index);
        endsLine = to.EndsLine;
        if (!select)
            anchor = caret;
        ShowText();
    }

    /// <summary>Puts the part around the caret into the text component, and the cursor over it.</summary>
    void ShowText()
    {
        if (!IsInWorld)
            return;
        composition = IsFocused ? TextInput.Composition : "";
        if (Placeholder != null)
            Placeholder.Enabled = content.Length == 0 && composition.Length == 0;
        if (TextComponent == null)
            return;
        TextComponent.RichText = false;
        TextComponent.HorizontalOverflow = MultiLine ? HorizontalOverflow.Wrap : HorizontalOverflow.Overflow;
        room = TextComponent.Rect.Size;
        string shown = Masked;
        if (composition.Length > 0)
            shown = shown.Insert(caret, composition);
        int end = caret + composition.Length;
        if (MultiLine)
            TextComponent.text = LinesAround(shown, new(end, endsLine));
        else
        {
            first = FirstOfLine(shown, caret, end);
            TextComponent.text = shown[first..LastThatFits(shown)];
        }
        ShowCursor(end);
    }

    /// <summary>Measures a part of the text, but no more of it than any field could show in a line.</summary>
    float WidthOf(string text, int from, int to) => TextComponent!.Measure(text[from..Math.Min(to, from + LongestLine)]).X;

    /// <summary>
    /// Returns the first character to show of a single line, scrolling only as far as the caret and the composed text need.
    /// </summary>
    int FirstOfLine(string shown, int start, int at)
    {
        int from = FirstThatFits(shown, 0, Math.Min(first, start), shown.Length);
        if (from < at)
            from = FirstThatFits(shown, from, at, at);
        return from > 0 && from < shown.Length && char.IsLowSurrogate(shown[from]) ? from + 1 : from;
    }

    /// <summary>Returns the first character, of those from low to high, from which the text fits as far as "to"; else high.</summary>
    int FirstThatFits(string shown, int low, int high, int to)
    {
        while (low < high)
        {
            int middle = (low + high) / 2;
            if (WidthOf(shown, middle, to) <= room.X)
                high = middle;
            else
                low = middle + 1;
        }
        return high;
    }

    int LastThatFits(string shown)
    {
        int to = shown.Length;
        if (WidthOf(shown, first, to) <= room.X)
            return to;
        int low = first;
        int high = to;
        while (low < high)
        {
            int middle = (low + high + 1) / 2;
            if (WidthOf(shown, first, middle) <= room.X)
                low = middle;
            else
                high = middle - 1;
        }
        return Math.Max(low, Math.Min(to, first + 1));
    }

    /// <summary>
    /// Returns the lines to show, as many as fit, and sets <see cref="first"/>. They scroll only as far as the caret's line needs.
    /// </summary>
    string LinesAround(string shown, CaretPlace at)
    {
        var layout = TextComponent!.LayOut(shown);
        var lines = layout.Lines;
        int caretLine = layout.LineOf(at);
        int top = Math.Min(layout.LineOf(new(first)), caretLine);
        while (top < caretLine && !Fit(top, caretLine))
            top++;
        while (top > 0 && Fit(top - 1, lines.Count - 1))
            top--;
        int next = Math.Max(top, caretLine) + 1;
        while (next < lines.Count && Fit(top, next))
            next++;
        first = top == 0 ? 0 : layout.StartOf(top);
        if (next >= lines.Count)
            return shown[first..];
        int end = layout.StartOf(next);
        return shown[first..(shown[end - 1] == '\n' ? end - 1 : end)];

        bool Fit(int from, int to) => lines[to].Bottom - lines[from].Top <= room.Y + 0.01f;
    }

    void ShowCursor(int at)
    {
        if (!IsFocused)
        {
            if (cursor != null)
                cursor.GameObject.SetActive(false);
            return;
        }
        if (cursor == null)
        {
            var element = GameObject.NewElement("Input Cursor", TextComponent!.Transform);
            element.Layer = GameObject.Layer;
            cursor = element.AddComponent<InputCursor>();
            cursor.Label = TextComponent;
        }
        cursor.Rect.Set(Vector2.Zero, Vector2.One, TextComponent!.Rect.Pivot, default, default);
        cursor.GameObject.SetActive(true);
        var (from, to) = (Math.Min(caret, anchor), Math.Max(caret, anchor));
        cursor.Show(new(at - first, endsLine), composition.Length > 0 ? default : (from - first, to - first), (caret - first, at - first));
    }
}

/// <summary>Caret, selection and the line below what an input method composes, over the text of a field.</summary>
sealed class InputCursor : Graphic
{
    const float BlinkSeconds = 0.5f;
    const float Width = 1.5f;
    static readonly Color selectionColor = new(0.3f, 0.55f, 0.95f, 0.4f);
    static readonly List<Rect> boxes = [];

    public Text? Label;
    CaretPlace caret;
    (int From, int To) selected;
    (int From, int To) composed;
    float since;
    bool visible = true;

    public void Show(CaretPlace caret, (int, int) selected, (int, int) composed)
    {
        this.caret = caret;
        this.selected = selected;
        this.composed = composed;
        since = Time.UnscaledNow;
        visible = true;
        RaycastTarget = false;
        MarkVerticesDirty();
    }

    public void Blink()
    {
        bool on = (int)((Time.UnscaledNow - since) / BlinkSeconds) % 2 == 0;
        if (on == visible)
            return;
        visible = on;
        MarkVerticesDirty();
    }

    protected override void PopulateMesh(UiMesh mesh)
    {
        if (Label == null)
            return;
        var layout = Label.Layout;
        Add(mesh, layout, selected, selectionColor, 1);
        Add(mesh, layout, composed, Label.Color, 0.06f);
        if (!visible)
            return;
        var box = layout.CaretBox(caret);
        TextInput.Area = OnScreen(box);
        mesh.AddQuad(box with { X = box.X - Width / 2, Width = Width }, default, Label.Color);
    }

    static void Add(UiMesh mesh, TextLayout layout, (int From, int To) range, Color color, float height)
    {
        if (range.From >= range.To)
            return;
        layout.GetBoxes(range.From, range.To, boxes);
        foreach (var box in boxes)
            mesh.AddQuad(box with { Height = box.Height * height }, default, color);
    }

    Rect OnScreen(Rect box)
    {
        var camera = Canvas?.Root.EventCamera;
        Vector3 low = Transform.TransformPoint(new(box.X, box.Y, 0));
        Vector3 high = Transform.TransformPoint(new(box.XMax, box.YMax, 0));
        if (camera != null)
            (low, high) = (camera.WorldToScreen(low), camera.WorldToScreen(high));
        return new(low.X, low.Y, high.X - low.X, high.Y - low.Y);
    }
}
