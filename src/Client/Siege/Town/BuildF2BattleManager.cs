using kq.city;

/// <summary>
/// The fight in the home city, on the city map's object: the siege's shots and effects between the city's own buildings and the soldiers
/// of its <see cref="BuildRoleManager"/>. An id that names nothing is ignored.
/// </summary>
[LuaVisible]
public class BuildF2BattleManager : F2BattleManager, ICityFight
{
    /// <summary>The city map. Hides the base class's field for the siege map, which this manager does not use.</summary>
    public new BuildMapManager? mapManager;

    [Authored]
    public BuildRoleManager? roleManager;

    private protected override Fight2MapManager? Map => null;

    private protected override int BulletOrder => mapManager?.BulletOrder ?? 0;

    private protected override DiamondGrid ShotGrid => mapManager?.Grid ?? default;

    public override void SetBuildingAttackTarget(int buildingGid, int soldierGid)
    {
        if (TargetSoldier(soldierGid) is { } soldier)
            BuildBuildingUtil.GetBuildingSrc(buildingGid)?.setAttackTarget(soldier);
    }

    public override void BuildingPlayAttack(int gid, float time, float repeatTime) =>
        BuildBuildingUtil.GetBuildingSrc(gid)?.InvokePlayAttack(time, repeatTime);

    public override void BuildingStopInvoke(int gid) => BuildBuildingUtil.GetBuildingSrc(gid)?.StopAllInvoke();

    public override void SoldierHPChange(int gid, float curHp, float maxHp) => TargetSoldier(gid)?.Ctrl?.HPChange(curHp, maxHp);

    public void SetSoldierLookAt(int gid, Vector2 pos) => TargetSoldier(gid)?.LookAt(pos);

    public void SetSoldierAttack(int gid, bool value) => TargetSoldier(gid)?.SetSoldierAttack(value);

    void ICityFight.BecomeCurrent() => BuildF2Util.battleManager = this;

    void ICityFight.DestroyAllSoldiers()
    {
        roleManager?.DestroyAllSoldiers();
        RemoveEverything();
    }

    protected override void OnCreated() => mapManager = GetComponent<BuildMapManager>();

    private protected override F2Soldier? TargetSoldier(int gid) => roleManager?.GetSoldierByGid(gid);

    private protected override Func<Vector3?>? AttackPointOf(int gid) =>
        BuildBuildingUtil.GetBuildingSrc(gid) is { } building ? () => building.Ctrl != null ? building.Ctrl.getAttackPoint() : null : null;

    /// <summary>Returns what an effect is bound to. The city has no target type for "unbound": all types but 1 mean a building.</summary>
    private protected override Transform? EffectTarget(int gid, int targetType) =>
        targetType == OnSoldier ? TargetSoldier(gid)?.Body : BuildBuildingUtil.GetBuildingSrc(gid)?.Body;
}
