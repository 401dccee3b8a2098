using kq.model;
using kq.res;

namespace kq.skill;

/// <summary>
/// Effects that fly from one unit to another, and wires: lines between two units. The component lives on the battle scene's object.
/// </summary>
public class SkillEffectBehave : Component
{
    public const int NO_WIRE = -1;

    const float BULLET_SECONDS = 60;

    /// <summary>The seconds between two updates of a wire. Each update counts as this long, however long the frame was.</summary>
    const float WIRE_STEP = 0.01f;

    /// <summary>
    /// Starts a flight that ends <paramref name="fTime"/> seconds after the effect has shown: one that leaves as a pause begins shows after the
    /// pause. Returns the effect's handle.
    /// </summary>
    /// <param name="flyEnder">The target. Without one, the flight ends at <paramref name="targetPos"/>.</param>
    public int Fly(
        Role attacker,
        Role flyBeginer,
        Role? flyEnder,
        Vector3 targetPos,
        float fTime,
        EffectConfig effectCfg,
        int effectLayer,
        SkillShowConfig skillShowCfg
    )
    {
        var start = StartPoint(attacker, flyBeginer, effectCfg);
        var direction = ((flyEnder?.GetBody()?.Position ?? targetPos) - start) with { Y = 0 };
        LoggerHelper.Debug($"fly from:{start},dir:{direction},time:{fTime}");
        bool atGround = skillShowCfg.paoshow.At(0) == 1;
        bool scattered = skillShowCfg.paoshow.At(1) >= 2;
        return Create(effectCfg, attacker, start, direction, effectLayer, OnShown);

        void OnShown(GameObject obj, int handle, object?[] _) =>
            obj.GetOrAdd<EffectTraceToTarget>().Begin(handle, flyEnder, targetPos, Time.Now + fTime, atGround, scattered);
    }

    /// <summary>Draws a line that follows both units. Returns the effect's handle, or <see cref="NO_WIRE"/>.</summary>
    /// <param name="wiredEnder">The unit at the line's end. Without one, the line ends at <paramref name="targetPos"/>.</param>
    /// <param name="startPos">The line's start, in place of the first unit's bone; may be null.</param>
    public int Wire(
        Role attacker,
        Role wiredBeginer,
        Role? wiredEnder,
        Vector3 targetPos,
        EffectConfig effectCfg,
        int effectLayer,
        Transform? startPos
    )
    {
        LoggerHelper.Debug($"wire begin:{effectCfg.id}");
        if (wiredBeginer.m_eRoleState == RoleState.DIE)
            return NO_WIRE;
        var start = startPos != null ? startPos : wiredBeginer.GetBone(attacker == wiredBeginer ? effectCfg.bind : SkillBones.TORSO);
        if (start == null)
        {
            Log.Error($"连线特效无绑定点:{effectCfg.id} attackerId:{attacker.cfg.id} wiredBeginerId:{wiredBeginer.cfg.id}");
            return NO_WIRE;
        }
        var end = wiredEnder?.GetBone(SkillBones.TORSO);
        return Create(effectCfg, attacker, start.Position, Vector3.Zero, effectLayer, OnShown);

        void OnShown(GameObject obj, int handle, object?[] _)
        {
            if (obj.GetComponentInChildren<LineRenderer>() == null)
            {
                LoggerHelper.Warning("invalid wire effect:" + obj.Name);
                return;
            }
            LoggerHelper.Debug($"wire onload:{obj.Name}");
            StartTask(ChangePosition(obj, effectCfg.lifetime / 1000, start, end, targetPos));
        }
    }

    /// <summary>Starts a flight along the x axis at a fixed speed. Returns the effect's handle.</summary>
    public int StartBullet(Role attacter, Role flyBeginer, float speed, EffectConfig effectCfg, int effectLayer, float delay)
    {
        var start = StartPoint(attacter, flyBeginer, effectCfg);
        var direction = speed < 0 ? -Vector3.UnitX : Vector3.UnitX;
        return Create(effectCfg, attacter, start, direction, effectLayer, OnShown, BULLET_SECONDS, delay);

        void OnShown(GameObject obj, int handle, object?[] _) => obj.GetOrAdd<EffectTraceToDir>().Begin(handle, Vector3.UnitX * speed);
    }

    public void EndBullet(int idx) => EffectManager.GetInst().RemoveEffect(idx);

    /// <summary>Replaces one shader by another on all renderers below the object.</summary>
    public void Cloaking(GameObject go, string orig, string dest) => AssetLoader2.Instance?.ReplaceShader(go, orig, dest);

    static int Create(
        EffectConfig effect,
        Role owner,
        Vector3 position,
        Vector3 direction,
        int layer,
        EffectPlayCallback onShown,
        float life = 0,
        float delay = 0
    ) =>
        EffectManager.GetInst().CreateEffect(effect.id, null, position, direction, (int)owner.unitInfo.unitID, life, delay, onShown, layer);

    /// <summary>
    /// Returns where a flight starts: the caster's bone that the row names, or the torso of another unit that passes it on.
    /// </summary>
    static Vector3 StartPoint(Role caster, Role beginner, EffectConfig effect)
    {
        if (caster != beginner)
        {
            if (beginner.GetBody() != null)
                return beginner.GetBone(SkillBones.TORSO)!.Position;
            Log.Error("飞行特效特效无QuGan绑定点,特效ID：" + effect.id);
        }
        else if (string.IsNullOrEmpty(effect.bind))
            Log.Error("飞行特效特效无绑定点,特效ID：" + effect.id);
        else if (beginner.GetBody() != null)
            return beginner.GetBone(effect.bind)!.Position;
        return beginner.Position;
    }

    /// <summary>
    /// A task that keeps a wire's ends on their bones. The task ends with the effect at the latest: the lines go back to the pool then, and
    /// may be another wire's.
    /// </summary>
    static IEnumerator ChangePosition(GameObject effect, float keepTime, Transform start, Transform? end, Vector3 targetPos)
    {
        var lines = effect.GetComponentsInChildren<LineRenderer>();
        for (float elapsed = 0; elapsed < keepTime; elapsed += WIRE_STEP)
        {
            foreach (var line in lines)
            {
                if (line == null || start == null || !line.Transform.IsChildOf(effect.Transform))
                    yield break;
                line.SetPoint(0, start.Position);
                line.SetPoint(1, end != null ? end.Position : targetPos);
            }
            yield return Wait.Seconds(WIRE_STEP);
        }
    }
}
