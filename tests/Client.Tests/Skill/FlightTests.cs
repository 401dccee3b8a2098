/*
 * Checks where bullets, arrows and wires are at given moments of their flight. A test starts one
 * through the script calls, lets time pass, and compares its place with a point between the
 * caster's hand and the target; the fraction of the way is the time flown divided by the time
 * allowed. Pauses and main skills are put in between to show which seconds count. Shoot serves the
 * tests that need a dart in the air, while the others use Act or the effect component itself.
 */
using System.Numerics;
using Engine;
using kq.skill;
using kq.skill.SkillAnimaShow;
using Xunit;
using static kq.skill.SkillActionCode;

namespace Client.Tests.Skill;

public sealed class FlightTests : SkillTest
{
    static Vector3 Hand => Hero(Own).GetBone("H_weapon_R")!.Position;

    [Fact]
    public void A_bullet_waits_then_follows_its_target_and_outlasts_it()
    {
        var dart = Shoot(Late, 1);
        Pass(0.2f);
        Assert.False(dart.GameObject.ActiveSelf);
        Hero(Enemy).Position = new(5, 0, 4);
        Pass(0.55f);
        // Late holds the dart back for a quarter of a second, so 0.75 seconds after the shot it
        // has flown 0.5 of its 1 second. Once the target is gone the dart makes for the place
        // where he stood, no longer for his torso.
        AssertAt(Vector3.Lerp(Hand, Torso(Enemy), 0.5f), dart.Position);
        Scene.DestoryRole(Enemy);
        Pass(0.25f);
        AssertAt(Vector3.Lerp(Hand, new(5, 0, 4), 0.75f), dart.Position);
        Pass(0.35f);
        Assert.Equal(0, effects.Count);
    }

    [Fact]
    public void Only_its_own_bullets_fly_during_a_main_skill_and_none_jumps_at_its_end()
    {
        var before = Shoot(Tracing, 2);
        Pass(0.5f);
        // The earlier dart stands still for the second of the main skill and has flown 0.5 + 0.5
        // of its 2 seconds at the end. The one shot during it flies on: 1 + 0.5 of 2, or 0.75.
        Do("CombatTime.OnMainSkill(true) FightUtil.OnMainSkill(true, 0x101)");
        var during = Shoot(Tracing, 2);
        Pass(1);
        Do("CombatTime.OnMainSkill(false) FightUtil.OnMainSkill(false, 0x101)");
        Pass(0.5f);
        AssertAt(Vector3.Lerp(Hand, Torso(Enemy), 0.5f), before.Position);
        AssertAt(Vector3.Lerp(Hand, Torso(Enemy), 0.75f), during.Position);
    }

    [Fact]
    public void A_bullet_that_ends_before_it_shows_leaves_nothing_to_the_next_one()
    {
        Shoot(Tracing, 0);
        Pass(0.05f);
        var next = Shoot(Untraced, 1);
        Pass(0.5f);
        Assert.Single(Live("dart"));
        AssertAt(Vector3.Lerp(Hand, new(7, Hand.Y, 2), 0.5f), next.Position);
    }

    [Fact]
    public void A_bullet_follows_the_curve_of_its_type_and_flies_straight_without_one()
    {
        ExpectError("failed to get anim data:2");
        SkillAnimDataRepo.animDatas[1] = new SkillAnimData { yPos = Curve.Linear(), zPos = Curve.Linear() };
        var curved = Shoot(Untraced, 1, type: 1);
        // The curved bullet already has its data, so emptying the repository does not straighten
        // it. Type 2 has no entry and brings the error announced above.
        SkillAnimDataRepo.animDatas.Clear();
        var straight = Shoot(Untraced, 1, type: 2);
        Pass(0.5f);
        AssertAt(straight.Position + new Vector3(0, 0.75f, 0), curved.Position);
    }

    [Fact]
    public void A_standing_bullet_waits_whole_seconds()
    {
        Do($"FightUtil.OnStartBullet(0, 0x101, 0x101, 0x201, 1, {Standing}, 1, 1, Vector3.New(0, 0, 0))");
        var effect = Assert.Single(Live("spark"));
        Assert.Equal(1, effect.m_fDelayTime);
        AssertAt(Torso(Enemy), effect.m_obj.Transform.Position);
    }

    [Theory]
    [InlineData(2, 0.5f)]
    [InlineData(0, 1)]
    public void A_curve_moves_a_hero_in_world_units_and_one_of_no_time_is_at_its_end(float duration, float partAfterOneSecond)
    {
        var curve = Hero(Own).GetBody()!.GameObject.AddComponent<SkillAnim>();
        curve.data = new SkillAnimData { zPos = Curve.Linear() };
        curve.zMult = 4;
        curve.StartAnim(duration);
        // A step of no time with a duration of 0 would divide zero by zero, and the hero's place
        // would no longer be a number.
        World.Step(0);
        Assert.False(float.IsNaN(Hero(Own).Position.Z));
        Pass(1);
        AssertAt(new(-3, 0, 4 * partAfterOneSecond), Hero(Own).Position);
    }

    [Theory]
    [InlineData("target = 0x201")]
    [InlineData("target = 0x203, destPosX = 5, destPosY = 2")] // a troop
    [InlineData("target = 0, destPosX = 5, destPosY = 2")] // a point on the ground
    public void A_flight_takes_its_time_from_when_it_shows_and_lands_where_its_target_stood(string aim)
    {
        AddFormation(0x203);
        // Each aim is flown freely, during a battle pause and during another hero's main skill. A
        // halted arrow waits 3 seconds without using up its flight, and the later pause of 2
        // seconds does not count either: 0.05 + 0.25 + 0.2 makes half of its 1 second. The target
        // moves away after the start, so the end point is taken beforehand.
        foreach (string halt in new[] { "", "FightUtil.OnBattlePause({0})", "FightUtil.OnMainSkill({0}, 0x102)" })
        {
            Hero(Enemy).Position = new(3, 0, 0);
            var end = aim.Contains("destPos") ? new Vector3(5, 1, 2) : Torso(Enemy);
            Act(Own, Arrow, FLY, "flyTime = 1, " + aim);
            Do(string.Format(halt, "true"));
            Pass(halt == "" ? 0.05f : 3);
            Do(string.Format(halt, "false"));
            Pass(0.05f);
            Hero(Enemy).Position = new(9, 0, 9);
            Pass(0.25f);
            Do("FightUtil.OnBattlePause(true)");
            Pass(2);
            Do("FightUtil.OnBattlePause(false)");
            Pass(0.2f);
            AssertAt(Vector3.Lerp(Hand, end, 0.5f), Assert.Single(Live("dart")).m_obj.Transform.Position, 0.5f);
            Pass(0.7f);
            Assert.Equal((halt, 0), (halt, effects.Count));
        }
    }

    [Fact]
    public void A_bullet_at_a_fixed_speed_is_removed_after_half_a_minute()
    {
        var dart = kq.config.ConfigAsset.Instance.GetById<kq.config.EffectConfig>("dart")!;
        // The -2 stands for a speed of 2 units a second and not for a flight time. The paused 10
        // seconds do not count, so 10 + 19.95 leaves the dart just short of its 30 seconds, some
        // 60 units out.
        int handle = Scene.GetComponent<SkillEffectBehave>()!.StartBullet(Hero(Own), Hero(Own2), -2, dart, 0, 0);
        Pass(10);
        Do("FightUtil.OnBattlePause(true)");
        Pass(10);
        Do("FightUtil.OnBattlePause(false)");
        Pass(19.95f);
        AssertAt(Torso(Own2) - new Vector3(59.8f, 0, 0), effects.GetEffectItem(handle)!.m_obj.Transform.Position, 0.15f);
        Pass(0.3f);
        Assert.Equal(0, effects.Count);
    }

    [Fact]
    public void A_wire_of_half_a_second_follows_its_unit_through_51_updates()
    {
        Act(Own, Cord, FLY, "realTargets = { 0x202 }");
        var wire = Assert.Single(Live("cord"));
        wire.m_fEndTm = 0;
        HashSet<Vector3> ends = [];
        // The unit stands somewhere new in each of the 70 frames, and the set drops repeated
        // points, so its size is the number of updates in which the wire still followed him.
        for (int frame = 0; frame < 70; frame++)
        {
            Hero(Enemy2).Position = new(frame, 0, 0);
            Pass(0.05f);
            ends.Add(LineOf(wire).Points[1]);
        }
        Assert.Equal(51, ends.Count);
        AssertAt(Torso(Own), LineOf(wire).Points[0]);
    }

    [Fact]
    public void A_wire_that_has_ended_leaves_its_line_to_the_next_one()
    {
        Act(Own, Cord, FLY);
        var line = LineOf(Live("cord")[0]);
        Pass(0.7f);
        Act(Own2, Cord, FLY, "target = 0, destPosX = 3, destPosY = 7");
        var next = Assert.Single(Live("cord"));
        Assert.Same(line, LineOf(next));
        // The delay keeps the new wire from drawing for now. If the zero point set by hand changed
        // within 0.2 seconds, the ended wire would still be writing to the shared line.
        next.m_fDelayTime = 0.3f;
        line.SetPoint(1, Vector3.Zero);
        Pass(0.2f);
        Assert.Equal(Vector3.Zero, line.Points[1]);
        Pass(0.2f);
        Assert.Equal(new Vector3(3, 1, 7), line.Points[1]);
    }

    static LineRenderer LineOf(EffectItem wire) => wire.m_obj.GetComponentsInChildren<LineRenderer>(true)[0];

    /// <summary>
    /// Takes the last live dart as the new one, so the bullet must be of a kind that shows a dart.
    /// Untraced bullets fly to the point (7, 0, 2) given here.
    /// </summary>
    Transform Shoot(int bullet, float seconds, int type = 0)
    {
        Do($"FightUtil.OnStartBullet({type}, 0x101, 0x101, 0x201, 1, {bullet}, 1, {seconds}, Vector3.New(7, 0, 2))");
        return Live("dart")[^1].m_obj.Transform;
    }
}
