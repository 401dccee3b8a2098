/*
 * Edits the text by keyboard: Press turns a key stroke into a caret move, an edit, a clipboard
 * action or the end of editing. The selection is the span between caret and anchor, in either
 * order, and is empty when they are equal. Erase and paste go through Insert, which replaces that
 * span with what Accepted lets through, while SetText replaces the whole text. Both place the
 * caret before Change stores and shows the text and raises the event.
 */
namespace Engine;

public partial class InputField
{
    void Press(KeyStroke stroke)
    {
        switch (stroke.Key)
        {
            case Key.Left:
                // Without Shift, an arrow key first collapses a selection to its end on that side
                // instead of stepping.
                MoveCaret(HasSelection && !stroke.Shift ? Math.Min(caret, anchor) : Step(-1, stroke.Control), stroke.Shift);
                break;
            case Key.Right:
                MoveCaret(HasSelection && !stroke.Shift ? Math.Max(caret, anchor) : Step(1, stroke.Control), stroke.Shift);
                break;
            case Key.Up or Key.Down when MultiLine:
                MoveCaret(LineBeside(stroke.Key == Key.Up ? 1 : -1), stroke.Shift);
                break;
            case Key.Home:
                // Looks only at the characters before the caret. In "ab\ncd" with the caret at 4
                // it finds the break at 2 and goes to 3; with none found, -1 + 1 gives 0.
                MoveCaret(MultiLine && !stroke.Control ? content.LastIndexOf('\n', Math.Max(0, caret - 1), caret) + 1 : 0, stroke.Shift);
                break;
            case Key.End:
                MoveCaret(
                    MultiLine && !stroke.Control && content.IndexOf('\n', caret) is >= 0 and var end ? end : content.Length,
                    stroke.Shift
                );
                break;
            case Key.Backspace:
                Erase(-1, stroke.Control);
                break;
            case Key.Delete:
                Erase(1, stroke.Control);
                break;
            case Key.Return when MultiLine:
                Insert("\n");
                break;
            case Key.Return:
                // Ends editing first, so listeners of OnReturn find the field already left.
                Finish();
                OnReturn.Raise();
                break;
            case Key.Escape:
                Cancel();
                break;
            case Key.A when stroke.Control:
                SelectAll();
                break;
            case Key.C when stroke.Control:
                Copy();
                break;
            case Key.X when stroke.Control:
                // Copies first, because Insert collapses the selection.
                Copy();
                if (HasSelection)
                    Insert("");
                break;
            case Key.V when stroke.Control:
                Insert(Device.Clipboard);
                break;
        }
    }

    bool HasSelection => caret != anchor;

    /// <summary>Returns the caret position one character, or one word, away; a surrogate pair is one character.</summary>
    int Step(int way, bool word)
    {
        int at = caret;
        // Moves at least once, then on past the middle of a pair or, by word, to the next word
        // start. In "ab cd" a word step left from 5 stops at 3.
        do at = Math.Clamp(at + way, 0, content.Length);
        while (at > 0 && at < content.Length && (char.IsLowSurrogate(content[at]) || (word && !StartsWord(at))));
        return at;
    }

    bool StartsWord(int at) => content[at - 1] == ' ' && content[at] != ' ';

    CaretPlace LineBeside(int up)
    {
        if (TextComponent == null)
            return new(caret, endsLine);
        // Measures the text as shown, then looks one box height above or below the caret's middle.
        var layout = TextComponent.LayOut(Masked);
        var box = layout.CaretBox(new(caret, endsLine));
        return layout.CaretAt(new(box.X, box.Center.Y + box.Height * up));
    }

    void Copy()
    {
        // hidden text stays hidden
        if (HasSelection && ContentType != InputContent.Password)
            Device.Clipboard = content[Math.Min(caret, anchor)..Math.Max(caret, anchor)];
    }

    void Finish()
    {
        // Clears the selected object only if it is this field, so another one keeps its selection.
        if (EventSystem.Current is { } events && ReferenceEquals(events.Selected, GameObject))
            events.Selected = null;
        Deactivate();
    }

    void Cancel()
    {
        if (!ReadOnly)
            Text = before;
        Finish();
    }

    void Erase(int way, bool word)
    {
        if (ReadOnly)
            return;
        // With nothing selected, selects the character or word to erase. At the edge of the text
        // Step stays put, so nothing happens.
        if (!HasSelection)
            anchor = Step(way, word);
        if (HasSelection)
            Insert("");
    }

    /// <summary>Replaces the selection by as much of a text as the field takes.</summary>
    void Insert(string text)
    {
        if (ReadOnly)
            return;
        int from = Math.Min(caret, anchor);
        int to = Math.Max(caret, anchor);
        string rest = content.Remove(from, to - from);
        text = Accepted(text, rest, from);
        // Counts only the accepted characters: "xy" over the "bc" of "abcd" gives "axyd" and caret
        // 3.
        caret = anchor = from + text.Length;
        endsLine = false;
        Change(rest.Insert(from, text));
    }

    string Accepted(string text, string rest, int at)
    {
        var kept = new System.Text.StringBuilder();
        foreach (char c in text.Replace("\r\n", "\n"))
        {
            bool fits =
                ContentType == InputContent.Integer
                    ? char.IsAsciiDigit(c) || (c == '-' && at + kept.Length == 0 && !rest.StartsWith('-'))
                    : (c >= ' ' && c != '\x7f') || (c == '\n' && MultiLine);
            if (fits)
                kept.Append(c);
        }
        string accepted = kept.ToString();
        // The room left may be negative if the text is already too long; CharacterStart then
        // clamps it to 0.
        return CharacterLimit > 0 ? accepted[..CharacterStart(accepted, CharacterLimit - rest.Length)] : accepted;
    }

    /// <summary>Returns a position in a text, or the start of the surrogate pair that it would split: such a pair is one character.</summary>
    static int CharacterStart(string text, int at)
    {
        at = Math.Clamp(at, 0, text.Length);
        return at > 0 && at < text.Length && char.IsLowSurrogate(text[at]) ? at - 1 : at;
    }

    void SetText(string value)
    {
        if (CharacterLimit > 0)
            value = value[..CharacterStart(value, CharacterLimit)];
        // Must run before Change, as it compares with the old text: a caret at the end stays at
        // the end, any other keeps its index as far as the new text reaches.
        caret = anchor = CharacterStart(value, caret == content.Length ? value.Length : caret);
        endsLine = false;
        Change(value);
    }

    void Change(string value)
    {
        bool changed = value != content;
        content = value;
        // Runs even for an unchanged text, since the caret may have moved.
        ShowText();
        if (changed && IsInWorld)
            OnValueChanged.Raise(value);
    }
}
