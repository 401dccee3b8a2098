namespace Engine;

/// <summary>A key that went down or repeats while it is held.</summary>
internal readonly record struct KeyStroke(Key Key, bool Shift, bool Control);

/// <summary>
/// What is typed into the text field that has the focus: finished text, the unfinished one of an input method, and key strokes with
/// their repetitions. The window asks <see cref="IsActive"/> and <see cref="Area"/> to start and place the system's input method.
/// </summary>
internal static class TextInput
{
    static readonly List<KeyStroke> strokes = [];

    /// <summary>Whether a text field has the focus.</summary>
    public static bool IsActive { get; private set; }

    /// <summary>Where the caret stands, in logical pixels: the input method shows its window beside it.</summary>
    public static Rect Area { get; set; }

    /// <summary>Finished text of this frame.</summary>
    public static string Typed { get; private set; } = "";

    /// <summary>What the input method is still composing.</summary>
    public static string Composition { get; private set; } = "";

    /// <summary>The key strokes of this frame in their order. No strokes come while an input method composes.</summary>
    public static IReadOnlyList<KeyStroke> Strokes => strokes;

    public static bool IsShiftHeld => Input.KeyHeld(Key.LeftShift) || Input.KeyHeld(Key.RightShift);

    public static void Start() => IsActive = true;

    public static void Stop()
    {
        IsActive = false;
        NewFrame();
        Composition = "";
    }

    // the methods below are fed by the window's events

    public static void NewFrame()
    {
        Typed = "";
        strokes.Clear();
    }

    public static void AddText(string text)
    {
        if (IsActive)
            Typed += text;
        Composition = "";
    }

    public static void Compose(string text) => Composition = IsActive ? text : "";

    public static void AddStroke(KeyStroke stroke)
    {
        if (IsActive)
            strokes.Add(stroke);
    }
}
