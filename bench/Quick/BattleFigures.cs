/*
 * Measures unit creation, movement and script calls in a battle scene that has no server behind
 * it. InBattle builds the Lua host, the scene and the preloaded models, loads the script, and then
 * runs the measurement given to it. The measurements reach the battle through static state, namely
 * LuaManager.Instance and FightUtil.curScene, so they work only inside InBattle.
 */
using System.Diagnostics;
using Engine;
using kq.BattleScene;
using kq.battlescene;
using kq.skill;
using Scripting;

namespace Bench.Quick;

/// <summary>The hero battle with the sample content's figures, driven by a script. Nothing is drawn.</summary>
internal static class BattleFigures
{
    private const int WarmUp = 1500;

    /// <summary>
    /// unitList makes units with the ids 0x101 upwards, 1000 apart on x; their hero ids alternate
    /// between 102 and 101. The function call repeats one facade call as often as it is told.
    /// </summary>
    private const string Script = """
        function unitList(count)
          local list = {}
          for i = 1, count do
            local unit = { unitID = 0x100 + i, unitSide = 1, posx = i * 1000, posy = 0, hp = 100, hpMax = 100, modelScale = 1,
              hero = { id = 101 + i % 2, level = 1, ColorName = 'hero', skill = { 1001, 1002 } } }
            unit.ctrl = unit
            list[i] = unit
          end
          return list
        end
        function call(count) for _ = 1, count do FightUtil.MoveRole4(0, 0, 1, 1, 1, true, 0, false) end end
        """;

    public static readonly Figure[] All =
    [
        new("a list of 20 units with pooled models", 10, "ms", () => InBattle(UnitList)),
        new("100 timed moves, a frame", 0.01, "ms", () => InBattle(TimedMoves) / 1e6),
        new("a guarded facade call from a script", 0.4, "µs", () => InBattle(FacadeCall) / 1000),
    ];

    /// <summary>
    /// Looked up at each use, because InBattle adds a new LuaManager for each measurement.
    /// </summary>
    private static LuaHost Host => LuaManager.Instance!.luaState!;

    /// <summary>Times a list of 20 units together with the next frame, in which the heroes make their widgets.</summary>
    private static Reading UnitList()
    {
        var samples = new double[60];
        for (int i = 0; i < samples.Length; i++)
        {
            long start = Stopwatch.GetTimestamp();
            Host.Run("FightUtil.OnUnitList(unitList(20))");
            World.Step(0);
            samples[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            // Clearing the scene and the step after it lie outside the timed part, so each sample
            // starts without the units of the last one.
            FightUtil.curScene!.DestroyAllRoles();
            World.Step(0);
        }
        // The first 20 samples serve as the warm-up, which leaves 40.
        return Reading.Of(samples[20..]);
    }

    private static Reading TimedMoves()
    {
        Host.Run("FightUtil.OnUnitList(unitList(100))");
        // A copy of the roles, so that the timed loop walks a plain array and not the scene's own
        // collection.
        kq.Role[] heroes = [.. FightUtil.curScene!.allRoles.Values];
        CombatTime.Start();
        foreach (var hero in heroes)
            hero.WalkToPos(-100, 50, 1e6f);
        return Figure.Nanoseconds(
            frames =>
            {
                for (int i = 0; i < frames; i++)
                {
                    // The combat clock moves on before the heroes do. One pass is one frame, in
                    // which all 100 heroes move.
                    CombatTime.Update(0.03f, 0.03f);
                    foreach (var hero in heroes)
                        hero.UpdateMove();
                }
            },
            WarmUp
        );
    }

    /// <summary>Times a facade call for a unit that does not exist, so that only the call and its guard are measured.</summary>
    private static Reading FacadeCall()
    {
        using var call = (LuaFunctionRef)Host.Run("return call")![0]!;
        // The number of passes goes to the Lua function, which loops itself. The step from C# into
        // Lua is thus paid once per round and hardly counts in the time of a single facade call.
        return Figure.Nanoseconds(call.Invoke, WarmUp);
    }

    public static Reading InBattle(Func<Reading> measure) =>
        ModelFigures.InGame(() =>
        {
            // The Lua manager comes first because Host needs its instance, and the script is
            // loaded before measure, which calls its functions.
            new GameObject("scripts").AddComponent<LuaManager>();
            GameObject.NewElement("BloodRoot").AddComponent<Canvas>();
            FightUtil.curScene = new GameObject("battle").AddComponent<PVEScene>();
            ModelManager.GetInst().PreloadRes("role/lin_ze,role/su_wan,weapon2/glaive_l,weapon2/glaive_r,weapon2/bow_l,weapon2/bow_r");
            Host.Run(Script);
            return measure();
        });
}
