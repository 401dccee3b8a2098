/*
 * Photographs the effects of the configuration table one after another on a standing hero, then
 * the dust behind a walking one. MoreModels names the effects so that ModelScene preloads them
 * before Show runs. The effects advance through the updater that ModelScene puts on its camera.
 */
using System.Collections;
using System.Numerics;
using Engine;
using kq.config;

namespace Gallery.Shown;

sealed class BattleEffects : ModelScene
{
    const string Dust = "effect/E_b_qibing_skill02";

    public override string Name => "effects";
    public override string Shows => "every effect of the table on a hero, seen as in a battle";
    public override float SettleTime => 14;

    static List<EffectConfig> Rows => ConfigAsset.Instance.GetAll<EffectConfig>();

    protected override IEnumerable<string> MoreModels => [.. Rows.Select(row => "effect/" + row.id), Dust];

    protected override IEnumerator Show()
    {
        camera.FieldOfView = 22;
        camera.Transform.Position = new(0.3f, 6.6f, -9);
        camera.Transform.LookAt(new(0.3f, 0.9f, 0));
        var hero = Armed(0, default, 90);
        var effects = EffectManager.GetInst();
        foreach (var row in Rows)
        {
            effects.CreateEffect(row.id, hero.showPos(row.bind), default, hero.Transform.Forward, playCallback: DoAsASkill);
            // Catches the effect while it still plays: a lifetime of 1000 waits 0.3 s, 2000 would
            // give 0.6 and is cut to 0.4, and 0 waits 0.5.
            yield return Wait.Seconds(row.lifetime == 0 ? 0.5f : Math.Min(0.4f, row.lifetime / 1000 * 0.3f));
            yield return Take(row.id);
            // Clears the stage, so that the next picture holds one effect.
            effects.RemoveAllEffect();
        }

        hero.Transform.Position = new(-2, 0, 0);
        hero.towalk(true);
        Spawn(Dust, default, 0).Transform.AttachTo(hero.showPos("Bip001"));
        // The walk lasts as long as the wait below, so the picture is taken as the hero arrives.
        Tween.MoveX(hero.Transform, 1, 0.7f).Ease(Ease.Linear);
        yield return Wait.Seconds(0.7f);
        yield return Take("a lancer's dust");
        ShowFilm(4);
    }

    /// <summary>Does what the skill does in a battle: moves an arrow, and sets the ends of a line.</summary>
    static void DoAsASkill(GameObject effect, int handle, object?[] param)
    {
        var from = effect.Transform.Position;
        // An effect without a trail stays where it was created.
        if (effect.GetComponentInChildren<TrailRenderer>() != null)
            Tween.Move(effect.Transform, from + new Vector3(3, 0, 0), 0.7f).Ease(Ease.Linear);
        effect.GetComponentInChildren<LineRenderer>()?.Points = [from, from + new Vector3(3, 0, 0.5f)];
    }
}
