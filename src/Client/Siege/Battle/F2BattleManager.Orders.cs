// Orders, hit points and effects, passed on to the unit that they name. The city's manager replaces the virtual ones that concern it.
public partial class F2BattleManager
{
    // what an effect is bound to; any other number means a building
    private protected const int OnSoldier = 1;
    /// <summary>
    /// Only this value gives an effect no unit by design. The numbers 0 and 2 are not special, so
    /// EffectTarget looks up a building for them.
    /// </summary>
    const int Unbound = 3;

    /// <summary>
    /// A gid that getSoldier does not find makes this a silent no-op, so a script may send an order
    /// for a soldier that is already gone. The other one-line orders here treat a missing unit the
    /// same way; only the hit point changes log it.
    /// </summary>
    public void MoveSoldier(int gid, float x, float y, float tm, bool changedir, bool moveParent) =>
        getSoldier(gid)?.MoveTo(x, y, tm, changedir, moveParent);

    public void StopMove(int gid) => getSoldier(gid)?.StopMove();

    public void SoldierPause(int gid, bool pause, float tm) => getSoldier(gid)?.OnPause(pause, tm);

    public void SetSoldierBuffIcon(int gid, string spriteName, bool show) => getSoldier(gid)?.SetBuffIcon(spriteName, show);

    public void ChangeSoldierAniState(int gid, int state) => getSoldier(gid)?.PlayAnimation(state);

    public void SoldierUseSkill(int gid, int aniIndex) => getSoldier(gid)?.UseSkill(aniIndex);

    public virtual void SoldierPlayAttack(int gid, float time, float repeatTime) => getSoldier(gid)?.InvokePlayAttack(time, repeatTime);

    public virtual void SoldierStopInvoke(int gid) => getSoldier(gid)?.StopAllInvoke();

    /// <summary>
    /// Needs both units. With an unknown building the soldier is not called at all, so it keeps the
    /// target it had instead of getting null.
    /// </summary>
    public void SetSoldierAttackTarget(int soldierGid, int buildingGid)
    {
        if (getBuilding(buildingGid) is { } building)
            getSoldier(soldierGid)?.setAttackTarget(building);
    }

    /// <summary>
    /// Skips the soldier when the building is unknown, unlike TryToGetAttackPosForTroop, which
    /// still makes the call.
    /// </summary>
    public void SetSoldierAtkTargetAndMoveToSurroundPos(int soldierGid, int buildingGid, int SurroundMaxSearchNum)
    {
        if (getBuilding(buildingGid) is { } building)
            getSoldier(soldierGid)?.setAttackTargetAtStart(building, SurroundMaxSearchNum);
    }

    /// <summary>
    /// An unknown building does not stop this order: the soldier's tryToGetAttackPos is then called
    /// with null and has to cope with it.
    /// </summary>
    public void TryToGetAttackPosForTroop(int soldierGid, int buildingGid, int SurroundMaxSearchNum) =>
        getSoldier(soldierGid)?.tryToGetAttackPos(getBuilding(buildingGid), SurroundMaxSearchNum);

    /// <summary>
    /// The mirror of SetSoldierAttackTarget: here the soldier is looked up first, and an unknown
    /// one leaves the building's target as it was.
    /// </summary>
    public virtual void SetBuildingAttackTarget(int buildingGid, int soldierGid)
    {
        if (getSoldier(soldierGid) is { } soldier)
            getBuilding(buildingGid)?.setAttackTarget(soldier);
    }

    public virtual void BuildingPlayAttack(int gid, float time, float repeatTime) => getBuilding(gid)?.InvokePlayAttack(time, repeatTime);

    public virtual void BuildingStopInvoke(int gid) => getBuilding(gid)?.StopAllInvoke();

    public void BuildingPause(int gid, bool pause) => getBuilding(gid)?.OnPause(pause);

    public void ClearBuildingSurround(int gid) => getBuilding(gid)?.clearSurroundSoldiers();

    public void RemoveBuildingSurroundByGId(int gid, int soldierGid, int len) =>
        getBuilding(gid)?.removeSurroundSoldierByGid(soldierGid, len);

    public void BuildingHPChange(int gid, float curHp, float maxHp)
    {
        // The error is for an unknown gid only. A building that is found but has no Ctrl drops the
        // new values without a log entry.
        if (getBuilding(gid) is { } building)
            building.Ctrl?.HPChange(curHp, maxHp);
        else
            LoggerHelper.Error("Fight2: can't find a building what id is " + gid);
    }

    public virtual void SoldierHPChange(int gid, float curHp, float maxHp)
    {
        // As with buildings, a soldier without a Ctrl is passed over silently, and only a missing
        // soldier is logged.
        if (getSoldier(gid) is { } soldier)
            soldier.Ctrl?.HPChange(curHp, maxHp);
        else
            LoggerHelper.Error("Fight2: can't find a soldier what id is " + gid);
    }

    /// <summary>Plays a row of the effect table on a unit, or at <paramref name="pos"/> without one. Returns the effect's handle.</summary>
    /// <param name="targetType">1 a soldier, 3 nothing, else a building.</param>
    public virtual int PlayEffect(
        string effectName,
        int targetGId,
        int targetType,
        int ownId,
        Vector3 pos,
        float liveTime,
        float delayTime,
        Vector3 worldUp,
        float scale,
        int sortingOrder,
        bool alphaDispose,
        Vector3 forceAngle
    ) =>
        EffectManager
            .GetInst()
            .CreateEffect3(
                effectName,
                EffectTarget(targetGId, targetType),
                pos,
                worldUp,
                forceAngle,
                ownId,
                liveTime,
                delayTime,
                scale,
                sortingOrder,
                Layers.SlgMap,
                alphaDispose
            );

    /// <summary>
    /// Takes the handle that PlayEffect returned, not the gid of the unit that carries the effect.
    /// </summary>
    public virtual void RemoveEffect(int index) => EffectManager.GetInst().RemoveEffect(index);

    /// <summary>
    /// The type decides which lookup the gid goes to: gid 7 with type 1 gives the Body of soldier
    /// 7, with type 2 that of building 7. Null comes back for Unbound, but also for an unknown gid
    /// or a unit without a Body, and PlayEffect passes it on without telling these cases apart.
    /// </summary>
    private protected virtual Transform? EffectTarget(int gid, int targetType) =>
        targetType switch
        {
            OnSoldier => getSoldier(gid)?.Body,
            Unbound => null,
            _ => getBuilding(gid)?.Body,
        };
}
