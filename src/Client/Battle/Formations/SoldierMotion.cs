using kq.skill;

namespace kq;

/// <summary>What carries a soldier, or has left it where it stands.</summary>
enum SoldierMove
{
    /// <summary>The soldier stands in its slot, or where a push has left it.</summary>
    None,

    /// <summary>The soldier stands elsewhere, since a charge or a stop on the way.</summary>
    Out,
    Walk,

    /// <summary>A walk that ends in a blow.</summary>
    Charge,

    /// <summary>The push of a hit, from the slot.</summary>
    Push,

    /// <summary>The way back to the slot after an attack.</summary>
    Return,
    Fall,
}

/// <summary>
/// Owns a soldier's place. One motion at a time carries the soldier; a newer one replaces it whole. What comes after a motion is called only
/// when the motion has come to its own end: the blow of a charge, the walk home of a push. Main thread only.
/// </summary>
sealed class SoldierMotion
{
    readonly SoldierCtrl soldier;
    readonly RoleMoveHelper walk;
    TweenHandle? slide;
    Action? after;

    public SoldierMotion(SoldierCtrl soldier)
    {
        this.soldier = soldier;
        walk = new RoleMoveHelper(soldier) { endCallBack = Arrive, showPose = soldier.PlayOnTheWay };
    }

    public SoldierMove Current { get; private set; }

    /// <summary>True during a pause, which holds up whatever is under way or begins.</summary>
    public bool IsHeld { get; private set; }

    /// <summary>
    /// Begins a move to the ground point (x, y), on the animation clock. Who stands there already has arrived at once.
    /// </summary>
    public void Walk(SoldierMove kind, int tp, float x, float y, float seconds, bool changeDir, bool resetDir, float delay, Action? after)
    {
        Become(kind, after);
        var to = new Vector3(x, soldier.curGridPos.Y, y);
        walk.StartMove(CombatTime.animTime, tp, seconds, to, changeDir, 0, resetDir, delay, null, true);
        if (!walk.running)
            End();
    }

    /// <summary>Begins a slide from one point to another. The caller sets the ease.</summary>
    public TweenHandle Slide(SoldierMove kind, Vector3 from, Vector3 to, float seconds, Action after)
    {
        Become(kind, after);
        slide = Tween.Value(() => from, place => soldier.Position = place, to, seconds).Owner(soldier).OnComplete(End);
        if (IsHeld)
            slide.Pause();
        return slide;
    }

    public void Update() => walk.Update(CombatTime.animTime);

    public void Hold(bool hold)
    {
        IsHeld = hold;
        walk.OnPause(hold, CombatTime.animTime);
        if (hold)
            slide?.Pause();
        else
            slide?.Play();
    }

    /// <summary>Stops a walk or charge on the way. A push is over at once; whoever returns from an attack goes on.</summary>
    public void Stop()
    {
        if (Current == SoldierMove.Push && !IsHeld)
            slide!.Complete(); // the walk home begins, to be stopped here like any other
        if (walk.running)
            Become(SoldierMove.Out);
    }

    /// <summary>Ends any motion, for a soldier that falls or is put back into its slot.</summary>
    public void Clear() => Become(SoldierMove.None);

    void Arrive()
    {
        soldier.StartUnitMove = false;
        End();
    }

    /// <summary>The motion is over before the call, which may begin the next one.</summary>
    void End()
    {
        var next = after;
        Become(Current == SoldierMove.Charge ? SoldierMove.Out : SoldierMove.None);
        next?.Invoke();
    }

    /// <summary>Ends what is under way and leaves the soldier standing, for the next motion or for good.</summary>
    void Become(SoldierMove next, Action? after = null)
    {
        if (slide != null)
        {
            slide.Kill();
            slide = null;
            soldier.PlayOnTheWay(eRoleAnimaState.IDLE);
        }
        walk.Stop();
        Current = next;
        this.after = after;
    }
}
