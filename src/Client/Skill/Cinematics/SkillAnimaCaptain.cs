/*
 * Poses a model next to the skill's target and ends the scene's darkening shortly before the skill
 * starts. Begin subscribes to status changes and schedules the object; Play then places it, starts
 * the light timer and hides the battle panel. Restore undoes the subscription, layer and timer,
 * while AnnounceEnd brings the panel back and reports the skill's end.
 */
using kq.evt;
using kq.model;

namespace kq.skill;

/// <summary>
/// The cinematic of a captain's skill: the captain appears beside the target, seen by the battle's own camera. Nothing here uses it;
/// <see cref="SkillStageHandler"/> plays every cinematic as a <see cref="SkillAnimaSuperMainSkill"/>.
/// </summary>
public class SkillAnimaCaptain(ISkillStageHandler stageHandler) : SkillAnimaBase(stageHandler)
{
    const float DISTANCE = 7;
    const float HEIGHT = 1.7f;
    const float DEPTH = -2.34f;
    const float SCALE = 0.9f;

    /// <summary>Milliseconds before the skill's start at which the darkening ends.</summary>
    const int LIGHT_AHEAD = 800;

    uint? lightTimer;

    public override void Begin(SkillActionData info)
    {
        Messenger.AddListener<LuaTableRef?>(BattleEventType.BATTLE_SKILL_STATUS_CHANGE, OnSkillStatus);
        base.Begin(info);
        if (!m_bEnd && SkillRows.Show((int)m_skillAction.skillid) is { } show)
            Schedule(show, "captainskill/", LayerConst.skillcam);
    }

    public override void SkillStageEnd()
    {
        base.SkillStageEnd();
        Messenger.Broadcast(ReleaseEvent, false);
    }

    protected override string ReleaseEvent => BattleEventType.BATTLE_RELEASE_CAPTAIN_SKILL;

    protected override void OnMissingObject() => EndDarkening();

    protected override void Play(GameObject obj)
    {
        if (Scene.GetRoleById(m_skillAction.target) is { } target)
            StandBeside(obj, target);
        int start = SkillRows.Skill((int)m_skillAction.skillid)?.starttm ?? 0;
        // The clamp comes before the cast, since a negative int would wrap to a huge delay: a
        // start of 2000 gives 1200, while 500 or a missing row gives 0.
        lightTimer = TimerManager.AddTimer((uint)Math.Max(0, start - LIGHT_AHEAD), 0, ReturnToLight);
        Scene.popTextPlayer?.DisposeAllText();
        HideBattlePanel();
    }

    protected override void Restore()
    {
        // Comes before the Playing check because Begin subscribes even when no show row is found
        // and nothing gets scheduled.
        Messenger.RemoveListener<LuaTableRef?>(BattleEventType.BATTLE_SKILL_STATUS_CHANGE, OnSkillStatus);
        if (!Playing)
            return;
        ReturnToLight();
        LoggerHelper.Debug("AnimaPlayOver");
    }

    protected override void AnnounceEnd()
    {
        Messenger.Broadcast(BattleEventType.BATTLE_SKILL_USE_END, m_skillAction);
        Messenger.Broadcast(UIEventType.BATTLE_SELF_ROLE_INIT, Scene.GetRoleListByType(battleSide.SELF));
        ShowBattlePanel();
        Messenger.Broadcast(ReleaseEvent, false);
        Messenger.Broadcast(BattleEventType.BATTLE_SKILL_ANIMA_PLAY, true);
    }

    /// <summary>
    /// A target at x 10 that is not on the own side puts the model at x 3 with yaw 90; one on the
    /// own side puts it at 17 with yaw 260.
    /// </summary>
    static void StandBeside(GameObject obj, Role target)
    {
        bool atEnemy = target.roleType != battleSide.SELF;
        var place = obj.Transform;
        place.LocalPosition = new Vector3(target.Position.X + (atEnemy ? -DISTANCE : DISTANCE), HEIGHT, DEPTH);
        place.LocalEulerAngles = place.LocalEulerAngles with { Y = atEnemy ? 90 : 260 };
        place.LocalScale = new Vector3(SCALE);
        if (obj.GetComponent<Animator>() is { } animator)
            animator.Culling = AnimatorCulling.AlwaysAnimate;
    }

    void EndDarkening() => Scene.cameraEffect?.isDark = false;

    /// <summary>
    /// Called by the timer and by Restore; clearing lightTimer keeps the second call from deleting
    /// the same timer again.
    /// </summary>
    void ReturnToLight()
    {
        SceneUtil.ChangeLayers(animaObj, LayerConst.DEFAULT);
        EndDarkening();
        if (lightTimer is { } timer)
            TimerManager.DelTimer(timer);
        lightTimer = null;
    }

    /// <summary>
    /// A null status does not equal 0, so it broadcasts nothing.
    /// </summary>
    void OnSkillStatus(LuaTableRef? status)
    {
        if (status?.ReadInt("skillStatus") == 0)
            Messenger.Broadcast(ReleaseEvent, false);
    }
}
