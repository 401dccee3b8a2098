using kq.config;
using kq.model;
using kq.skill;

namespace kq.battlescene;

// Skill actions and results go to the two skill handlers; stages and waves of the battle; the queries of skills and of the heroes' AI.
public partial class PVEScene
{
    const float MAIN_SKILL_GROWTH = 1.25f;
    const float GROW_SECONDS = 0.3f;
    const float SHRINK_SECONDS = 0.6f;

    // stages of a battle, and their changes
    const int STAGE_OPENING = 0;
    const int STAGE_HEROES = 1;
    const int STAGE_FORMATIONS = 2;
    const int BEGINS = 0;
    const int ENDS = 1;

    // range types that choose a row of a side
    const int BACK_ROW = 5;
    const int FRONT_ROW_FIRST = 7;
    const int BACK_ROW_FIRST = 8;

    const float FARTHEST_TARGET = 100000;

    /// <summary>Whether the present stage shows the bars of heroes and of formations. Units that join it get theirs accordingly.</summary>
    bool heroBarsShown;
    bool formationBarsShown;

    public int _wave { get; private set; }
    public int _totalWaveNum { get; private set; } = 1;

    /// <summary>The candidates of <see cref="findTarget"/>: the registered heroes that fight by themselves.</summary>
    public IEnumerable<uint> allSoldier => allRoles.Where(entry => entry.Value.unitInfo.isSoldier).Select(entry => entry.Key);

    public override void OnSkillAction(LuaTableRef table)
    {
        actionData.Reset(table);
        if (FindUnit(actionData.unitid) is not { } unit)
            return;
        // read now: a listener of the stage may send the next action
        var mainSkillHero = actionData.skilltype == SkillKind.MAIN ? unit as Role : null;
        switch (actionData.action)
        {
            case SkillActionCode.START:
                unit.SetSkillAction(SkillActionCode.START);
                m_skillStageHandler.SkillStageStart(actionData);
                GrowForMainSkill(mainSkillHero);
                if (unit is SoldierUnit)
                    m_skillStageHandler.OnShowSkillStartEffect(actionData);
                break;
            case SkillActionCode.SING:
                m_skillStageHandler.SkillStageSing(actionData);
                break;
            case SkillActionCode.PREPARE:
                m_skillStageHandler.SkillStagePrepare(actionData);
                break;
            case SkillActionCode.FLY:
                m_skillStageHandler.SkillStageFly(actionData);
                break;
            case SkillActionCode.ACTION:
                m_skillStageHandler.SkillStageAction(actionData);
                break;
            case SkillActionCode.SHRINK or SkillActionCode.BROKEN:
                ShrinkAfterMainSkill(mainSkillHero);
                break;
            case SkillActionCode.END:
                m_skillStageHandler.SkillStageEnd(actionData);
                unit.SetSkillAction(SkillActionCode.END);
                ShrinkAfterMainSkill(mainSkillHero);
                break;
        }
    }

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

    public override void OnBattleStageChange(int stage, int change)
    {
        curSceneInfo?.stageState = (uint)stage;
        if (change is not (BEGINS or ENDS))
            return;
        bool begins = change == BEGINS;
        if (stage == STAGE_OPENING && begins)
        {
            RevertCameraAfterFade();
            ReturnOwnHeroes();
        }
        if (begins && stage is (STAGE_OPENING or STAGE_HEROES))
        {
            ShowHeroBars(true);
            ShowFormationBars(false);
        }
        else if (stage == STAGE_HEROES)
            ShowHeroBars(false);
        else if (stage == STAGE_FORMATIONS)
            ShowFormationBars(begins);
    }

    /// <summary>Does nothing; scripts still call this method, and show the victory themselves.</summary>
    public override void ShowWin() { }

    /// <summary>
    /// Returns the nearest living opponent within the asker's <c>finddis</c> that has begun to fight; of two equally near, the one listed
    /// first.
    /// </summary>
    public override RoleCtrl? findTarget(RoleCtrl asker)
    {
        RoleCtrl? nearest = null;
        float bound = Math.Min(FARTHEST_TARGET, asker.finddis);
        foreach (uint id in allSoldier)
        {
            if (GetRoleById(id)?.ctrl is not { } other || other.sid == asker.sid || other.isdie || !other.startMoveToPos)
                continue;
            float distance = Vector3.Distance(asker.Transform.Position, other.Transform.Position);
            if (distance >= bound)
                continue;
            nearest = other;
            bound = distance;
        }
        return nearest;
    }

    /// <summary>The middle of a side's front or back row. Only heroes stand in a back row.</summary>
    public override Vector3 GetSideCenterPos(int side, int rangeType)
    {
        bool right = side == 2;
        bool back = rangeType switch
        {
            BACK_ROW => true,
            FRONT_ROW_FIRST => !HasLivingHero(side, right ? 0 : -1),
            BACK_ROW_FIRST => HasLivingHero(side, right ? 1 : -2),
            _ => false,
        };
        if (back && curSceneInfo?.stageState == STAGE_HEROES)
            return right ? centerPos_back_right : centerPos_back_left;
        return right ? centerPos_front_right : centerPos_front_left;
    }

    void OnWaveChange(LuaTableRef wave)
    {
        using var table = wave;
        var effects = EffectManager.GetInst();
        effects.RemoveAllEffect();
        _wave = table.ReadInt("curWaveNum");
        _totalWaveNum = table.ReadInt("totalWaveNum");
        if (allRoles.Count == 0)
            return;
        foreach (var hero in allRoles.Values)
            hero.curUseDaZhao = false;
        HaltAll(Halt.MainSkill, false);
        cameraEffect?.isDark = false;
        effects.UpDateAllEffectLayer(LayerConst.DEFAULT);
    }

    /// <summary>A hero is back from the move that went with its skill.</summary>
    void OnRoleBackEnd(string unitID)
    {
        if (uint.TryParse(unitID, out uint id))
            GetRoleById(id)?.OnTriggerAnim();
    }

    /// <summary>
    /// Shows the bonus that the formations of a side get from their heroes' victory. All three arguments are decimal numbers.
    /// </summary>
    void OnWinnerPassiveSkill(string battleType, string side, string skillId)
    {
        int type = int.Parse(battleType);
        var winner = int.Parse(side) == 1 ? battleSide.SELF : battleSide.ENEMY;
        var rows = ConfigAsset.Instance.getByField<JiangZhanShengLiJiaChengConfig>("skillid", int.Parse(skillId));
        if (rows.Find(row => row.fubenType == type) is not { } bonus)
            return;
        var font = ConfigAsset.Instance.GetById<FightFloatingFontConfig>(bonus.descword);
        foreach (var formation in Formations.Where(formation => formation.roleType == winner))
        {
            uint id = formation.unitInfo.unitID;
            foreach (var soldier in formation.Soldiers)
                EffectManager
                    .GetInst()
                    .CreateEffect(
                        bonus.buffeffect,
                        soldier.showPos("5"),
                        Vector3.Zero,
                        ownID: (int)id,
                        liveTime: 1,
                        layer: LayerConst.DEFAULT
                    );
            popTextPlayer?.AddPopTextNew(id, formation.unitInfo.sid, "", formation.popTextPosition, font);
        }
    }

    IEnumerable<SoldierUnit> Formations => allSoldierUnits.Values.OfType<SoldierUnit>();

    static void GrowForMainSkill(Role? hero)
    {
        if (hero?.ctrl is { } ctrl)
            ctrl.OnRoleTweenScale(GROW_SECONDS, ctrl.heroInitScaleNum * MAIN_SKILL_GROWTH, false);
    }

    static void ShrinkAfterMainSkill(Role? hero)
    {
        hero?.ClearInterruptDelMapEffect();
        hero?.ctrl?.OnRoleTweenScale(SHRINK_SECONDS, 1, true);
    }

    /// <summary>Fades the picture and then restores the camera's battle preset. The camera keeps its centre.</summary>
    void RevertCameraAfterFade() =>
        cameraEffect?.StartImgFade(() =>
        {
            if (Alive(this))
                cameraCtrl?.RevertBattleScene();
        });

    void ReturnOwnHeroes()
    {
        foreach (var hero in GetRoleListByType(battleSide.SELF).Where(hero => !hero.isDead))
        {
            hero.Show(true);
            hero.ctrl?.StopAt(new Vector2(hero.originalPos.X, hero.originalPos.Z));
        }
    }

    void ShowHeroBars(bool show)
    {
        heroBarsShown = show;
        foreach (var hero in allRoles.Values)
            hero.ShowHbar(show);
    }

    void ShowFormationBars(bool show)
    {
        formationBarsShown = show;
        foreach (var formation in Formations)
            ShowBar(formation);
    }

    /// <summary>Shows or hides a formation's bar, as the stage has it. A troop that has fallen has none.</summary>
    void ShowBar(SoldierUnit formation) => formation.ShowHbar(formationBarsShown && formation.SoldierCurHp > 0);

    bool HasLivingHero(int side, int column) =>
        allRoles.Values.Any(hero => hero.unitInfo.sid == side && hero.m_eRoleState == RoleState.ALIVE && hero.unitInfo.gridPos.x == column);
}
