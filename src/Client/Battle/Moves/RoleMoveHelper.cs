using kq.res;
using kq.skill;

namespace kq;

/// <summary>
/// Runs one straight move at a time for one unit, timed by the battle's animation clock: the move pauses with that clock. The owner calls
/// <see cref="Update"/> once a frame. Main thread only.
/// </summary>
public class RoleMoveHelper(IUnitBase role)
{
    // the kinds of move; an unknown number moves at constant speed, like EVEN
    public const int EVEN = 0;
    public const int QUICK_START = 1;

    /// <summary>The kind of move that follows the curve "UnitMove", which also says how long the move takes.</summary>
    public const int AUTHORED = 2;

    /// <summary>Plays authored motions on the unit. The helper's owner starts and updates the motions.</summary>
    public readonly RoleMove roleMove = new();

    /// <summary>The owner's callback at the end of every move that arrives.</summary>
    public Action? endCallBack;

    /// <summary>Shows the idle and walk animations in place of the unit's <see cref="IUnitBase.PlayAnimation"/>.</summary>
    internal Action<int>? showPose;

    static readonly Curve evenPace = Curve.Linear();
    static readonly Curve quickStart = Through(0.3f, 0.8f);

    /// <summary>The curve that gives the fraction of the distance covered, over the time in units of <see cref="curveSeconds"/>.</summary>
    Curve ac = evenPace;
    float curveSeconds;
    float startTm;
    Vector3 startPos;
    Vector3 endPos;
    bool playAnim = true;
    bool resetDir;

    /// <summary>True while the walk animation is still to be played.</summary>
    bool isDelay;
    bool pause;
    float pauseStartTm;
    float pausedTm;
    Action? extCallBack;

    /// <summary>True while a move is under way, or waits for its start.</summary>
    public bool running { get; private set; }

    /// <summary>True once the unit has left, until the move ends.</summary>
    internal bool IsOnTheWay => running && !isDelay;

    /// <summary>The clock time before which the unit does not leave.</summary>
    public float delay { get; set; }

    /// <summary>
    /// Starts a move in place of a running one. A move without distance or duration is over at once and calls no callback.
    /// <paramref name="curTime"/> and <paramref name="height"/> are ignored: the animation clock and the destination supply them.
    /// </summary>
    /// <param name="changeDir">Turns the unit along the move.</param>
    /// <param name="_resetDir">Turns the unit back at the end.</param>
    /// <param name="_playAnim">True plays the idle and walk animations along with the move.</param>
    public void StartMove(
        float curTime,
        int _tp,
        float duration,
        Vector3 destPos,
        bool changeDir,
        float height,
        bool _resetDir,
        float _delay,
        Action? _extCallBack,
        bool _playAnim
    )
    {
        Stop();
        var from = role.Position;
        if (Ground.SamePoint(from, destPos) || duration <= 0)
        {
            role.Position = destPos;
            ScriptCallback.Drop(_extCallBack);
            return;
        }
        extCallBack = _extCallBack;
        playAnim = _playAnim;
        if (changeDir)
        {
            resetDir = _resetDir;
            role.LookAt(Ground.Direction(from, destPos));
        }
        ChooseCurve(_tp, duration);
        startPos = from;
        endPos = destPos;
        delay = startTm = CombatTime.animTime + _delay;
        pausedTm = 0;
        pauseStartTm = CombatTime.animTime; // a move that begins in a pause starts when the pause ends
        running = true;
        isDelay = startTm > 0;
        PlayAnimation(isDelay ? eRoleAnimaState.IDLE : eRoleAnimaState.WALK);
    }

    /// <summary>Returns true when the unit has moved and not yet arrived.</summary>
    public bool Update(float tm)
    {
        if (!running || pause || (delay != 0 && CombatTime.animTime < delay))
            return false;
        if (isDelay)
        {
            isDelay = false;
            PlayAnimation(eRoleAnimaState.WALK);
        }
        float part = ac.Evaluate((tm - pausedTm - startTm) / curveSeconds);
        var position = Vector3.Lerp(startPos, endPos, Math.Clamp(part, 0, 1));
        if (part >= 1 || position == endPos)
        {
            Arrive();
            return false;
        }
        role.Position = position;
        return true;
    }

    /// <summary>Ends a running move on the ground below the unit, without calling a callback.</summary>
    public void Stop()
    {
        if (running)
            ScriptCallback.Drop(EndAt(role.Position with { Y = 0 }));
    }

    /// <summary>
    /// Pauses the move and those that follow, or resumes it where it stood. A pause does not lengthen the wait for the move's start.
    /// </summary>
    public void OnPause(bool pause, float tm)
    {
        if (pause == this.pause)
            return;
        this.pause = pause;
        if (pause)
            pauseStartTm = tm;
        else
            pausedTm += tm - pauseStartTm;
        LoggerHelper.Debug($"onpause {role.unitInfo.unitID}{(pause ? " start" : " stop")},tm:{tm},start:{pauseStartTm}");
    }

    public void PlayAnimation(int eStatus)
    {
        if (!playAnim)
            return;
        if (showPose != null)
            showPose(eStatus);
        else
            role.PlayAnimation(eStatus);
    }

    static Curve Through(float time, float part)
    {
        var curve = new Curve();
        curve.Add(0, 0);
        curve.Add(time, part);
        curve.Add(1, 1);
        return curve;
    }

    void ChooseCurve(int tp, float duration)
    {
        var authored = tp == AUTHORED ? AssetLoader2.Instance?.getCurve("UnitMove") : null;
        ac = authored ?? (tp is QUICK_START or AUTHORED ? quickStart : evenPace);
        curveSeconds = authored != null ? 1 : duration;
    }

    /// <summary>Ends the move before the callbacks run, because a callback may start the next move.</summary>
    void Arrive()
    {
        var callersAction = EndAt(endPos);
        endCallBack?.Invoke();
        callersAction?.Invoke();
    }

    /// <summary>Ends the move at a position, and returns the callback that the move was started with.</summary>
    Action? EndAt(Vector3 position)
    {
        var callersAction = extCallBack;
        extCallBack = null;
        running = false;
        role.Position = position;
        PlayAnimation(eRoleAnimaState.IDLE);
        if (resetDir)
            role.restLookAt();
        resetDir = false;
        return callersAction;
    }
}
