/*
 * Visual effects are started here by SkillStageHandler, which sets this component as its
 * EffectBehave. It records the handles from Fly and Wire under the acting unit, ignoring those not
 * above EffectManager.INVALID_EFFECT_ID, and passes EndBullet the handle stored in bulletDict for
 * a bullet index.
 */
namespace kq.skill;

/// <summary>Effects that fly from one unit to another, and lines between two. It sits beside the battle scene.</summary>
public class SkillEffectBehave : Component
{
    public int Fly(
        Role attacker,
        Role flyBeginer,
        Role? flyEnder,
        Vector3 targetPos,
        float fTime,
        EffectConfig effectCfg,
        int effectLayer,
        SkillShowConfig skillShowCfg
    ) => NotBuilt.Answer<int>();

    public int Wire(
        Role attacker,
        Role wiredBeginer,
        Role? wiredEnder,
        Vector3 targetPos,
        EffectConfig effectCfg,
        int effectLayer,
        Transform? startPos
    ) => NotBuilt.Answer<int>();

    public int StartBullet(Role attacter, Role flyBeginer, float speed, EffectConfig effectCfg, int effectLayer, float delay) =>
        NotBuilt.Answer<int>();

    public void EndBullet(int idx) => NotBuilt.Log();

    public void Cloaking(GameObject go, string orig, string dest) => NotBuilt.Log();
}
