namespace kq;

/// <summary>
/// Owns a hero's place. One motion at a time carries the hero; a newer one replaces it whole, and its end is reported once, however it ends.
/// Belongs to the hero, so that a motion outlasts the hero's models. Main thread only.
/// </summary>
/// <remarks>
/// A script that has sent the hero on a timed move may wait for its arrival. It hears when the hero stands: at its goal, where another kind of
/// motion has carried it on, or where the server has put it. It waits no longer when the hero gets another timed move, stops or dies.
/// </remarks>
sealed class HeroMotion(Role role)
{
    Motion? current;

    /// <summary>The function of the script that waits for the hero's arrival.</summary>
    Action? awaited;

    enum Ending
    {
        /// <summary>Where the hero was when something stopped it.</summary>
        OnTheWay,
        Arrived,

        /// <summary>On a point that the server has named.</summary>
        PutDown,
    }

    public bool IsUnderWay => current != null;

    /// <summary>True when the last motion that has begun was a timed move, also once it is over.</summary>
    public bool LastWasTimed { get; private set; }

    /// <summary>The state that the hero shows between its orders: on its way it walks.</summary>
    public int Pose => current?.Pose ?? eRoleAnimaState.IDLE;

    public bool Is<T>()
        where T : Motion => current is T;

    public void Begin(Motion next)
    {
        var former = Leave();
        role.SetOutOffField();
        if (next is TimedMove move)
            Await(move.Arrived);
        current = next;
        if (next.Start())
        {
            LastWasTimed = next is TimedMove;
            next.Hold(next.Waits(role.stance));
        }
        else if (current == next)
        {
            current = null;
            Await(null);
        }
        Report(former, Ending.OnTheWay); // last, because whoever hears of it may give the next order
    }

    /// <summary>Puts the hero on a point. Whoever waits for its arrival waits no longer, and hears nothing.</summary>
    public void PlaceAt(Vector3 point)
    {
        var former = Leave();
        role.Position = point;
        Report(former, Ending.OnTheWay);
    }

    /// <summary>Ends the motion on a point that the server names, however far the hero has come.</summary>
    /// <param name="facing">Zero keeps the facing.</param>
    public void StopAt(Vector3 point, Vector3 facing)
    {
        var former = Leave();
        role.Position = point;
        role.ctrl?.LookAt(facing); // after the former motion, whose end may turn the hero, and before the script's next order
        Report(former, Ending.PutDown);
    }

    /// <summary>Stops the hero where it is. Whoever is in the air comes down by itself.</summary>
    public void Stop()
    {
        if (current is Throw)
            Await(null);
        else
            End();
    }

    /// <summary>
    /// Ends the walk of a hero that dies. A push or a throw carries the body on, but only the end of a timed push is still reported.
    /// </summary>
    public void Die()
    {
        if (current is { IsWalk: true })
            End();
        else if (current is not TimedMove)
            Await(null);
    }

    /// <summary>Ends the motion on the ground below the hero.</summary>
    public void End() => Report(Leave(), Ending.OnTheWay);

    /// <summary>Moves the hero on by a frame.</summary>
    public void Update()
    {
        if (current is { } motion && !motion.Waits(role.stance) && !motion.Step() && current == motion)
            Report(Leave(), Ending.Arrived);
    }

    /// <summary>Holds the motion or lets it go on, as the hero's stance says.</summary>
    public void FollowStance() => current?.Hold(current.Waits(role.stance));

    /// <summary>
    /// Ends a motion that needs the model, which is about to be replaced. Returns what to call once the hero has its new model: the function of the
    /// script that waits for the end of a throw.
    /// </summary>
    public Action? LeaveModel()
    {
        if (current is not { NeedsModel: true })
            return null;
        var function = TakeAwaited();
        End();
        return function;
    }

    Motion? Leave()
    {
        var left = current;
        current = null;
        left?.End();
        return left;
    }

    /// <summary>Tells whoever waits for the end of a motion. The script waits on while another motion carries the hero.</summary>
    void Report(Motion? ended, Ending where)
    {
        if (ended == null)
            return;
        ended.Ended?.Invoke(where == Ending.Arrived);
        if (current != null)
            return;
        if (where == Ending.OnTheWay)
            Await(null);
        else
            TakeAwaited()?.Invoke();
        if (current == null)
            role.ctrl?.DecideAfter(ended);
    }

    /// <summary>Lets a script wait in place of the former one, which hears nothing; null lets nobody wait.</summary>
    void Await(Action? function)
    {
        ScriptCallback.Drop(awaited);
        awaited = function;
    }

    Action? TakeAwaited()
    {
        var function = awaited;
        awaited = null;
        return function;
    }
}
