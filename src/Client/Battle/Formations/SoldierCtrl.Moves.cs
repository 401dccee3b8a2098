using kq.skill;

namespace kq;

// Walks, charges, the push of a hit, the way back to the slot, and death.
public partial class SoldierCtrl
{
    /// <summary>The soldier type that leaves a trail when it charges.</summary>
    const int LANCERS = 3;
    const string CHARGE_TRAIL = "effect/E_b_qibing_skill02";

    const float PUSH_SECONDS = 0.5f;
    const float RETURN_SECONDS = 0.3f;
    const float FALL_DISTANCE = 1.5f;
    const float FALL_SECONDS = 0.5f;
    const float DISSOLVE_SECONDS = 2;

    static readonly Curve PushEase = EaseThrough(0.3f, 0.9f, 1);
    static readonly Curve FallEase = EaseThrough(0.4f, 0.8f, 1.2f);

    /// <summary>The soldier's slot, as an offset from the formation's home point; <see cref="offid"/> is the slot's key.</summary>
    public Vector3 off;
    public int offid;

    /// <summary>True while the soldier is dying or dead.</summary>
    public bool isdie;

    SoldierMotion motion;
    int deathEffect;
    GameObject? walkEffect;
    bool isCreateWalkEffect;
    object?[]? effectCacheObjList;
    Action<uint, int>? effectCacheFunc;

    /// <summary>The formation's home point.</summary>
    public Vector3 _curGridPos { get; set; }

    /// <summary>Returns the soldier's own home position, slot offset included. The setter takes the formation's home point.</summary>
    public Vector3 curGridPos
    {
        get => _curGridPos + off;
        set => _curGridPos = value;
    }

    /// <summary>While true, a pushed soldier stays where it lands. The arrival of a move clears the flag.</summary>
    public bool StartUnitMove { get; set; }

    /// <summary>True while the soldier strikes or is to strike.</summary>
    internal bool IsInAttack => isToStrike || isStriking || motion.Current == SoldierMove.Charge;

    /// <summary>Advances the soldier's move. The formation calls this method every frame.</summary>
    public void SoliderUpdate() => motion.Update();

    /// <summary>Looks along the direction; zero keeps the facing.</summary>
    public void LookAt(Vector3 dir)
    {
        if (dir != Vector3.Zero)
            Transform.LocalRotation = Rotations.Look(dir);
    }

    /// <summary>Turns the soldier to its facing at rest. One that falls on its way keeps looking there.</summary>
    public void restLookAt()
    {
        if (!isdie)
            Transform.LocalRotation = Rotation;
    }

    /// <param name="_func">Never called for a soldier.</param>
    public void MoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay, Action? _func)
    {
        isToStrike = false;
        motion.Walk(SoldierMove.Walk, tp, x, y, tm, changedir, resetDir, _delay, null);
    }

    /// <summary>A charge: the move ends in an attack.</summary>
    public void SkillMoveRole(int tp, float x, float y, float tm, bool changedir, float height, bool resetDir, float _delay)
    {
        if (cfg.id == LANCERS)
            ShowTrail();
        isToStrike = false;
        motion.Walk(SoldierMove.Charge, tp, x, y, tm, changedir, resetDir, _delay, showAattack);
    }

    public void StopMove() => motion.Stop();

    /// <summary>Holds a skill's start effect back until the next charge arrives. A later call replaces the effect.</summary>
    /// <param name="_objs">
    /// Effect id, position type, anchor, target point, direction, owner id, life time, delay, layer, acting unit.
    /// </param>
    /// <param name="_func">Gets the acting unit and the effect's handle.</param>
    public void OnEffectCache(object?[]? _objs, Action<uint, int>? _func)
    {
        effectCacheObjList = _objs;
        effectCacheFunc = _func;
    }

    /// <summary>Plays the attack and the effect that was held back. Called when the charge has arrived.</summary>
    public void showAattack()
    {
        play(eRoleAnimaState.ATTACK);
        if (effectCacheObjList is not { } request)
            return;
        var created = effectCacheFunc;
        OnEffectCache(null, null);
        int handle = CreateCachedEffect(request);
        created?.Invoke(Convert.ToUInt32(request[9]), handle);
    }

    /// <summary>
    /// Pushes the soldier from its slot by the offset, after which it walks back. One that strikes or is not in its slot only flashes: its blow
    /// or arrow would be lost. A hit during a push is not shown.
    /// </summary>
    public void ShowHit(Vector3 _topos)
    {
        if (isdie || motion.IsHeld || motion.Current == SoldierMove.Push)
            return;
        roleRender.PlayHurt();
        if (IsInAttack || !IsInSlot)
            return;
        motion.Slide(SoldierMove.Push, curGridPos, curGridPos + _topos, PUSH_SECONDS, HurtEnd).Ease(PushEase);
        play(eRoleAnimaState.HURT);
    }

    /// <summary>Walks the soldier back to its slot after an attack.</summary>
    public void backToPos()
    {
        motion.Slide(SoldierMove.Return, Position, curGridPos, RETURN_SECONDS, restLookAt).Ease(Ease.OutQuart);
        play(eRoleAnimaState.WALK);
    }

    /// <summary>
    /// Plays the death: the soldier falls, slides <paramref name="topos"/> along x, dissolves and is hidden. With 0 the slide leads away
    /// from the enemy.
    /// </summary>
    public void ShowDie(float topos)
    {
        if (topos == 0)
            topos = unitInfo.sid == 1 ? -FALL_DISTANCE : FALL_DISTANCE;
        isdie = true;
        motion.Clear();
        StartTask(BeginDie(Position.X + topos));
    }

    /// <summary>Stops the soldier where it is, or lets it go on.</summary>
    internal void Hold(bool hold)
    {
        if (IsGone)
            return;
        figure?.Hold(hold);
        motion.Hold(hold);
    }

    [Callable]
    public void testDie() => ShowDie(0);

    /// <summary>True also for a soldier that has struck from its slot, and only seems to return there.</summary>
    bool IsInSlot => motion.Current == SoldierMove.None || (motion.Current == SoldierMove.Return && Ground.SamePoint(Position, curGridPos));

    static Curve EaseThrough(float time, float value, float end)
    {
        var curve = new Curve();
        curve.Add(0, 0);
        curve.Add(time, value);
        curve.Add(0.5f, end);
        return curve;
    }

    static int CreateCachedEffect(object?[] request) =>
        EffectManager
            .GetInst()
            .CreateEffect1(
                Convert.ToString(request[0])!,
                posType: Convert.ToInt32(request[1]),
                bindTrans: request[2] as Transform,
                targetPos: (Vector3)request[3]!,
                dir: (Vector3)request[4]!,
                ownID: Convert.ToInt32(request[5]),
                liveTime: Convert.ToSingle(request[6]),
                delayTime: Convert.ToSingle(request[7]),
                layer: Convert.ToInt32(request[8])
            );

    /// <summary>Called when the push of a hit is over: the soldier walks home, to a free slot further forward if there is one.</summary>
    void HurtEnd()
    {
        if (StartUnitMove)
            return;
        parent.ReleaseRoleNewPos(this);
        motion.Walk(SoldierMove.Walk, RoleMoveHelper.EVEN, curGridPos.X, curGridPos.Z, RETURN_SECONDS, false, false, 0, null);
    }

    void ShowTrail()
    {
        if (walkEffect != null)
        {
            walkEffect.SetActive(false);
            walkEffect.SetActive(true);
        }
        else if (!isCreateWalkEffect)
        {
            isCreateWalkEffect = true;
            ModelManager.GetInst().LoadModel(CHARGE_TRAIL, Layers.Default, OnTrailLoad);
        }
    }

    void OnTrailLoad(EngineObject? loaded, object?[]? param)
    {
        if (loaded is not GameObject trail)
            return;
        if (IsGone)
        {
            GameObjectUtil.DisposeGameObject(trail);
            return;
        }
        walkEffect = trail;
        trail.Transform.AttachTo(showPos("Bip001"));
        trail.SetActive(true);
    }

    /// <summary>Starts the fall after a random wait, so that several soldiers do not fall at the same instant.</summary>
    IEnumerator BeginDie(float endX)
    {
        yield return Pass(Rng.Range(0.05f, 0.2f));
        play(eRoleAnimaState.DIE);
        motion.Slide(SoldierMove.Fall, Position, Position with { X = endX }, FALL_SECONDS, DieShowEnd).Ease(FallEase);
    }

    void DieShowEnd()
    {
        if (GameObject.ActiveInHierarchy)
            StartTask(ShowDeath());
    }

    IEnumerator ShowDeath()
    {
        yield return Pass(0.3f);
        if (!string.IsNullOrEmpty(cfg.dle_effect))
            deathEffect = EffectManager
                .GetInst()
                .CreateEffect2(cfg.dle_effect, this, ownID: unitInfo.unitID, liveTime: DISSOLVE_SECONDS, layer: GameObject.Layer);
        StartBurnEffect(DISSOLVE_SECONDS);
        yield return Pass(DISSOLVE_SECONDS);
        OnShow(false);
    }

    IEnumerator Pass(float seconds) => BattleWait.Seconds(seconds, () => !motion.IsHeld);
}
