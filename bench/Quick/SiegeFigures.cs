/*
 * Builds a siege and times its frames, the search for a free spot, and projectiles. InSiege sets
 * the scene: script and timer services first, then the models, the map and the battle manager, and
 * last a FrameClock as TimerClock.Source, which gives way to the system clock after the
 * measurement. The measuring methods must run inside it, because WithArmy needs the script host
 * and F2Util.battleManager, and Frames casts the clock to FrameClock.
 */
using System.Diagnostics;
using System.Numerics;
using Engine;

namespace Bench.Quick;

/// <summary>A siege on the sample content's map, with its soldiers. Nothing is drawn.</summary>
internal static class SiegeFigures
{
    const float Frame = 1 / 30f;
    const int WarmUp = 1500;
    /// <summary>
    /// Must equal the id 1000 that the Army script gives the hall, since Searches sends soldiers to
    /// it.
    /// </summary>
    const int Hall = 1000;

    /// <summary>
    /// The script that adds 300 soldiers: a third walk to and fro in short legs, a third wait for orders, and a third fight.
    /// </summary>
    const string Army = """
        local Soldier = { isSoldier = 1, id = 3, res = "b_qiangbing_role01", weapon = "lance", attackType = 2, attackRange = 3, attackSpacing = 1 }
        Soldier.__index = Soldier
        function Soldier:SetVec(x, y) self.x, self.y = x, y end
        function Soldier:SetDir(hour) self.hour = hour end
        function Soldier:AttackDone() F2Util.BuildingHPChange(1000, self.gid, 300) end
        function Soldier:UpdateMove()
          if self.gid % 3 ~= 0 then return end
          self.way = -self.way
          F2Util.MoveSoldier(self.gid, self.x + self.way, self.y, 0.3, true, false)
        end
        F2Util.AddBuilding(1000, { id = 1, posx = 10, posy = 10, isBuilding = 3, smallLength = 5, offsetStr = "0,0", initActive = true }, "hall", 150)
        for gid = 1, 300 do
          local soldier = setmetatable({ gid = gid, posx = 3 + gid % 18, posy = 3 + gid % 17, way = 0.5 }, Soldier)
          soldier.ctrl = soldier
          F2Util.AddSoldier(gid, soldier)
          F2Util.SoldierHPChange(gid, 1, 2)
          F2Util.MoveSoldier(gid, gid % 11 - 5, -4 - gid % 7, 0.1, true, false)
          F2Util.SetSoldierAttackTarget(gid, 1000)
          if gid % 3 == 1 then F2Util.SoldierPlayAttack(gid, gid / 300, 1) end
        end
        """;

    public static readonly Figure[] All =
    [
        new("frame with 300 soldiers that walk and fight", 1.8, "ms", () => InSiege(_ => Figure.Nanoseconds(WithArmy(), WarmUp)) / 1e6),
        new("  allocated by it", 0, "B", () => InSiege(_ => Figure.Bytes(WithArmy()))),
        new("search for a spot on three rings", 13, "µs", () => InSiege(Searches) / 1000),
        new("frame with 100 projectiles", 0.05, "ms", () => InSiege(Projectiles) / 1e6),
    ];

    static Action<int> WithArmy()
    {
        // The remainder of gid by 3 picks the role: soldier 3 walks, 4 attacks and 5 waits. The
        // hundred frames after the script pass before the caller gets the delegate to measure.
        LuaManager.Instance!.luaState!.Run(Army);
        Frames(100);
        return Frames;
    }

    /// <summary>Times the search for a free spot around the hall when half of the spots are taken.</summary>
    static Reading Searches(F2BattleManager battle)
    {
        WithArmy();
        for (int gid = 1; gid <= 25; gid++)
            battle.SetSoldierAtkTargetAndMoveToSurroundPos(gid, Hall, 3);
        var soldier = battle.getSoldier(300)!;
        return Figure.Nanoseconds(n =>
        {
            while (n-- > 0)
            {
                // The two calls belong together: clearing the soldier's attack data after each
                // search lets the next pass start as this one did.
                soldier.Ctrl!.GetSurroundAIPos(3);
                soldier.removeAttackInfo();
            }
        });
    }

    static Reading Projectiles(F2BattleManager battle)
    {
        // One vector is zero and the other lies 100,000 units out along x, with y from 0 to 99, so
        // the hundred paths are long and all differ.
        for (int i = 0; i < 100; i++)
            battle.AddArrowTakeDamage4("siege/arrow", default, new Vector3(1e5f, i, 0), 1, 1, 0, null, null, 0);
        return Figure.Nanoseconds(Frames, WarmUp);
    }

    static void Frames(int count)
    {
        var clock = (FrameClock)TimerClock.Source;
        for (int i = 0; i < count; i++)
        {
            // Moved on before the step, so that timers in this frame already see its time.
            clock.Frames++;
            World.Step(Frame);
        }
    }

    static Reading InSiege(Func<F2BattleManager, Reading> measure) =>
        ModelFigures.InGame(() =>
        {
            var root = new GameObject("services");
            root.AddComponent<LuaManager>();
            root.AddComponent<Timer1Runner>();
            // Loads each model once and disposes of it, so that its first load falls before the
            // measurement.
            foreach (string path in new[] { "role/b_qiangbing_role01", "weapon2/lance_l", "weapon2/lance_r", "fight2/hall", "siege/arrow" })
                GameObjectUtil.DisposeGameObject(ModelFigures.Load(path));

            var ground = new GameObject("FortMap");
            var map = ground.AddComponent<Fight2MapManager>();
            var battle = ground.AddComponent<F2BattleManager>();
            battle.SoldierRoot = battle.OtherRoot = ground.Transform;
            map.gridsLayerName = "grids";
            map.Init("heishi", 1);
            F2Util.battleManager = battle;

            TimerClock.Source = new FrameClock();
            Reading reading = measure(battle);
            TimerClock.Source = TimeProvider.System;
            return reading;
        });

    /// <summary>
    /// A clock that counts frames: attack cycles must come as often per frame as in the game, however fast the frames run here.
    /// </summary>
    internal sealed class FrameClock : TimeProvider
    {
        public long Frames;

        /// <summary>
        /// At 10,000,000 ticks a second, frame 3 gives 1,000,000 ticks, or 0.1 s. Multiplying
        /// before dividing keeps the rounding below one tick, however many frames have passed.
        /// </summary>
        public override long GetTimestamp() => Frames * Stopwatch.Frequency / 30;
    }
}
