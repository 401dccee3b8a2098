namespace Engine;

/// <summary>
/// The quick clicks of a pointer at one place. Counts those on the same object, and finds the second half of a double click whose first half
/// has opened or uncovered something else there: it was not meant for that.
/// </summary>
sealed class ClickSeries
{
    const float DoubleClickSeconds = 0.3f;

    /// <summary>The object of the last click; null if that was on the scene, which reads the pointer itself.</summary>
    GameObject? clicked;

    /// <summary>Whether the last press was a click, or may still become one.</summary>
    bool hasClicked;
    float lastTime = float.NegativeInfinity;
    Vector2 place;

    /// <summary>How many presses have followed each other quickly at one place.</summary>
    int presses;

    /// <summary>Notes a press and counts it in the event. Returns false if it must not become a click.</summary>
    public bool Begin(PointerEventData e, GameObject? target, bool canClick, float time, float tolerance)
    {
        bool isSoon = hasClicked && time - lastTime < DoubleClickSeconds;
        bool isSame = isSoon && ReferenceEquals(target, clicked);
        bool isHere = Vector2.Distance(e.Position, place) < tolerance;
        presses = isSoon && isHere ? presses + 1 : 1;
        lastTime = time;
        if (presses == 2 && !isSame)
            return false; // only the second: who taps on and on, as on a list whose rows move up, means what comes each time
        e.ClickCount = isSame ? e.ClickCount + 1 : 1;
        clicked = target;
        hasClicked = canClick;
        place = e.Position;
        return true;
    }

    /// <summary>The press has ended without a click, so the next one is not its double.</summary>
    public void Cancel() => hasClicked = false;
}
