using kq.evt;
using kq.model;
using kq.skill;

namespace kq;

// Group moves, charges, volleys and hits.
public partial class SoldierUnit
{
    /// <summary>The soldier type that stays where it has attacked, instead of walking home.</summary>
    const int ARCHERS = 2;

    // the seconds between the starts of two soldiers in a wave; CATCH_UP is the fraction of its wait that a soldier makes up on the way
    const float MARCH_STAGGER = 0.02f;
    const float CHARGE_STAGGER = 0.03f;
    const float CATCH_UP = 0.8f;

    /// <summary>The shortest duration of a soldier's move in a wave: a move without duration would not wait for its start.</summary>
    const float LEAST_SECONDS = 0.01f;

    const float RETURN_SECONDS = 0.3f;
    const float ARROW_SCATTER = 0.8f;
    const float PUSH_BACK = 0.3f;
    const float LEAST_DEPTH = 0.01f;

    // the current attack, as set by InSkill
    public int skillID;
    public int skillactid;
    public int targetID;

    /// <summary>The number of hit moments that were not reported.</summary>
    public int attackCnt;

    /// <summary>The number of soldiers who have finished the attack under way.</summary>
    public int attackEndCnt;

    /// <summary>The destination of the last group move.</summary>
    public Vector3 tempDestPos;

    /// <summary>Arrows in flight.</summary>
    public readonly List<Trajectory> Tras = [];

    float? _mid;

    /// <summary>The depth halfway between the outermost soldiers, as they stood when this property was first read.</summary>
    public float mid => _mid ??= MiddleDepth();

    /// <summary>Moves all soldiers to their slots around (x, y), which becomes the home point.</summary>
    /// <param name="_delay">A switch, not a time: from 1 up the soldiers start in a wave, the nearest first.</param>
    /// <param name="_func">Never called for a formation.</param>
    public void MoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay, Action? _func)
    {
        curGridPos = LineUpFor(x, y);
        float wait = 0;
        foreach (var soldier in Soldiers)
        {
            soldier.curGridPos = curGridPos;
            var place = soldier.curGridPos;
            soldier.MoveRole(tp, place.X, place.Z, SecondsAfter(wait, tm), changedir, height, resetDir, wait, null);
            if (_delay >= 1)
                wait += MARCH_STAGGER;
        }
        Glide(tp, tm, new Vector3(x, Position.Y, y), changedir, resetDir, animate: false);
    }

    public void WalkToPos(float x, float y, float tm) => MoveRole(0, x, y, tm, true, 0, false, 0, null);

    /// <summary>Lets all soldiers charge to their slots around (x, y) and attack there. The home point does not change.</summary>
    /// <param name="_delay">A switch, not a time: from 1 up the soldiers start in a wave, the nearest first.</param>
    public void AttackMoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay)
    {
        var destination = LineUpFor(x, y);
        float wait = 0;
        foreach (var soldier in Soldiers)
        {
            var place = destination + soldier.off;
            soldier.SkillMoveRole(tp, place.X, place.Z, SecondsAfter(wait, tm), changedir, height, resetDir, wait);
            if (_delay >= 1)
                wait += CHARGE_STAGGER;
        }
        if (Soldiers.Count > 0) // the formation goes home when they have struck, and without them would stay there for good
            Glide(tp, tm + wait, new Vector3(x, Position.Y, y), changedir, resetDir, animate: false);
    }

    public void StopMove()
    {
        moveHelper.Stop();
        foreach (var soldier in Soldiers)
            soldier.StopMove();
    }

    /// <summary>Compares soldiers by their distance to the destination of the group move, the nearest first.</summary>
    public int SoliderSort(SoldierCtrl left, SoldierCtrl right) =>
        Vector3.Distance(left.Position, tempDestPos).CompareTo(Vector3.Distance(right.Position, tempDestPos));

    /// <summary>
    /// Notes skill, action and target of the next attack. Unless a script calls this first, a volley has no target and hits are reported
    /// for action 0.
    /// </summary>
    public void InSkill(int _skillid, int _skillactid, int _targetID)
    {
        skillID = _skillid;
        skillactid = _skillactid;
        targetID = _targetID;
    }

    /// <summary>Lets all soldiers attack where they stand.</summary>
    public void ShowAttack() => PlayAnimation(eRoleAnimaState.ATTACK);

    /// <summary>Reports a hit moment: a soldier's blow falls or an arrow lands. A formation without soldiers reports none.</summary>
    public void AttackPosCallBack()
    {
        if (++attackCnt / 4 >= ModelCnt)
            return;
        attackCnt = 0;
        Messenger.Broadcast(SkillEvent.TO_SKILL_DATA, skillactid, true, 0);
    }

    /// <summary>For scripts: counts a soldier as one who has finished its attack. The formation goes home when all are counted.</summary>
    public void AttackEnd()
    {
        attackEndCnt++;
        if (attackEndCnt >= Math.Min(ModelCnt, Soldiers.Count)) // ModelCnt may include models that never loaded
            EndAttack();
    }

    /// <summary>Shoots an arrow from the world position at the attack's target. Arrows fly at formations only.</summary>
    public void BilletAttack(Vector3 bPos)
    {
        if (battleScene.GetUnitById((uint)targetID) is not { } target)
            return;
        var aim = target.Position + new Vector3(Rng.Range(-ARROW_SCATTER, ARROW_SCATTER), 0, Rng.Range(-ARROW_SCATTER, ARROW_SCATTER));
        ModelManager.GetInst().LoadModel("weapon2/" + cfg.bullet, GameObject.Layer, OnBilletLoad, [bPos, aim]);
    }

    [LuaHidden]
    public void FlyEndCallBack(Trajectory _zd)
    {
        if (Tras.Remove(_zd))
            AttackPosCallBack();
    }

    /// <summary>
    /// Pushes the formation back and spreads it: the further from the middle a soldier stands, the further it is pushed, by one unit at most.
    /// </summary>
    public void ShowHit(int _skillId)
    {
        float back = roleType == battleSide.ENEMY ? PUSH_BACK : -PUSH_BACK;
        float middle = MiddleDepth(); // not mid: the formation may have marched since that was read
        foreach (var soldier in Soldiers)
        {
            // the division is part of the look, but near the depth 0 it would hurl the soldiers off the field
            float outward = Math.Clamp((DepthOf(soldier) - middle) / Math.Max(Math.Abs(middle), LEAST_DEPTH), -1, 1);
            soldier.ShowHit(new Vector3(back * (1 + Math.Abs(outward)), 0, outward));
        }
        if (ConfigAsset.Instance.GetById<SkillShowConfig>(_skillId) is { hitSound: { Length: > 0 } sound })
            Messenger.Broadcast(AudioEventType.PLAY_SOUND, sound, 0f);
    }

    /// <summary>Returns the duration of the move of a soldier who starts <paramref name="wait"/> seconds late.</summary>
    static float SecondsAfter(float wait, float tm) => tm > 0 ? Math.Max(tm - CATCH_UP * wait, LEAST_SECONDS) : 0;

    static float DepthOf(SoldierCtrl soldier) => soldier.Position.Z;

    float MiddleDepth() => Soldiers.Count == 0 ? 0 : (Soldiers.Min(DepthOf) + Soldiers.Max(DepthOf)) / 2;

    /// <summary>Leaves the attack under way, sorts the soldiers for a move to the ground point (x, y), and returns that point.</summary>
    Vector3 LineUpFor(float x, float y)
    {
        attackEndCnt = 0;
        tempDestPos = new Vector3(x, curGridPos.Y, y);
        Soldiers.Sort(SoliderSort);
        return tempDestPos;
    }

    /// <summary>Moves the formation's own position, not its soldiers.</summary>
    void Glide(int tp, float seconds, Vector3 to, bool changeDir, bool resetDir, bool animate) =>
        moveHelper.StartMove(CombatTime.animTime, tp, seconds, to, changeDir, 0, resetDir, 0, null, animate);

    void OnSoldierHasStruck()
    {
        attackEndCnt++;
        EndAttackIfAllHaveStruck();
    }

    /// <summary>Called when a soldier has struck or fallen. The attack lasts as long as another strikes or is to strike.</summary>
    void EndAttackIfAllHaveStruck()
    {
        if (attackEndCnt > 0 && !Soldiers.Exists(soldier => soldier.IsInAttack))
            EndAttack();
    }

    /// <summary>Sends the formation home, unless it stays where it has shot, or marches there already.</summary>
    void EndAttack()
    {
        attackEndCnt = 0;
        bool isOnMarch = moveHelper.running && tempDestPos == curGridPos; // a charge leads away from the home point
        if (cfg.id == ARCHERS || isOnMarch)
            return;
        foreach (var soldier in Soldiers)
            soldier.backToPos();
        Glide(0, RETURN_SECONDS, curGridPos, changeDir: true, resetDir: false, animate: true);
    }

    /// <summary>Gives all arrows back to the pool, whether in flight or stuck in the ground.</summary>
    void GiveBackArrows()
    {
        Tras.Clear();
        foreach (var arrow in GetComponentsInChildren<Trajectory>())
            GameObjectUtil.DisposeGameObject(arrow.GameObject);
    }

    void OnBilletLoad(EngineObject? obj, object?[]? param)
    {
        if (obj is not GameObject model)
            return;
        if (disposed || this == null)
        {
            GameObjectUtil.DisposeGameObject(model);
            return;
        }
        var arrow = Trajectory.Prepare(model, Transform);
        arrow.speed = 18;
        arrow.endCallback = FlyEndCallBack;
        arrow.Fire((Vector3)param![0]!, (Vector3)param[1]!);
        Tras.Add(arrow);
    }
}
