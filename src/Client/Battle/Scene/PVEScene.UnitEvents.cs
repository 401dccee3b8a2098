using kq.evt;
using kq.model;

namespace kq.battlescene;

// What happens to a unit: states, hits, hit points, buffs, removal.
public partial class PVEScene
{
    // rows of the colour table
    const int KILL_RAGE_COLOR = 10;
    const int HIT_DOWN_COLOR = 23;

    // the states of OnUnitStateChange
    const int REVIVED = 0;
    const int KILLED = 1;
    const int COPY_KILLED = 2;

    const int MANA = 2;
    const int HEALING_MECHANISM = 2;
    const float DISSOLVE_SECONDS = 1;

    /// <param name="state">0 revives, 1 kills, 2 kills only the cinematic's copy. Every state is announced as a kill.</param>
    public override void OnUnitStateChange(uint unitID, int state)
    {
        if (GetRoleById(unitID) is not { } role)
            return;
        if (state is REVIVED or KILLED)
            role.SetRoleState(state == REVIVED ? RoleState.ALIVE : RoleState.DIE);
        if (state is KILLED or COPY_KILLED)
            SuperCopyOf(unitID)?.SetRoleState(RoleState.DIE);
        Messenger.Broadcast(BattleEventType.UNIT_BE_KILL, unitID);
    }

    public override void OnUnitReset(uint unitID) => FindUnit(unitID)?.Reset();

    public override void OnUnitSetActive(uint unitID, bool active) => GetRoleById(unitID)?.Show(active);

    public override void OnShowAttack(uint unitID) => RequireRole(unitID).showAttack();

    // hit points and hits

    /// <param name="changeType">1 hit points, 2 mana, which has no bar, 3 rage.</param>
    public override void OnUnitHpMpChange(uint unitID, int changeType, uint value, int change)
    {
        if (GetRoleById(unitID) is not { } role)
            return;
        switch (changeType)
        {
            case BloodItem.HP:
                role.unitInfo.hp = NotNegative(value, role.unitInfo.hpMax);
                role.ctrl?.UpdateHBar(changeType);
                break;
            case MANA:
                role.unitInfo.mp = value;
                break;
            case BloodItem.ANGER:
                role.unitInfo.anger = NotNegative(value, role.unitInfo.angerMax);
                role.ctrl?.UpdateHBar(changeType);
                break;
        }
    }

    /// <summary>A script that subtracts more than is left hands over a negative number, which arrives here as a huge one.</summary>
    static uint NotNegative(uint value, uint max) => value > max && (int)value < 0 ? 0 : value;

    /// <summary>
    /// Does nothing: scripts report a formation's hit points to the formation itself, which they find in its script table.
    /// </summary>
    public override void OnSoldierUnitHpMpChange(uint unitID, int changeType, uint value, uint change, uint soldierCount) { }

    public override void OnSoldierUnitUpdateInitHp(uint unitID, uint maxHp, uint singleCount) =>
        (GetUnitById(unitID) as SoldierUnit)?.UpdateInitHp(maxHp, singleCount);

    /// <summary>
    /// Plays the skill's hit effect; also the target's reaction and the sound, unless the skill heals or the attacker has no model.
    /// </summary>
    public override void OnUnitBeAttack(uint attackerID, uint targetID, int skillId, int mecType)
    {
        var tables = ConfigAsset.Instance;
        var attacker = GetRoleById(attackerID);
        var target = SuperCopyOf(targetID) ?? GetRoleById(targetID);
        if (target?.ctrl is not { } ctrl || tables.GetById<SkillShowConfig>(skillId) is not { } show)
            return;
        if (tables.GetById<SkillMecConfig>(mecType) is { isNotHit: 1 })
            return;
        bool refined = attacker != null && attacker.unitInfo.hero.godSkillRefineSkillID == skillId;
        PlayHitEffect(target, show.hit, refined ? LayerConst.fitskill : LayerConst.DEFAULT);

        bool heals = tables.GetById<SkillConfig>(skillId)?.mec(1) is [var kind, ..] && (int)kind == HEALING_MECHANISM;
        if (attacker?.GetBody() == null || heals)
            return;
        ctrl.ShowHit("head", Ground.Direction(attacker.Position, target.Position), 2);
        Messenger.Broadcast(BattleEventType.UNIT_BE_ATTACK, targetID);
        if (!string.IsNullOrEmpty(show.hitSound))
            Messenger.Broadcast(AudioEventType.PLAY_SOUND, show.hitSound, 0f);
    }

    /// <summary>Shows the rage that a kill earns the player's hero, from its third breakthrough on.</summary>
    public override void OnUnitKillOne(int attackerID, int targetID, int recoverType, int recoverValue)
    {
        if (GetRoleById((uint)attackerID) is { roleType: battleSide.SELF, cfg.angerkill: not 0, unitInfo.hero.breakLevel: > 2 } hero)
            ShowPopText(hero.unitInfo.unitID, "+" + hero.cfg.angerkill, KILL_RAGE_COLOR);
    }

    /// <summary>Shows the floating text of a knock-down. The string is empty: the colour row's look carries the meaning.</summary>
    public override void OnHitdown(uint unitID) => ShowPopText(RequireRole(unitID).unitInfo.unitID, "", HIT_DOWN_COLOR);

    public override void onShowSuperSkillBar(float unitID, float remaining, float total) =>
        GetRoleById((uint)unitID)?.ctrl?.ShowSuperSkillbar((total - remaining) / total);

    // buffs

    public override void OnUnitBuffChange(LuaTableRef change)
    {
        uint unitID = change.ReadUInt("unitID");
        var dealType = (BuffDealType)change.ReadInt("tp");
        var buff = ReadBuff(change);
        if (RoleCtrl.FindBuffRow(buff.m_nBuffID) is not { } row || GetRoleById(unitID) is not { } role)
            return;
        role.ctrl?.ChangeBuff(buff, dealType, LayerConst.DEFAULT);
        // the copy gets a record of its own, since a record holds the handles of its effects
        if (RoleCtrl.SoleEffectRow(row) is { superskillshow: 1 })
            SuperCopyOf(unitID)?.ctrl?.ChangeBuff(ReadBuff(change), dealType, LayerConst.fitskill);
    }

    // removal

    /// <param name="state">The unit's new state; every value but 2 (knocked off the field) is ignored.</param>
    /// <param name="type">0 throws the hero off the field; with any other type the hero dies and dissolves.</param>
    public override void OnUnitFly(uint unitID, int state, int type, float duration, Vector3 destPos)
    {
        if (state != (int)RoleState.FLY)
            return;
        if (type != 0)
        {
            OnUnitRemove(unitID);
            return;
        }
        var role = RequireRole(unitID);
        role.SetRoleState(RoleState.FLY);
        role.Fly(duration, destPos);
    }

    /// <summary>Lets the hero die, dissolve and give its model back. The hero stays registered.</summary>
    public override void OnUnitRemove(uint unitID)
    {
        var role = RequireRole(unitID);
        role.curDestroyTm = role.roleDestroyTime = ROLE_DESTROY_TIME;
        role.destroyAction1 = DissolveDead;
        role.destroyAction2 = DisposeDead;
        role.SetRoleState(RoleState.DIE);
    }

    /// <summary>Cancels the countdown of <see cref="OnUnitRemove"/>, so that the hero stays on the field.</summary>
    public override void BreakDestroyHero(uint unitID)
    {
        if (GetRoleById(unitID) is { } role)
            role.destroyAction1 = role.destroyAction2 = null;
    }

    public override void OnDelayUnitRemove(uint unitID, float delay)
    {
        if (GetRoleById(unitID) is { ctrl: not null } role)
            role.RemoveAfter(delay / 1000);
    }

    static BuffData ReadBuff(LuaTableRef change)
    {
        var buff = new BuffData
        {
            m_nBuffID = change.ReadInt("buffID"),
            m_markLayers = change.ReadInt("markLayers"),
            m_overlayCount = change.ReadInt("overlayCount"),
        };
        using var mechanics = change.ReadTable("buffMec");
        foreach (var mechanic in mechanics?.Tables() ?? [])
            buff.m_listMecData.Add(new BuffMecData { mecID = mechanic.ReadInt("mecID"), param0 = mechanic.ReadInt("param0") });
        return buff;
    }

    /// <summary>The copy that stands in for a hero in a cinematic.</summary>
    Role? SuperCopyOf(uint unitID) => superMainSkillRoles.GetValueOrDefault(unitID);

    void PlayHitEffect(Role target, string? effectID, int layer)
    {
        if (string.IsNullOrEmpty(effectID) || ConfigAsset.Instance.GetById<EffectConfig>(effectID) is not { } row)
            return;
        uint id = target.unitInfo.unitID;
        var effects = EffectManager.GetInst();
        effects.CreateEffect(effectID, target.bp?.point_hit?.Transform, target.Position, ownID: (int)id, layer: layer);
        if (SuperCopyOf(id) is { } copy)
            effects.CreateEffect(effectID, copy.GetBone(row.bind), Vector3.Zero, ownID: (int)id, layer: LayerConst.fitskill);
    }

    void DissolveDead(uint unitID)
    {
        if (GetRoleById(unitID) is { isDead: true } role)
            role.ctrl?.StartBurnEffect(DISSOLVE_SECONDS);
    }

    void DisposeDead(uint unitID)
    {
        if (GetRoleById(unitID) is not { } role)
            return;
        role.ctrl?.EndBurnEffect();
        if (role.isDead)
            role.Dispose();
    }
}
