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
    public bool IsOffField;
    public bool IsInIce;
    public bool HasIceBuff;
    public bool IsHidden;

    /// <summary>True when the hero takes part in the main skill that holds the others, or was reset since.</summary>
    public bool IsFreeOfMainSkill;
    public bool IsFreeOfCinematic;

    /// <summary>True for a hero that was thrown up and has had no order since.</summary>
    public bool IsStopped;

    /// <summary>True while the hero is due to vanish when it arrives.</summary>
    public bool IsWalkingOut;

    /// <summary>The end functions that have to be called: of the moves that have arrived, and of the one under way.</summary>
    public int Ends;
    public bool HasEndFunction;

    Vector3 from;

    public bool IsSide(int side) => Id >> 8 == side;

    /// <summary>A new motion or place takes the place of all that was under way.</summary>
    public void Go(Vector3 goal, Carried by, Vector3 seenAt, bool hasEndFunction = false)
    {
        Leave(seenAt);
        Goal = goal;
        By = by;
        HasEndFunction = hasEndFunction;
        from = seenAt;
    }

    /// <summary>The motion under way ends where the hero is.</summary>
    public void Halt(Vector3 seenAt)
    {
        Leave(seenAt);
        if (By != Carried.Nothing)
            Goal = Ground.Below(seenAt);
        By = Carried.Nothing;
    }

    public bool HasPassedGoal(Vector3 seenAt) => Vector3.Dot(Goal - from, Goal - seenAt) <= 0;

    void Leave(Vector3 seenAt)
    {
        if (HasEndFunction && Ground.SamePoint(seenAt, Goal))
            Ends++;
        HasEndFunction = false;
        IsHidden |= IsWalkingOut && HasPassedGoal(seenAt);
        IsWalkingOut = false;
    }
}
