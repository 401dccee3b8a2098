namespace kq.skill;

static class BoneEffect
{
    /// <summary>Plays an effect on the hero's bone that its row names, for the row's life time. Returns the handle.</summary>
    public static int Create(EffectConfig effect, Role hero, uint owner, int layer, float delay = 0) =>
        EffectManager
            .GetInst()
            .CreateEffect(effect.id, hero.GetBone(effect.bind), Vector3.Zero, ownID: (int)owner, delayTime: delay, layer: layer);
}
