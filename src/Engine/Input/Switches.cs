namespace Engine;

/// <summary>
/// The state of buttons or keys: which are held, and which went down or up in this frame. A switch that did both within a frame counts as
/// held.
/// </summary>
internal sealed class Switches(int count)
{
    readonly bool[] held = new bool[count];
    readonly bool[] down = new bool[count];
    readonly bool[] up = new bool[count];

    public bool AnyDown { get; private set; }

    public bool IsHeld(int i) => (uint)i < count && (held[i] || down[i]);

    public bool Went(int i, bool toDown) => (uint)i < count && (toDown ? down : up)[i];

    public void Set(int i, bool on)
    {
        if ((uint)i >= count || held[i] == on)
            return;
        held[i] = on;
        (on ? down : up)[i] = true;
        AnyDown |= on;
    }

    public void NewFrame()
    {
        Array.Clear(down);
        Array.Clear(up);
        AnyDown = false;
    }

    /// <summary>Releases everything that is held.</summary>
    public void LetGo()
    {
        for (int i = 0; i < count; i++)
            Set(i, false);
    }
}
