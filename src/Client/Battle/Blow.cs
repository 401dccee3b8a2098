namespace kq;

/// <summary>
/// The life of a figure's blows, from the moment at which a skill is asked for until its clip is over. Scripts wait for that end, so it is
/// reported once, whatever becomes of the blow. Belongs to the unit, and outlasts its models. Main thread only.
/// </summary>
/// <remarks>
/// A blow that has not begun gives way to any other order; when that is a blow too, the scripts wait for the newer one. A blow that has begun
/// lasts until the animator leaves its clip. When the animator is hidden, given back or stands for good, it leaves none: then all blows are over.
/// </remarks>
/// <param name="over">Reports the end of a blow, with the skill that was asked for. It may give the next order.</param>
sealed class Blow(Action<PendingReleaseSkill?> over)
{
    /// <summary>The skills whose clips play, the oldest first; two while one blends into another.</summary>
    readonly Queue<PendingReleaseSkill?> striking = [];

    /// <summary>The last skill that was asked for.</summary>
    PendingReleaseSkill? asked;

    /// <summary>How far the last order is on its way to its clip.</summary>
    Phase phase;

    enum Phase
    {
        /// <summary>The clip has begun, or nothing was ordered.</summary>
        None,

        /// <summary>The skill was asked for before the figure could be seen.</summary>
        Asked,

        /// <summary>The animator has not got the order yet: a figure that is held obeys when it goes on.</summary>
        Held,

        /// <summary>The animator plays the clip next, maybe after the end of a walk or a hit.</summary>
        Due,

        /// <summary>The animator knows no way to the clip.</summary>
        Lost,
    }

    /// <summary>True while a blow is going to begin. A walk or a hit that was shown now would take its place.</summary>
    public bool IsDue => phase is Phase.Held or Phase.Due;

    /// <summary>True from the order for a blow until its clip is over.</summary>
    public bool IsUnderWay => IsDue || striking.Count > 0;

    /// <summary>True for a figure that was told to strike but has no clip for it: it moves and is hit as if nobody had asked.</summary>
    public bool IsLost => phase == Phase.Lost;

    /// <summary>True while one clip plays and no other blends in.</summary>
    public bool IsLast => striking.Count == 1;

    /// <summary>The skill that a hit moment belongs to.</summary>
    public PendingReleaseSkill? Current => striking.TryPeek(out var oldest) ? oldest : asked;

    /// <summary>Notes the skill that the next orders are for.</summary>
    /// <param name="isSeen">False when the skill has to wait for the figure; see <see cref="TakeUp"/>.</param>
    public void Ask(PendingReleaseSkill skill, bool isSeen)
    {
        asked = skill;
        if (!isSeen)
            phase = Phase.Asked;
        else if (phase == Phase.Asked)
            phase = Phase.None;
    }

    /// <summary>Returns the skill that has waited for the figure, if it is young enough to be played, or else reports its end.</summary>
    public PendingReleaseSkill? TakeUp(float seconds)
    {
        if (phase != Phase.Asked)
            return null;
        phase = Phase.None;
        if (Time.Now - asked!.addTime < seconds)
            return asked;
        ReportOver();
        return null;
    }

    /// <summary>Reports the end of a skill that waits for a figure which cannot strike any more.</summary>
    public void GiveUp()
    {
        if (phase == Phase.Asked)
            LeaveModel()?.Invoke(); // forgets the skill too: a later clip must not report its hit moment
    }

    /// <summary>Notes an order to the animator. Returns true when a blow gives way to it whose end is to be reported.</summary>
    public bool Order(bool isBlow)
    {
        bool givesWay = IsOrdered && !isBlow;
        if (isBlow)
            phase = Phase.Held;
        else if (givesWay)
            phase = Phase.None;
        return givesWay;
    }

    /// <summary>The animator has got an order that opens the way to the clip, or one that closes it.</summary>
    public void Follow(Animator animator)
    {
        if (IsOrdered)
            phase = animator.LeadsTo<StateInfoRelay>() ? Phase.Due : Phase.Lost;
    }

    /// <summary>The clip begins.</summary>
    public void Begin()
    {
        phase = Phase.None;
        striking.Enqueue(asked);
    }

    /// <summary>The oldest clip is over. Does nothing when that has been reported, as for a hero that was knocked off the field.</summary>
    public void End()
    {
        if (striking.TryDequeue(out var skill))
            over(skill);
    }

    /// <summary>
    /// Ends all blows whose animator is hidden or stands for good: such an animator leaves no state. A skill that waits for the figure still waits.
    /// </summary>
    public void CutShort()
    {
        if (phase != Phase.Asked && Clear())
            ReportOver();
    }

    /// <summary>
    /// Ends all blows of a model that is given back. Returns what reports that, to be called once the figure has another model; null when nobody
    /// waits for it.
    /// </summary>
    public Action? LeaveModel()
    {
        var last = asked;
        asked = null;
        return Clear() ? () => over(last) : null;
    }

    /// <summary>Reports the end of the blow that was asked for last.</summary>
    public void ReportOver() => over(asked);

    bool IsOrdered => phase is Phase.Held or Phase.Due or Phase.Lost;

    /// <summary>Returns true when there was a blow whose end is awaited.</summary>
    bool Clear()
    {
        bool isAwaited = phase != Phase.None || striking.Count > 0;
        phase = Phase.None;
        striking.Clear();
        return isAwaited;
    }
}
