/*
 * Times whole frames, and counts the bytes allocated in them, for three loads: heroes with buffs,
 * marching soldiers and flying arrows. Measure fixes the order: preload the models, run the
 * set-up, let 100 frames pass, then take the reading. Step serves for settling as well as for the
 * measured frames, so both do the same work. The two loads with units go through Muster, which
 * sets up the cameras and the combat time before its script creates the units; the arrows need no
 * units and are moved by a component of their own.
 */
using System.Numerics;
using Engine;
using kq;
using kq.BattleScene;
using kq.skill;

namespace Bench.Quick;

/// <summary>Whole frames, animators included, with the heroes and soldiers of the sample content. Nothing is drawn.</summary>
internal static class UnitFigures
{
    private const float Frame = 1 / 30f;
    private const int WarmUp = 1500;

    private const string Models =
        "role/b_qiangbing_role01,weapon2/lance_l,weapon2/lance_r,weapon2/arrow,"
        + "effect/fx_buff,effect/fx_ice,effect/fx_puff,effect/Buff_zhuangtai,effect/Debuff_zhuangtai";

    /// <summary>
    /// The list has 20 troops; the 120 soldiers of the figure's name are six for each of them.
    /// </summary>
    private const string Troops = """
        local list = unitList(20)
        for _, unit in ipairs(list) do unit.isSoldier, unit.soliderNum, unit.hero = 1, 600, { id = 3, level = 1 } end
        FightUtil.OnUnitList(list)
        """;

    public static readonly Figure[] All =
    [
        new("20 heroes with bars and five buffs each, a frame", 0.13, "ms", () => Milliseconds(BuffedHeroes)),
        new("  bytes allocated in that frame", 0, "B", () => Bytes(BuffedHeroes)),
        new("120 soldiers on the move, a frame", 0.45, "ms", () => Milliseconds(MarchingSoldiers)),
        new("  bytes allocated in that frame", 0, "B", () => Bytes(MarchingSoldiers)),
        new("200 arrows in flight, a frame", 0.06, "ms", () => Milliseconds(FlyingArrows)),
        new("  bytes allocated in that frame", 0, "B", () => Bytes(FlyingArrows)),
    ];

    private static void BuffedHeroes()
    {
        Muster("FightUtil.OnUnitList(unitList(20))");
        // Needs the units from Muster: the ids run from 0x101 to 0x114, and each of these 20
        // heroes gets the five buffs 2011 to 2015, 100 in all.
        LuaManager.Instance!.luaState!.Run(
            """
            for id = 0x101, 0x100 + 20 do
              FightUtil.SetUnitHpMpHideOrGray(id, 1)
              for buff = 2011, 2015 do FightUtil.OnUnitBuffChange { unitID = id, tp = 1, buffID = buff } end
            end
            """
        );
    }

    private static void MarchingSoldiers()
    {
        Muster(Troops);
        foreach (var troop in FightUtil.curScene!.allSoldierUnits.Values.Cast<SoldierUnit>())
        {
            troop.ShowHbar(true);
            // The walk has to last longer than the measured frames, or soldiers who have arrived
            // would make them cheaper.
            troop.WalkToPos(-100, 50, 1e6f);
        }
    }

    private static void FlyingArrows()
    {
        var archers = new GameObject("archers").AddComponent<Archers>();
        // The cast relies on the arrow being among the preloaded Models.
        for (int i = 0; i < 200; i++)
            ModelManager.GetInst().LoadModel("weapon2/arrow", 0, (model, _) => archers.Shoot((GameObject)model!));
    }

    private static void Muster(string script)
    {
        new GameObject("Main Camera").AddComponent<Camera>().IsMain = true;
        new GameObject("CameraUI").AddComponent<Camera>().Orthographic = true;
        CombatTime.Init();
        CombatTime.Start();
        LuaManager.Instance!.luaState!.Run(script);
        // One frame passes before the caller gives the new units bars, buffs or orders.
        Step(1);
    }

    private static void Step(int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            EffectManager.GetInst().Update();
            World.Step(Frame);
        }
    }

    private static Reading Milliseconds(Action setUp) => Measure(setUp, () => Figure.Nanoseconds(Step, WarmUp) / 1e6);

    private static Reading Bytes(Action setUp) =>
        Measure(
            setUp,
            () =>
            {
                // Lets 1,000 more frames pass first, so that buffers which grow or fill only at
                // the start do not count as allocations of a frame.
                Step(1000);
                return Figure.Bytes(Step);
            }
        );

    private static Reading Measure(Action setUp, Func<Reading> measure) =>
        BattleFigures.InBattle(() =>
        {
            ModelManager.GetInst().PreloadRes(Models);
            setUp();
            Step(100);
            return measure();
        });

    private sealed class Archers : Component
    {
        private readonly List<Trajectory> arrows = [];

        /// <summary>Shoots an arrow so far that it lands after the measurement.</summary>
        public void Shoot(GameObject model)
        {
            var arrow = Trajectory.Prepare(model, Transform);
            // The number of arrows shot so far serves as z, so that each flies its own path: the
            // first ends at z = 0, the 200th at z = 199.
            arrow.Fire(Vector3.Zero, new Vector3(1e7f, 0, arrows.Count));
            arrows.Add(arrow);
        }

        /// <summary>
        /// Runs within World.Step, which puts the flight of all arrows inside the measured frame.
        /// </summary>
        protected override void OnUpdate() => Trajectory.UpdateAll(arrows);
    }
}
