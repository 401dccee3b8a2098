/*
 * The skill stage callbacks and battle notifications of ISkillStageHandler are received here, each
 * in a method that goes straight to NotBuilt.Log without reading its arguments. Update does
 * nothing per frame, so no state advances between calls. The two properties hold what the owner
 * assigns: Scene can be read from outside, while EffectBehave can be set from outside but read
 * only inside the class. No method here depends on an earlier call to another.
 */
using kq.battlescene;

namespace kq.skill;

public partial class SkillStageHandler : ISkillStageHandler
{
    public IBattleScene Scene { get; set; }
    public SkillEffectBehave EffectBehave { private get; set; }

    public void Awake() => NotBuilt.Log();

    public void Destroy() => NotBuilt.Log();

    public void Update() { }

    public void SkillStageStart(SkillActionData info) => NotBuilt.Log();

    public void SkillStageSing(SkillActionData info) => NotBuilt.Log();

    public void SkillStagePrepare(SkillActionData info) => NotBuilt.Log();

    public void SkillStageFly(SkillActionData info) => NotBuilt.Log();

    public void SkillStageBulletBegin(
        int tpid,
        uint attackerID,
        uint startID,
        uint targetID,
        int skillid,
        int bulletid,
        int bulletidx,
        float tm,
        Vector3 endPos
    ) => NotBuilt.Log();

    public void SkillStageBulletEnd(int bulletidx) => NotBuilt.Log();

    public void SkillStageAction(SkillActionData info) => NotBuilt.Log();

    public void SkillStageInterrupt(SkillActionData info) => NotBuilt.Log();

    public void SkillStageOwnInterruptOwn(SkillActionData info) => NotBuilt.Log();

    public void SkillStageEnd(SkillActionData info) => NotBuilt.Log();

    public void OnShowSkillStartEffect(SkillActionData info) => NotBuilt.Log();

    public void OnBattlePause(bool pause) => NotBuilt.Log();

    public void OnMainSkill(bool on, int unitID) => NotBuilt.Log();

    public void OnSuperMainSkill(bool on) => NotBuilt.Log();
}
