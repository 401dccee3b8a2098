/*
 * Shows the material effects of RoleRender on a wall of figures, each held still at a chosen
 * moment. Show makes a figure and a RoleRender for each entry of the table, begins the effect and
 * lets an EveryFrame component step it until a timer disables that component. A last figure checks
 * that a dissolved model can be used again.
 */
using System.Collections;
using System.Numerics;
using Engine;
using kq;

namespace Gallery.Shown;

sealed class UnitMaterials : ModelScene
{
    const int Columns = 5;
    const int Hero = 0;
    const int Lancer = 3;

    /// <summary>The material effects that are shown, each with the seconds after which it is held still.</summary>
    static readonly (string Caption, int Person, Action<RoleRender> Begin, float Seconds)[] looks =
    [
        ("dissolve 20 %", Hero, render => render.StartBurnEffect(1), 0.2f),
        ("dissolve 45 %", Hero, render => render.StartBurnEffect(1), 0.45f),
        ("dissolve 70 %", Hero, render => render.StartBurnEffect(1), 0.7f),
        ("hit flash", Hero, render => render.PlayHurt(), 0.1f),
        ("see-through", Hero, render => render.ReplaceShader("Custom/TextureAlpha"), 0),
        ("no side", Lancer, render => render.DisableTeamColor(), 0),
        ("red side", Lancer, render => render.SetTeamColor(new(1, 0, 0)), 0),
        ("blue side", Lancer, render => render.SetTeamColor(new(0, 0, 1)), 0),
        ("plain colour", Lancer, render => render.SetColor(Panel.Gold), 0),
    ];

    public override string Name => "unitlooks";
    public override string Shows => "dissolve, hit flash, side colours and see-through, seen from the side";
    public override float SettleTime => 3;

    protected override IEnumerator Show()
    {
        LookAtWall(7);
        foreach (var (i, look) in looks.Index())
        {
            var rig = Armed(look.Person, Cell(i), 90);
            var render = new RoleRender(rig.Transform);
            var steps = rig.GameObject.AddComponent<EveryFrame>();
            look.Begin(render);
            steps.Step = render.Update;
            // Without further updates the effect stays as it is: a dissolve over 1 s that stops
            // after 0.45 s is held at 45 %.
            Tween.Call(look.Seconds, () => steps.Enabled = false).Owner(steps);
            Caption(look.Caption, Cell(i));
        }

        // Dissolves a lancer, gives it back, then asks for the same model again; the new figure
        // must look whole. This burn is stepped by hand, as no EveryFrame drives it.
        var burnt = Armed(Lancer, default, 0);
        var burning = new RoleRender(burnt.Transform);
        burning.SetTeamColor(new(0, 0, 1));
        burning.StartBurnEffect(0.001f);
        burning.Update();
        GameObjectUtil.DisposeGameObject(burnt.GameObject);
        Armed(Lancer, Cell(looks.Length), 90);
        Caption("dissolved, reused", Cell(looks.Length));
        yield break;
    }

    /// <summary>
    /// Whole-number division gives the row: 9 is column 4 of row 1, at x = 4.5 and y = -2.7.
    /// </summary>
    static Vector3 Cell(int i) => new((i % Columns - 2) * 2.4f - 0.3f, 0.6f - i / Columns * 3.3f, 0);
}
