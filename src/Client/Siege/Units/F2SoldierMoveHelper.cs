using kq;

/// <summary>
/// The one straight leg that a soldier is walking, alone or with its troop. Times are seconds on the clock of its controller.
/// </summary>
[LuaVisible]
public class F2SoldierMoveHelper(F2Soldier role)
{
    /// <summary>The members of the troop, as they were at its first step.</summary>
    readonly List<F2SoldierCtrl> ctrls = [];

    Vector3 startPos;
    Vector3 endPos;

    /// <summary>The time when the soldier left <see cref="startPos"/>: at the order, or at the end of the last pause.</summary>
    float startTm;

    /// <summary>The time of arrival. Pauses put it off by their announced length.</summary>
    float arrivalTm;
    float now;

    /// <summary>What was left of the leg when the last pause began.</summary>
    float leftAtPause;

    /// <summary>Counts the orders, so that a step sees when a script has given another one from a callback.</summary>
    int orders;

    public bool running { get; private set; }
    public bool pause { get; private set; }

    /// <summary>Whether the last leg that took time moves the parent of the soldier's model.</summary>
    public bool moveParent { get; private set; }

    /// <summary>Starts a leg. A duration of 0 or less places the soldier at once instead.</summary>
    public void StartMove(float curTime, float duration, Vector3 destPos, bool changeDir, bool moveParent)
    {
        if (running)
            Stop();
        int order = ++orders;
        if (!(duration > 0))
        {
            if (TroopOf(moveParent) is { } troop)
                troop.Position = destPos;
            else
                role.Position = destPos;
            return;
        }
        if (changeDir)
            role.LookAt(destPos);
        if (order != orders)
            return;
        role.PlayAnimation(eRoleAnimaState.WALK);
        this.moveParent = moveParent;
        now = curTime;
        SetOutFromHere();
        endPos = destPos;
        arrivalTm = curTime + duration;
        running = true;
        pause = false;
    }

    /// <summary>Advances the leg. Returns whether the soldier is on its way: false from the arrival on, and during a pause.</summary>
    public bool Update(float tm)
    {
        now = tm;
        if (!running || pause)
            return false;
        bool arrives = tm >= arrivalTm;
        int order = orders;
        Place(arrives ? endPos : Vector3.Lerp(startPos, endPos, Math.Max(0, (tm - startTm) / (arrivalTm - startTm))));
        if (order != orders)
            return true;
        if (arrives)
            Stop();
        return !arrives;
    }

    /// <param name="tm">How long the pause will last.</param>
    public void OnPause(bool pause, float tm)
    {
        if (pause == this.pause)
            return;
        this.pause = pause;
        if (pause)
        {
            leftAtPause = arrivalTm - now;
            arrivalTm += tm;
            return;
        }
        // the pause has lasted so much longer than announced that the soldier would jump to the end
        if (now >= arrivalTm)
            arrivalTm = now + leftAtPause;
        SetOutFromHere();
        if (running && role.Ctrl is { _isMoving: true })
            role.PlayAnimation(eRoleAnimaState.WALK);
    }

    public void Stop()
    {
        orders++;
        running = false;
        role.PlayAnimation(eRoleAnimaState.IDLE);
    }

    Transform? TroopOf(bool movesParent) => movesParent ? role.Body?.Parent : null;

    void SetOutFromHere()
    {
        startPos = TroopOf(moveParent)?.Position ?? role.Position;
        startTm = now;
    }

    void Place(Vector3 point)
    {
        if (TroopOf(moveParent) is not { } troop)
        {
            role.Position = point;
            return;
        }
        troop.Position = point;
        if (ctrls.Count == 0)
            troop.GameObject.GetComponentsInChildren(ctrls);
        // the members have moved with the troop; the assignment tells their scripts
        foreach (var member in ctrls)
            member.parent?.Position = member.Transform.Position;
    }
}
