namespace kq;

/// <summary>
/// Owns a hero's place. One motion at a time carries the hero; a newer one replaces it whole, and its end is reported once, however it ends.
/// Belongs to the hero, so that a motion outlasts the hero's models. Main thread only.
/// </summary>
sealed class HeroMotion
{
    readonly Role role;
    Motion? current;

    /// <summary>
    /// The end function of a timed move that a throw or a move at a speed has replaced. The script that waits for it hears when that has
    /// carried the hero to its end.
    /// </summary>
    Action? owed;

    public HeroMotion(Role role)
    {
        this.role = role;
        role.moveHelper.endCallBack = () => End(arrived: true);
        role.moveHelper.showPose = state => role.ctrl?.PlayOnTheWay(state);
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
        if (next is TimedMove)
            ForgetOwed();
        else
            owed = role.moveHelper.TakeCallback() ?? owed;
        var former = Leave();
        role.SetOutOffField();
        current = next;
        if (next.Start())
        {
            LastWasTimed = next is TimedMove;
            next.Hold(next.Waits(role.stance));
        }
        else if (current == next)
            current = null;
        Report(former, arrived: false); // last, because whoever hears of it may give the next order
    }

    /// <summary>Puts the hero on a point. Whoever waits for its arrival waits no longer, and hears nothing.</summary>
    public void PlaceAt(Vector3 point)
    {
        var former = Leave();
        role.Position = point;
        Report(former, arrived: false);
    }

    /// <summary>
    /// Ends the motion on a point that the server names, however far the hero has come. The script that waits for the arrival hears of it.
    /// </summary>
    /// <param name="facing">Zero keeps the facing.</param>
    public void StopAt(Vector3 point, Vector3 facing)
    {
        owed = role.moveHelper.TakeCallback() ?? owed;
        var former = Leave();
        role.Position = point;
        role.ctrl?.LookAt(facing); // after the former motion, whose end may turn the hero, and before the script's next order
        Report(former, arrived: false, stands: true);
    }

    /// <summary>Ends the motion where the hero is. Whoever is in the air comes down by itself.</summary>
    public void Stop()
    {
        if (current is Throw)
            ForgetOwed();
        else
            End();
    }

    /// <summary>Ends the motion of a hero that dies, if it was a walk. A push or a throw carries the body on.</summary>
    public void Die()
    {
        ForgetOwed();
        if (current is { IsWalk: true })
            End();
    }

    /// <summary>Ends the motion on the ground below the hero.</summary>
    public void End(bool arrived = false) => Report(Leave(), arrived);

    /// <summary>Moves the hero on by a frame.</summary>
    public void Update()
    {
        if (current is { } motion && !motion.Waits(role.stance) && !motion.Step() && current == motion)
            End(arrived: true);
    }

    /// <summary>Holds the motion or lets it go on, as the hero's stance says.</summary>
    public void FollowStance() => current?.Hold(current.Waits(role.stance));

    /// <summary>
    /// Ends a motion that needs the model, which is about to be replaced. Returns what to call once the hero has its new model: who waits for the
    /// hero's arrival hears that the throw is over.
    /// </summary>
    public Action? LeaveModel()
    {
        if (current is not { NeedsModel: true })
            return null;
        var function = owed;
        owed = null;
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

    /// <param name="arrived">True when the motion has come to its own end.</param>
    /// <param name="stands">True when the hero has come to stand all the same.</param>
    void Report(Motion? ended, bool arrived, bool stands = false)
    {
        if (ended == null)
            return;
        ended.Ended?.Invoke(arrived);
        if (current == null && (arrived || stands))
            CallOwed();
        if (current != null)
            return;
        ForgetOwed();
        role.ctrl?.DecideAfter(ended);
    }

    void CallOwed()
    {
        var function = owed;
        owed = null;
        function?.Invoke();
    }

    void ForgetOwed()
    {
        ScriptCallback.Drop(owed);
        owed = null;
    }
}
