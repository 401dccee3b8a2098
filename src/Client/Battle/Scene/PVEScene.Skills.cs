namespace kq.battlescene;

// Skill actions, stages and waves.
public partial class PVEScene
{
    public override void OnSkillAction(LuaTableRef action) => NotBuilt.Log();

    public override void OnSkillResult(
        uint attackerid,
        uint targetid,
        int skillid,
        int result,
        uint param0,
        uint param1,
        uint param2,
        uint param3,
        uint param4,
        uint param5,
        uint param6,
        uint param7,
        uint param8,
        uint param9
    ) =>
        m_skillResultHandler.OnSkillResult(
            attackerid,
            targetid,
            skillid,
            result,
            param0,
            param1,
            param2,
            param3,
            param4,
            param5,
            param6,
            param7,
            param8,
            param9
        );

    public override void OnStartBullet(
        int tpid,
        uint attackerID,
        uint startID,
        uint targetID,
        int skillid,
        int bulletid,
        int bulletidx,
        float tm,
        Vector3 endPos
    ) => m_skillStageHandler.SkillStageBulletBegin(tpid, attackerID, startID, targetID, skillid, bulletid, bulletidx, tm, endPos);

    public override void OnEndBullet(int bulletidx) => m_skillStageHandler.SkillStageBulletEnd(bulletidx);

    public override void OnBattleStageChange(int stage, int change) => NotBuilt.Log();

    public override void ShowWin() { }

    public override RoleCtrl? findTarget(RoleCtrl ctrl) => NotBuilt.Answer<RoleCtrl?>();

    public override Vector3 GetSideCenterPos(int side, int rangeType) => NotBuilt.Answer<Vector3>();

    void OnWaveChange(LuaTableRef wave) => NotBuilt.Log();

    void OnWinnerPassiveSkill(string battleType, string side, string skillId) => NotBuilt.Log();

    void OnRoleBackEnd(string unitID) => NotBuilt.Log();
}
