using kq.skill.SkillAnimaShow;

namespace kq.skill;

/// <summary>
/// The moving bullets of a battle. Bullets run on the self clock: during a main skill only those fly on that were shot in that skill. Main
/// thread only.
/// </summary>
public class SkillBullet
{
    /// <summary>The life time of a bullet's effect, longer than any flight: a bullet removes its effect itself.</summary>
    const float EFFECT_SECONDS = 600;
    const int TRACES_TARGET = 1;

    readonly List<SkillBulletData> datas = [];
    readonly ObjectPool<SkillBulletData> pool = new(() => new SkillBulletData());

    public int Count => datas.Count;

    /// <summary>Shoots a bullet. A shooter without a model shoots nothing.</summary>
    /// <param name="tpid">Above 0: the type of a curve in <see cref="SkillAnimDataRepo"/>.</param>
    /// <param name="destPos">Where a bullet that traces no target ends, at the height of its start.</param>
    public void AddBullet(
        int tpid,
        BulletConfig bulletCfg,
        Role src,
        Role? target,
        Vector3 destPos,
        float duration,
        int effectLayer,
        EffectConfig flyEffectCfg,
        bool onMainSkill
    )
    {
        if (src.GetBody() == null)
            return;
        var muzzle = src.GetBone(flyEffectCfg.bind)!.Position;
        var offset = flyEffectCfg.off is { Length: 3 } off ? new Vector3(off) : Vector3.Zero;
        float delay = bulletCfg.waittime / 1000f;

        var bullet = pool.GetObject()!;
        bullet.Aim(muzzle, offset, bulletCfg.trace == TRACES_TARGET ? target : null, destPos);
        bullet.animData = tpid > 0 ? SkillAnimDataRepo.getAnimData(tpid) : null;
        bullet.yMult = int.TryParse(bulletCfg.moveparam, out int height) ? height / 1000f : 0;
        bullet.startTm = CombatTime.selfTime + delay;
        bullet.duration = duration;
        bullet.runOnMainSkill = onMainSkill;
        bullet.effectIndex = EffectManager
            .GetInst()
            .CreateEffect(
                flyEffectCfg.id,
                null,
                muzzle + offset,
                ownID: (int)src.unitInfo.unitID,
                liveTime: EFFECT_SECONDS,
                delayTime: delay,
                playCallback: OnEffectLoad,
                layer: effectLayer,
                param: [bullet]
            );
        datas.Add(bullet);
    }

    /// <param name="tm">The time of the self clock.</param>
    /// <param name="onMainSkill">A main or super skill is playing.</param>
    public void Update(float tm, bool onMainSkill)
    {
        for (int i = datas.Count - 1; i >= 0; i--)
        {
            var bullet = datas[i];
            if ((onMainSkill && !bullet.runOnMainSkill) || bullet.Run(tm))
                continue;
            EffectManager.GetInst().RemoveEffect(bullet.effectIndex);
            datas.RemoveAt(i);
            bullet.Reset();
            pool.DisposeObject(bullet);
        }
    }

    /// <summary>
    /// Called when the self clock falls back by <paramref name="backTime"/>: shifts the start times of the skill's own bullets, so that
    /// they stay where they are in their flight.
    /// </summary>
    public void OnMainSkillEnd(float backTime)
    {
        foreach (var bullet in datas)
        {
            if (bullet.runOnMainSkill)
                bullet.startTm -= backTime;
            bullet.runOnMainSkill = false;
        }
    }

    /// <summary>Hands the shown effect to its bullet, unless the pooled record serves another bullet by now.</summary>
    static void OnEffectLoad(GameObject obj, int effectIndex, object?[] param)
    {
        if (param[0] is SkillBulletData bullet && bullet.effectIndex == effectIndex)
            bullet.Show(obj);
    }
}
