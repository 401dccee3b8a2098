/*
 * Times skill start stages that begin five effects, and frames in which 100 bullets stay in
 * flight, whose allocations are counted too. The work runs inside BattleFigures.InBattle, and
 * Muster has to come first, because it makes config rows cachable, preloads the effect models and
 * brings in the two units that the skills name. Require then compares the number of effects on
 * show with the expected one, so a set-up that shows nothing throws instead of giving a fast
 * reading.
 */
using System.Diagnostics;
using System.Numerics;
using Engine;
using kq.BattleScene;
using kq.config;
using kq.skill;
using Scripting;

namespace Bench.Quick;

/// <summary>Skill stages and bullets between two of the sample's heroes, with pooled effects. Nothing is drawn.</summary>
internal static class SkillFigures
{
    private const int Sweep = 1001;

    public static readonly Figure[] All =
    [
        new("a start stage with five effects", 0.04, "ms", () => BattleFigures.InBattle(StartStage)),
        new("100 bullets, a frame", 0.01, "ms", () => BattleFigures.InBattle(() => Figure.Nanoseconds(Bullets(), 1500)) / 1e6),
        new("  allocated by them", 0, "B", () => BattleFigures.InBattle(() => Figure.Bytes(Bullets()))),
    ];

    private static LuaHost Host => LuaManager.Instance!.luaState!;

    private static Reading StartStage()
    {
        Muster();
        // the row stays cached; no skill of the sample has five effects
        SkillShowConfig show = ConfigAsset.Instance.GetById<SkillShowConfig>(Sweep)!;
        // Has to happen before the first action: Require(5) below counts one effect for each of
        // these five names.
        typeof(SkillShowConfig).GetProperty(nameof(show.effect))!.SetValue(show, Enumerable.Repeat("fx_ring", 5).ToArray());
        // The table is built once and its reference is held until the method ends, so running the
        // script is not part of a sample.
        using var action = (LuaTableRef)Host.Run($"return {{ unitid = 0x101, target = 0x102, skillid = {Sweep}, action = 0 }}")![0]!;
        var samples = new double[2000];
        for (int i = 0; i < samples.Length; i++)
        {
            long start = Stopwatch.GetTimestamp();
            FightUtil.curScene!.OnSkillAction(action);
            // The clock is read before the check and the clean-up, which leaves OnSkillAction
            // alone in the sample.
            samples[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            Require(5);
            // Without the removal, the next pass would find more than five effects and throw.
            EffectManager.GetInst().RemoveAllEffect();
            Frame();
        }
        // The first 1,500 samples are warm-up; the median and the percentile come from the last
        // 500.
        return Reading.Of(samples[1500..]);
    }

    /// <summary>Fires 100 bullets that follow their target and never arrive.</summary>
    private static Action<int> Bullets()
    {
        Muster();
        CombatTime.Start();
        CombatTime.OnBattling(true);
        ISkillStageHandler stages = FightUtil.curScene!.m_skillStageHandler;
        for (int i = 0; i < 100; i++)
            stages.SkillStageBulletBegin(0, 0x101, 0x101, 0x102, Sweep, 1, i, 1e9f, Vector3.Zero);
        Frame();
        Require(100);
        // Only this loop is measured. The bullets above are fired once and stay in flight, and
        // each pass moves the combat time on before the stages use it.
        return frames =>
        {
            for (int i = 0; i < frames; i++)
            {
                CombatTime.Update(0.03f, 0.03f);
                stages.Update();
            }
        };
    }

    private static void Muster()
    {
        ConfigAsset.Instance.SetCachableCfg(["SkillConfig", "SkillShowConfig", "EffectConfig"]); // as the client does at its start
        ModelManager.GetInst().PreloadRes("effect/fx_ring,effect/fx_arrow");
        Host.Run("FightUtil.OnUnitList(unitList(2))");
        Frame();
    }

    private static void Frame()
    {
        EffectManager.GetInst().Update();
        World.Step(0.03f);
    }

    private static void Require(int effects)
    {
        // A container without children is not counted, so an effect whose content is missing makes
        // the check fail.
        int shown = Scenes.Roots.Count(root => root.GetComponent<EffectContainer>() != null && root.Transform.ChildCount > 0);
        if (shown != effects)
            throw new InvalidOperationException($"{shown} effects instead of {effects}");
    }
}
