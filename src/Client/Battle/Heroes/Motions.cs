using kq.skill;
using kq.skill.SkillAnimaShow;

namespace kq;

/// <summary>One motion of a hero. <see cref="HeroMotion"/> calls the members.</summary>
abstract class Motion
{
    /// <summary>True when the hero walks by itself, so that its death ends the motion.</summary>
    public bool IsWalk { get; init; }

    /// <summary>Called once, however the motion ends: with true when the hero has arrived.</summary>
    public Action<bool>? Ended { get; init; }

    /// <summary>What the hero shows on its way: WALK or IDLE.</summary>
    public virtual int Pose => eRoleAnimaState.IDLE;

    /// <summary>True when the motion can't go on with another model.</summary>
    public virtual bool NeedsModel => false;

    /// <summary>Returns false when the motion is over at once.</summary>
    public abstract bool Start();

    /// <summary>Moves the hero on by a frame. Returns false at the end.</summary>
    public abstract bool Step();

    /// <summary>Leaves the hero standing, when it has arrived or before.</summary>
    public abstract void End();

    public virtual void Hold(bool hold) { }

    /// <summary>Whether the motion waits for now, as the hero's stance says.</summary>
    public virtual bool Waits(HeroStance stance) => stance.HoldsMotion;
}

/// <summary>A move that takes a given time on the animation clock. The hero's <see cref="RoleMoveHelper"/> carries it out.</summary>
/// <param name="start">Starts the helper.</param>
sealed class TimedMove(Role role, Action start) : Motion
{
    /// <summary>The function of the script that waits for the arrival.</summary>
    public Action? Arrived { get; init; }

    public override int Pose => role.moveHelper.IsOnTheWay ? eRoleAnimaState.WALK : eRoleAnimaState.IDLE;

    public override bool Start()
    {
        start();
        return role.moveHelper.running;
    }

    public override bool Step()
    {
        role.UpdateMove();
        return role.moveHelper.running;
    }

    public override void End() => role.moveHelper.Stop();

    public override void Hold(bool hold) => role.moveHelper.OnPause(hold, CombatTime.animTime);
}

/// <summary>
/// A straight move at a speed, until the target is reached or passed. At double speed the battle's clock doubles the pace, and
/// <see cref="CombatTime.scale"/> once more: heroes arrive early rather than late for the next message.
/// </summary>
/// <param name="speed">The speed in world units a second.</param>
/// <param name="pose">What the hero plays as it sets out.</param>
/// <param name="turns">Turns the hero along the way. Not for the caller to do: the end of the former motion may turn the hero back.</param>
sealed class StraightMove(Role role, Vector3 target, float speed, int pose, bool turns = false) : Motion
{
    /// <summary>True when the last step led to a NaN position, which has been logged.</summary>
    bool isFailing;

    public Vector3 Direction { get; private set; }

    public override int Pose => eRoleAnimaState.WALK;

    public override bool Start()
    {
        Direction = Ground.Direction(role.Position, target);
        if (turns)
            role.ctrl?.LookAt(Direction);
        if (pose == eRoleAnimaState.WALK)
            role.ctrl?.PlayOnTheWay(pose);
        else
            role.ctrl?.play(pose);
        return true;
    }

    public override bool Step()
    {
        float left = Math.Max(0, Vector3.Dot(Direction, target - role.Position));
        float step = speed * Time.Delta * CombatTime.scale;
        var position = role.Position + Direction * Math.Min(step, left); // a long step would end far beyond the target
        if (float.IsNaN(position.X))
        {
            if (!isFailing)
                LoggerHelper.Error("error val:" + position);
            isFailing = true;
            return true;
        }
        isFailing = false;
        role.Position = position;
        return step < left;
    }

    public override void End() => role.ctrl?.StopAnimation(eRoleAnimaState.WALK);
}

/// <summary>An authored motion through the air.</summary>
/// <param name="start">Starts the curve.</param>
sealed class Throw(Role role, SkillAnim curve, Action start) : Motion
{
    public override bool NeedsModel => true;

    public override bool Start()
    {
        start();
        return true;
    }

    public override bool Step()
    {
        if (!curve.IsActive)
            curve.Finish(); // a curve stands while its hero is hidden
        return curve.started;
    }

    public override void End()
    {
        if (!curve.started)
            return;
        var place = Ground.Below(role.Position);
        curve.Finish();
        role.Position = place;
    }

    public override void Hold(bool hold) => curve.Enabled = !hold;

    /// <summary>A main skill throws heroes who stand still as long as it plays.</summary>
    public override bool Waits(HeroStance stance) => stance.IsPaused;
}

/// <summary>A knock-up: the hero hangs where it was struck until the time is over, or the server lets it land.</summary>
sealed class KnockUp(float seconds) : Motion
{
    float left = seconds;

    public override bool Start() => true;

    public override bool Step() => (left -= Time.Delta) > 0;

    public override void End() { }
}
