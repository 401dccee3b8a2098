using kq.battlescene;

namespace kq.skill;

/// <summary>Turns the stages of skill actions into poses, effects, bullets and cinematics. A handler lives as long as its scene.</summary>
public interface ISkillStageHandler
{
    IBattleScene Scene { get; set; }
    SkillEffectBehave EffectBehave { set; }

    /// <summary>Called after <see cref="Scene"/> is set, before everything else.</summary>
    void Awake();

    /// <summary>Ends a running cinematic and all subscriptions. Called when the scene goes, while its units still exist.</summary>
    void Destroy();

    void Update();
    void SkillStageStart(SkillActionData info);
    void SkillStageSing(SkillActionData info);
    void SkillStagePrepare(SkillActionData info);
    void SkillStageFly(SkillActionData info);
    void SkillStageBulletBegin(
        int tpid,
        uint attackerID,
        uint startID,
        uint targetID,
        int skillid,
        int bulletid,
        int bulletidx,
        float tm,
        Vector3 endPos
    );
    void SkillStageBulletEnd(int bulletidx);
    void SkillStageAction(SkillActionData info);
    void SkillStageInterrupt(SkillActionData info);
    void SkillStageOwnInterruptOwn(SkillActionData info);
    void SkillStageEnd(SkillActionData info);
    void OnShowSkillStartEffect(SkillActionData info);
    void OnBattlePause(bool pause);
    void OnMainSkill(bool on, int unitID);
    void OnSuperMainSkill(bool on);
}
