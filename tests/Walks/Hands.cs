using System.Collections;
using System.Numerics;
using Engine;

namespace Walks;

/// <summary>The commands that make input. The input takes the same path as the window's own events.</summary>
/// <param name="byFinger">Whether a finger on a touch screen does what the left mouse button does otherwise.</param>
sealed class Hands(bool byFinger)
{
    const float UsualStroke = 0.3f;

    /// <summary>Frames that the game gets to answer an input before the next command.</summary>
    const int Answer = 2;

    static readonly Dictionary<string, int[]> Buttons = new()
    {
        ["right"] = [1],
        ["middle"] = [2],
        ["both"] = [0, 1],
    };

    /// <summary>The fingers that were put down one by one, with their positions.</summary>
    readonly SortedDictionary<int, Vector2> fingers = [];
    Vector2 pointer;
    int[] held = [];

    public static IEnumerable<string> ButtonNames => Buttons.Keys;

    /// <summary>tap PLACE [BUTTON]: presses and releases.</summary>
    public IEnumerator Tap(Command c)
    {
        yield return Press(c);
        yield return Release(c);
    }

    /// <summary>hold PLACE SECONDS [BUTTON]: presses, waits and releases.</summary>
    public IEnumerator Hold(Command c)
    {
        yield return Press(c);
        yield return Patience.Pause(c.Number(1));
        yield return Release(c);
    }

    /// <summary>
    /// drag PLACE by DX,DY|to PLACE [SECONDS] [rest SECONDS] [BUTTON]: without a rest the button is released at full speed.
    /// </summary>
    public IEnumerator Drag(Command c)
    {
        yield return Press(c);
        yield return Move(c with { Words = c.Words[1..] });
        yield return Patience.Pause(c.NumberAfter("rest"));
        yield return Release(c);
    }

    /// <summary>press PLACE [BUTTON]: the button stays down until "release".</summary>
    public IEnumerator Press(Command c)
    {
        if (held.Length > 0)
            throw new WalkFailure("a button is still down");
        held = Buttons.GetValueOrDefault(c.Words[^1], [0]);
        if (IsFinger)
            yield return Places.Await(c[0], found => pointer = found);
        else
            yield return PointAt(c[0]);
        Set(down: true);
        yield return Patience.Frames(Answer);
    }

    /// <summary>move by DX,DY|to PLACE [SECONDS]: right and up are positive.</summary>
    public IEnumerator Move(Command c)
    {
        yield return Follow(
            c,
            pointer,
            at =>
            {
                pointer = at;
                if (IsFinger)
                    PushedInput.Finger(0, at, TouchPhase.Moved);
                else
                    PushedInput.Move(at);
            }
        );
    }

    public IEnumerator Release(Command c)
    {
        Set(down: false);
        held = [];
        yield return Patience.Frames(Answer);
    }

    /// <summary>wheel PLACE NOTCHES: turns the wheel one notch a frame; up is positive.</summary>
    public IEnumerator Wheel(Command c)
    {
        yield return PointAt(c[0]);
        float notches = c.Number(1);
        for (float left = Math.Abs(notches); left > 0; left--)
        {
            PushedInput.Scroll(Math.Sign(notches) * Math.Min(left, 1));
            yield return null;
        }
        yield return Patience.Frames(Answer);
    }

    /// <summary>touch FINGER PLACE: the finger comes down, and stays until it is lifted. Finger 0 also acts as the mouse.</summary>
    public IEnumerator Touch(Command c)
    {
        int finger = (int)c.Number(0);
        yield return Places.Await(c[1], found => fingers[finger] = found);
        PushedInput.Finger(finger, fingers[finger], TouchPhase.Began);
        yield return Patience.Frames(Answer);
    }

    /// <summary>slide FINGER by DX,DY|to PLACE [SECONDS]: moves a finger that is down.</summary>
    public IEnumerator Slide(Command c)
    {
        int finger = (int)c.Number(0);
        if (!fingers.TryGetValue(finger, out var from))
            throw new WalkFailure($"finger {finger} is not down");
        yield return Follow(
            c with
            {
                Words = c.Words[1..],
            },
            from,
            at => PushedInput.Finger(finger, fingers[finger] = at, TouchPhase.Moved)
        );
    }

    /// <summary>Moves each finger that is down by what the function returns for it.</summary>
    public void Shift(Func<int, Vector2> way)
    {
        foreach (int finger in fingers.Keys.ToArray())
            PushedInput.Finger(finger, fingers[finger] += way(finger), TouchPhase.Moved);
    }

    /// <summary>lift [FINGER...]: lifts these fingers, one after another, or all at once.</summary>
    public IEnumerator Lift(Command c)
    {
        bool together = c.Words.Length == 0;
        foreach (int finger in together ? fingers.Keys.ToArray() : c.Words.Select(int.Parse))
        {
            if (!fingers.Remove(finger, out var at))
                throw new WalkFailure($"finger {finger} is not down");
            PushedInput.Finger(finger, at, TouchPhase.Ended);
            yield return Patience.Frames(together ? 0 : Answer);
        }
        yield return Patience.Frames(Answer);
    }

    /// <summary>pinch PLACE FROM TO [SECONDS]: two fingers left and right of the place, so many pixels apart.</summary>
    public IEnumerator Pinch(Command c)
    {
        yield return Places.Await(c[0], found => pointer = found);
        Fingers(c.Number(1), TouchPhase.Began);
        yield return Patience.Frames(Answer);
        yield return Stroke(c.Number(3, UsualStroke), part => Fingers(float.Lerp(c.Number(1), c.Number(2), part), TouchPhase.Moved));
        Fingers(c.Number(2), TouchPhase.Ended);
        yield return Patience.Frames(Answer);
    }

    /// <summary>type PLACE "TEXT": taps the place and types the text.</summary>
    public IEnumerator Type(Command c)
    {
        yield return Tap(c with { Words = [c[0]] });
        PushedInput.Type(c[1]);
        yield return Patience.Frames(Answer);
    }

    /// <summary>key [ctrl+][shift+]NAME [SECONDS]: presses a key, and holds it for that time.</summary>
    public static IEnumerator PressKey(Command c)
    {
        string[] names = c[0].Split('+');
        if (Array.Find(names[..^1], name => name is not ("ctrl" or "shift")) is { } unknown)
            throw new WalkFailure($"only ctrl and shift go with a key, not \"{unknown}\"");
        bool shift = names.Contains("shift");
        bool control = names.Contains("ctrl");
        if (!Enum.TryParse(names[^1], ignoreCase: true, out Key key) || char.IsDigit(names[^1][0]))
            throw new WalkFailure("the keys are " + string.Join(", ", Enum.GetNames<Key>()));
        void Set(bool down)
        {
            if (shift)
                PushedInput.Key(Key.LeftShift, down);
            if (control)
                PushedInput.Key(Key.LeftCtrl, down);
            PushedInput.Key(key, down, shift, control);
        }
        Set(true);
        yield return null;
        yield return Patience.Pause(c.Number(1, 0));
        Set(false);
        yield return Patience.Frames(Answer);
    }

    /// <summary>focus on|off: the window gains or loses the focus.</summary>
    public static IEnumerator Focus(Command c)
    {
        PushedInput.Focus(c[0] == "on");
        yield return Patience.Frames(Answer);
    }

    IEnumerator PointAt(string place)
    {
        yield return Places.Await(place, found => pointer = found);
        PushedInput.Move(pointer);
        yield return null;
        pointer = Places.OnScreen(place) ?? pointer; // it may be moving, as in a panel that still slides in
    }

    bool IsFinger => byFinger && held is [0];

    void Set(bool down)
    {
        if (IsFinger)
            PushedInput.Finger(0, pointer, down ? TouchPhase.Began : TouchPhase.Ended);
        else
            foreach (int button in held)
                PushedInput.Button(pointer, down, button);
    }

    /// <summary>Reads "by DX,DY|to PLACE [SECONDS]", and goes there step by step.</summary>
    static IEnumerator Follow(Command c, Vector2 from, Action<Vector2> reach)
    {
        Vector2 to = default;
        if (c[0] == "to")
            yield return Places.Await(c[1], found => to = found);
        else if (c[0] == "by" && Command.Pair(c[1]) is { } offset)
            to = from + offset;
        else
            throw new WalkFailure("\"by DX,DY\" or \"to PLACE\" belongs here");
        yield return Stroke(c.Number(2, UsualStroke), part => reach(Vector2.Lerp(from, to, part)));
    }

    void Fingers(float apart, TouchPhase phase)
    {
        PushedInput.Finger(0, pointer - new Vector2(apart / 2, 0), phase);
        PushedInput.Finger(1, pointer + new Vector2(apart / 2, 0), phase);
    }

    /// <summary>Calls <paramref name="reach"/> once a frame with the part of the way that is done, up to 1.</summary>
    static IEnumerator Stroke(float seconds, Action<float> reach)
    {
        int steps = Math.Max(4, (int)MathF.Round(seconds * 30));
        for (int i = 1; i <= steps; i++)
        {
            reach(i / (float)steps);
            yield return null;
        }
    }
}
