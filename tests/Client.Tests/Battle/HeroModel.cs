using System.Numerics;
using kq;

namespace Client.Tests.Battle;

/// <summary>What carries a hero, as far as later orders make a difference.</summary>
enum Carried
{
    Nothing,

    /// <summary>A timed move along which the hero turns.</summary>
    TimedWalk,
    TimedPush,
    WalkAtSpeed,
    PushAtSpeed,
    Throw,
    KnockUp,
}

/// <summary>What holds all heroes but those who take part.</summary>
[Flags]
enum Held
{
    No = 0,
    MainSkill = 1,
    SuperSkill = 2,
    Cinematic = 4,
    All = MainSkill | SuperSkill | Cinematic,
}

/// <summary>
/// What must be true of one hero after all that was ordered: written from what the orders promise, without a clock. Where a running motion
/// is broken off, the hero stays where it is seen at that moment.
/// </summary>
sealed class HeroModel(uint id, Vector3 start)
{
    public readonly uint Id = id;
    public Vector3 Start = start;

    /// <summary>Where the hero ends if nothing more is ordered.</summary>
    public Vector3 Goal = start;
    public Carried By;
    public bool IsDead;

    /// <summary>True for a body on the ground, which does not walk.</summary>
    public bool Lies;

    /// <summary>True while the body dissolves, and once it has gone.</summary>
    public bool IsLeaving;
    public bool IsOffField;
    public bool IsInIce;
    public bool HasIceBuff;
    public bool IsHidden;
    public bool HasBar;

    /// <summary>What does not hold the hero although it holds others: the hero takes part, or was reset since.</summary>
    public Held FreeOf;

    /// <summary>True for a hero that was knocked up and has had no order since.</summary>
    public bool IsStopped;

    /// <summary>True while a knock-up or a throw keeps the hero in the air, as seen before the next order.</summary>
    public bool Hangs;

    /// <summary>True when the last move that the server has begun was a push or a knock-up.</summary>
    public bool IsPushed;

    /// <summary>True when a timed move was the last to begin. The end of an earlier push then comes late, and does nothing.</summary>
    public bool WasSentLast;

    /// <summary>The number of the last blow, which has to strike once; 0 when something has broken it off.</summary>
    public int Blow;

    /// <summary>True while the hero is due to vanish when it arrives.</summary>
    public bool IsWalkingOut;

    /// <summary>The end functions that have to be called: of the moves that have arrived, and of the one under way.</summary>
    public int Ends;
    bool hasEndFunction;
    Vector3 from;

    public string Name => $"0x{Id:x}";
    public bool IsOwn => Id >> 8 == 1;

    /// <summary>A new motion or place takes the place of all that was under way.</summary>
    public void Go(Vector3 goal, Carried by, Vector3 seenAt, bool hasEndFunction = false)
    {
        Leave(seenAt);
        if (by != Carried.Nothing)
            WasSentLast = by is Carried.TimedWalk or Carried.TimedPush && (WasSentLast || !Ground.SamePoint(seenAt, goal));
        Goal = goal;
        By = by;
        this.hasEndFunction =
            hasEndFunction || (this.hasEndFunction && by is Carried.Throw or Carried.WalkAtSpeed or Carried.PushAtSpeed or Carried.KnockUp);
        from = seenAt;
    }

    /// <summary>The server stops the hero on a point, and so ends the wait for its arrival.</summary>
    public void StopAt(Vector3 point, Vector3 seenAt)
    {
        Leave(seenAt);
        if (hasEndFunction)
            Ends++;
        hasEndFunction = false;
        Goal = point;
        By = Carried.Nothing;
    }

    /// <summary>The motion under way ends where the hero is.</summary>
    public void Halt(Vector3 seenAt)
    {
        Leave(seenAt);
        hasEndFunction = false;
        if (By != Carried.Nothing)
            Goal = Ground.Below(seenAt);
        By = Carried.Nothing;
    }

    /// <summary>A throw is over, wherever the hero is.</summary>
    public void Land(Vector3 seenAt)
    {
        Hangs = false;
        Goal = Ground.Below(seenAt);
        Halt(Goal);
    }

    /// <summary>A throw or push goes on, but the timed move that it has replaced does not end any more.</summary>
    public void StopWaiting(Vector3 seenAt)
    {
        if (By is not Carried.Throw and not Carried.PushAtSpeed and not Carried.KnockUp)
            return;
        Leave(seenAt);
        hasEndFunction = false;
    }

    public void Die(Vector3 seenAt)
    {
        if (!IsDead && By is Carried.TimedWalk or Carried.WalkAtSpeed)
            Halt(seenAt);
        else if (!IsDead)
            StopWaiting(seenAt);
        IsDead = Lies = true;
        IsInIce = HasIceBuff = IsStopped = false;
        Blow = 0;
    }

    /// <summary>The hero lives, without ice and whatever else was on it.</summary>
    public void Live()
    {
        IsDead = Lies = IsLeaving = IsOffField = IsStopped = false;
        Blow = 0;
    }

    public bool HasPassedGoal(Vector3 seenAt) => Vector3.Dot(Goal - from, Goal - seenAt) < 0.001f;

    void Leave(Vector3 seenAt)
    {
        bool hasArrived = By switch
        {
            Carried.WalkAtSpeed or Carried.PushAtSpeed => HasPassedGoal(seenAt),
            Carried.KnockUp or Carried.Throw => !Hangs,
            _ => Ground.SamePoint(seenAt, Goal),
        };
        if (hasEndFunction && hasArrived)
            Ends++;
        hasEndFunction &= !hasArrived;
        IsHidden |= IsWalkingOut && HasPassedGoal(seenAt);
        IsWalkingOut = false;
    }
}
