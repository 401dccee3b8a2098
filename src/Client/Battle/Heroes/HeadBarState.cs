namespace kq;

/// <summary>
/// What was last asked of a hero's head bar. The hero keeps this state, so that the bar of its next model looks the same.
/// </summary>
sealed class HeadBarState
{
    public bool Shown;
    public bool Gray;

    /// <summary>1 while the rage bar glows.</summary>
    public int Glow;
}
