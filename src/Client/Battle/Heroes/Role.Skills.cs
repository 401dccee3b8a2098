using kq.model;
using kq.skill;

namespace kq;

// Animations and skills, and the effects that end with them.
public partial class Role
{
    /// <summary>A skill that was asked for before the model was there is played if it is younger than this many seconds.</summary>
    const float PENDING_SKILL_SECONDS = 0.5f;

    /// <summary>True while a pause of the animation is pending until the running skill action ends.</summary>
    public bool triggerPauseAnim;

    /// <summary>True while the hero's main skill runs.</summary>
    internal bool curUseDaZhao;

    readonly List<int> listTagEffect = [];

    /// <summary>Effects that end when the next stage starts, or at an interruption.</summary>
    readonly List<int> listInterruptDelEffect = [];

    /// <summary>Effects of a main skill on the field, which end only at an interruption.</summary>
    readonly List<int> listInterruptDelMapEffect = [];
    internal readonly Blow blow;

    /// <summary>The last state asked for through <see cref="PlayAnimation"/>.</summary>
    internal int curAnimStatus { get; private set; }

    /// <summary>The last <see cref="SkillActionCode"/> that the scene passed on.</summary>
    internal int skillAction { get; private set; } = -1;

    public virtual bool PlayAnimation(int eStatus)
    {
        curAnimStatus = eStatus;
        ctrl?.play(eStatus);
        return true;
    }

    /// <summary>Does nothing, like <see cref="SetSpeed"/>: the time scale carries the battle's speed.</summary>
    public void SetAnimationSpeed(float speed) { }

    public void SetSpeed(float speed) { }

    public void SetAnimInt(int id, int val) => ctrl?.SetAnimInt(id, val);

    public void SetAnimFloat(int id, float val) => ctrl?.SetAnimFloat(id, val);

    public void SetAnimBool(int id, bool val) => ctrl?.SetAnimBool(id, val);

    public void SetAnimTrigger(int id) => ctrl?.SetAnimTrigger(id);

    /// <summary>Plays the attack repeatedly, without a target.</summary>
    public void showAttack() => ctrl?.showAttick();

    public void ToGray(bool isTure) => ctrl?.roleRender.toGray(isTure);

    /// <summary>Notes the step of the skill action. The start of a skill cancels a pending pause of the animation.</summary>
    public void SetSkillAction(int action)
    {
        skillAction = action;
        if (action != SkillActionCode.START || !triggerPauseAnim)
            return;
        triggerPauseAnim = false;
        stance.Stop(false);
    }

    /// <summary>
    /// Called when the hero is back from its skill: a pending pause of the animation begins. With a freezing buff the pause lasts as long as
    /// the buff, else until the hero's next order.
    /// </summary>
    public void OnTriggerAnim()
    {
        if (!triggerPauseAnim)
            return;
        triggerPauseAnim = false;
        ctrl?.play(eRoleAnimaState.IDLE);
        if (HasBuffMechanic(BuffMecType.BUFFMEC_ICEBOUND))
            stance.Freeze(true);
        else
            stance.Stop(true);
    }

    [LuaHidden]
    public void ReleaseSkill(uint stage, SkillShowConfig showCfg, Vector3 dir, float fTime, SkillConfig? skillCfg, int skillactid)
    {
        // whoever is sent into a skill takes part: a super skill names no caster, and a main skill may summon helpers
        stance.Set(Halt.SuperSkill | Halt.MainSkill, false);
        if (ctrl != null)
            ctrl.ReleaseSkill(stage, showCfg, dir, fTime, skillCfg, skillactid);
        else
        {
            blow.Ask(new PendingReleaseSkill(stage, showCfg, dir, fTime, skillCfg, Time.Now, skillactid), isSeen: false);
            if (isModelMissing)
                blow.GiveUp();
        }
    }

    /// <summary>
    /// <see cref="ReleaseSkill"/> for scripts, which have rows of their own: each of the two rows is given as its id, or as a table with
    /// that "id".
    /// </summary>
    [LuaVisible("ReleaseSkill")]
    public void ReleaseScriptSkill(uint stage, object showCfg, Vector3 dir, float fTime, object? skillCfg, int skillactid)
    {
        int showId = RowId(showCfg);
        var show =
            ConfigAsset.Instance.GetById<SkillShowConfig>(showId) ?? throw new KeyNotFoundException($"SkillShowConfig has no row {showId}");
        ReleaseSkill(stage, show, dir, fTime, ConfigAsset.Instance.GetById<SkillConfig>(RowId(skillCfg)), skillactid);

        static int RowId(object? row)
        {
            using var table = row as LuaTableRef;
            return table?.ReadInt("id") ?? Convert.ToInt32(row);
        }
    }

    public void ReleaseRunSkill(int _skillId) => ctrl?.ReleaseRunSkill(_skillId);

    public void OnSkillStageStart()
    {
        RemoveEffects(listInterruptDelEffect);
        ctrl?.OnSkillStageStart();
    }

    public void OnSkillStageInterrupt()
    {
        RemoveEffects(listInterruptDelEffect);
        RemoveEffects(listInterruptDelMapEffect);
        ctrl?.OnSkillStageInterrupt();
    }

    /// <summary>Tags an effect, for <see cref="RemoveTagEffect"/>.</summary>
    public void SaveEffect(int effectIndex) => listTagEffect.Add(effectIndex);

    public void SaveInterruptEffect(int effectID) => listInterruptDelEffect.Add(effectID);

    public void SavemInterruptDelMapEffect(int effectID) => listInterruptDelMapEffect.Add(effectID);

    /// <summary>
    /// Forgets the main skill's effects on the field, so that they live on. Called when the skill has ended as it should.
    /// </summary>
    public void ClearInterruptDelMapEffect() => listInterruptDelMapEffect.Clear();

    public void RemoveTagEffect() => RemoveEffects(listTagEffect);

    internal bool HasBuffMechanic(BuffMecType mechanic) => m_mapBuffData.Values.Any(buff => buff.Has(mechanic));

    internal static void RemoveEffects(List<int> handles)
    {
        foreach (int handle in handles)
            EffectManager.GetInst().RemoveEffect(handle);
        handles.Clear();
    }

    /// <summary>Calls a function of the unit's script table. A failure is logged, not thrown.</summary>
    internal void CallScript(string function, params object?[] args)
    {
        try
        {
            unitInfo.ctrl?.Call(function, args);
        }
        catch (Exception e)
        {
            LoggerHelper.Except(e, $"{function} of unit {unitInfo.unitID}");
        }
    }
}

/// <summary>A skill that a script has asked a hero for.</summary>
/// <param name="skillactid">The action id under which the hit moments are reported.</param>
sealed record PendingReleaseSkill(
    uint stage,
    SkillShowConfig showCfg,
    Vector3 dir,
    float fAnimaLiveTime,
    SkillConfig? skillCfg,
    float addTime,
    int skillactid
);
