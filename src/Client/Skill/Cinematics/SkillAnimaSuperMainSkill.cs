using kq.battlescene;
using kq.evt;
using kq.model;

namespace kq.skill;

/// <summary>
/// The cinematic of a super skill: an object with its own camera and scenery is placed over the targets, whose bodies join its layer. The
/// battle's camera, panel and shadows are off meanwhile.
/// </summary>
public class SkillAnimaSuperMainSkill(ISkillStageHandler stageHandler) : SkillAnimaBase(stageHandler)
{
    public const int LAYER = LayerConst.fitskill;

    /// <summary>The <c>casttype</c> that takes all heroes of the side opposite to the caster's.</summary>
    const int ALL_OPPONENTS = 7;

    // paths of children in the cinematic's object
    const string HERO = "MainHero";
    const string TARGET_POINT = "pos1";
    const string CAMERA = "GameObject/Camera";

    readonly List<RoleOrigInfo> enemyList = [];
    MirrorCamera? mirror;

    /// <summary>
    /// True when the skill ends with this cinematic. It does not when the next cinematic follows, nor for a skill without an object of its own,
    /// which nobody sees end: the scripts time it.
    /// </summary>
    internal bool endsSkill;

    public override void Begin(SkillActionData info)
    {
        Messenger.AddListener(BattleEventType.ARENA_BATTLE_SKILL_BREAK, AnimaPlayOver);
        base.Begin(info);
        if (m_bEnd || SkillRows.Of(m_skillAction) is not var (skill, show))
            return;
        endsSkill = !string.IsNullOrEmpty(show.skillanim);
        bool byEnemy = Scene.GetRoleById(attackerID)?.roleType == battleSide.ENEMY;
        var targets =
            skill.casttype.At(0) == ALL_OPPONENTS
                ? Scene.GetRoleListByType(byEnemy ? battleSide.SELF : battleSide.ENEMY)
                : (m_skillAction.realTargets ?? []).Select(Scene.GetRoleById).OfType<Role>();
        foreach (var hero in targets)
            if (hero.unitInfo.unitID != attackerID && hero.GetBody() is { } body)
                enemyList.Add(new RoleOrigInfo(body.LocalPosition, body.LocalScale, body.LocalRotation, body.Parent, hero));
        ShowIconsOfOthers(false);
        Schedule(show, "superskill/", LAYER);
    }

    /// <summary>Puts the targets back as they stood at the beginning and switches the battle's camera on.</summary>
    public void doSwitch()
    {
        foreach (var captured in enemyList)
        {
            if (captured.role.GetBody() is not { } body)
                continue;
            Layers.SetTree(body.GameObject, LayerConst.DEFAULT);
            body.SetParent(captured.parent, false);
            body.LocalPosition = captured.origPos;
            body.LocalRotation = captured.origRot;
            body.LocalScale = captured.origScale;
        }
        Scene.cameraCtrl?.SetCameraEnable(true);
    }

    /// <summary>Registers a substitute for a hero, which takes its results until the end. Returns null for an id without a hero.</summary>
    public Role? CreateSingleRole(uint unitID)
    {
        if (Scene.GetRoleById(unitID) is not { } hero)
            return null;
        uint side = unitID >> 8;
        return Scene.superMainSkillRoles[unitID] = new Role
        {
            unitInfo = new t_BattleUnit_Client { unitID = unitID },
            cfg = hero.cfg,
            battleScene = Scene,
            name = "superMainSkillrole_" + unitID,
            roleType = side == 2 ? battleSide.ENEMY : battleSide.SELF,
            originalDir = side == 1 ? 0 : -1,
        };
    }

    protected override string ReleaseEvent => BattleEventType.BATTLE_RELEASE_SUPERMAIN_SKILL;

    protected override void Play(GameObject obj)
    {
        LoggerHelper.Debug($"supermain onload:{obj}");
        RenderSetting.SetShadow(false);
        mainHeroObj = obj.Transform.Find(HERO);
        if (Scene.GetRoleById(attackerID) is not { } caster)
        {
            DoClose();
            return;
        }
        bool byEnemy = caster.roleType == battleSide.ENEMY;
        obj.Transform.EulerAngles = new Vector3(0, byEnemy ? -90 : 90, 0);
        if (byEnemy)
            mirror = obj.Transform.Find(CAMERA)?.GameObject.GetOrAdd<MirrorCamera>();
        foreach (var captured in enemyList)
        {
            SceneUtil.ChangeLayers(captured.role.GetBody()?.GameObject, LAYER);
            captured.role.stance.Set(Halt.SuperSkill | Halt.Cinematic, false);
        }
        if (obj.Transform.Find(TARGET_POINT) is { } point)
            obj.Transform.Position = CentreOfTargets() - point.Position;
        Scene.cameraCtrl?.SetCameraEnable(false);
        Scene.popTextPlayer?.DisposeAllText();
        LoggerHelper.Debug("begin superskill");
        HideBattlePanel();
    }

    protected override void Restore()
    {
        Messenger.RemoveListener(BattleEventType.ARENA_BATTLE_SKILL_BREAK, AnimaPlayOver);
        if (endsSkill)
            Scene.EndSuperSkill(); // before the events, since a script may answer them with the next super skill
        if (!Playing)
        {
            ShowIconsOfOthers(true);
            return;
        }
        LoggerHelper.Debug($"supermain over:{animaObj}");
        DoClose();
        EngineObject.DestroyImmediate(mirror);
        Scene.superMainSkillRoles.Clear();
        RenderSetting.SetShadow(true);
    }

    protected override void AnnounceEnd()
    {
        Messenger.Broadcast(ReleaseEvent, false);
        Messenger.Broadcast(BattleEventType.BATTLE_SKILL_USE_END, m_skillAction);
        ShowBattlePanel();
        Messenger.Broadcast(BattleEventType.BATTLE_SKILL_ANIMA_PLAY, true);
    }

    void DoClose()
    {
        ShowIconsOfOthers(true);
        animaObj?.SetActive(false);
        foreach (var captured in enemyList)
            SceneUtil.ChangeLayers(captured.role.GetBody()?.GameObject, LayerConst.DEFAULT);
    }

    void ShowIconsOfOthers(bool show)
    {
        foreach (var (id, hero) in Scene.allRoles)
            if (id != attackerID && !enemyList.Exists(captured => captured.role == hero))
                hero.ctrl?.setHeadBuffIconShow(show);
    }

    /// <summary>Returns the centre of the targets' bounding box, at the height of the last target.</summary>
    Vector3 CentreOfTargets()
    {
        Vector3[] positions = [.. enemyList.Select(captured => captured.role.Position)];
        return positions.Length == 0 ? Vector3.Zero : Bounds.Around(positions).Center with { Y = positions[^1].Y };
    }

    /// <summary>A target, and the local values of its body at the beginning.</summary>
    readonly record struct RoleOrigInfo(Vector3 origPos, Vector3 origScale, Quaternion origRot, Transform? parent, Role role);
}
