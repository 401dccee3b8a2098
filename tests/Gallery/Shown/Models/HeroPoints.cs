/*
 * Puts one hero into a battle scene from a unit record and photographs it alone, then with an
 * effect at its feet, head and hand. It shows that the points follow a hero who stands away from
 * the origin.
 */
using System.Collections;
using Engine;
using kq.battlescene;
using kq.model;
using ProtoCmd;

namespace Gallery.Shown;

sealed class HeroPoints : ModelScene
{
    /// <summary>
    /// The record and the lookup of the role must use the same id.
    /// </summary>
    const uint Hero = 0x101;

    public override string Name => "hero-points";
    public override string Shows => "a hero of a battle, away from the origin, with an effect at its feet, over its head and in its hand";
    public override float SettleTime => 4;

    protected override IEnumerable<string> MoreModels => ["effect/fx_ring", "effect/fx_hit"];

    protected override IEnumerator Show()
    {
        camera.FieldOfView = 14;
        camera.Transform.Position = new(0, 11.3f, -22.4f);
        // Aims at the hero: the record's -6000 and -3000 are thousandths of a unit, which gives x
        // = -6 and z = -3.
        camera.Transform.LookAt(new(-6, 1.6f, -3));
        var scene = new GameObject("battle").AddComponent<PVEScene>();
        var record = new t_BattleUnit_Client
        {
            unitID = Hero,
            hero = new t_Hero { id = 101 },
            pos = new t_Pos { x = -6000, y = -3000 },
            modelScale = 1,
        };
        scene.ShowUnit([record]);
        yield return Wait.Seconds(0.3f);

        var hero = scene.RequireRole(Hero);
        var effects = EffectManager.GetInst();
        yield return Take("the hero");
        foreach (var (caption, effect, point) in new[] { ("feet", "fx_ring", "4"), ("head", "fx_hit", "3"), ("hand", "fx_hit", "2") })
        {
            // The point is read anew for each effect, and the layer is the one that the scene's
            // camera draws.
            effects.CreateEffect(effect, hero.showPos(point), default, layer: LayerConst.DEFAULT);
            yield return Wait.Seconds(0.12f);
            yield return Take(caption);
            effects.RemoveAllEffect();
        }
        ShowFilm(2);
    }
}
