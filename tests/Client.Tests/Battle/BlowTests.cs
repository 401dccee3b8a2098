/*
 * Orders strikes through scripts and reads the outcome back from three Lua variables: `struck`,
 * `away` and `returns`. The constructor adds two models with animators of their own, defines the
 * script functions and then musters three heroes. A strike marks its hero in `away`; the hero's
 * backToPos callback clears the mark and raises `returns`, while a listener on "to.skill.data"
 * raises `struck`. Between orders the tests let time run with Pass, and they call FinishLoads
 * where an order may have started to load a model.
 */
using Engine;
using Xunit;

namespace Client.Tests.Battle;

/// <summary>
/// What scripts wait for when they send a hero into a blow: its hit moment, and its return. Scripts have <c>strike(id, action)</c>;
/// <c>struck</c> counts the hit moments by action, and <c>away</c> holds the heroes that are awaited.
/// </summary>
public sealed class BlowTests : HeroActionTest
{
    /// <summary>Orders that may break off a blow.</summary>
    static readonly string[] Breaking =
    [
        "FightUtil.OnUnitMove(%, 0, 0, 2000, 0, 3000, 0, 0)",
        "FightUtil.WalkRoleToPos(%, -1, 1, 1)",
        "FightUtil.GetRole(%):PlayAnimation(1)",
        "FightUtil.OnUnitReset(%)",
        "buff(%, 1, 2) FightUtil.GetRole(%):OnTriggerAnim()",
        "FightUtil.OnUnitStateChange(%, 1)",
        "FightUtil.OnUnitSetActive(%, false)",
        "FightUtil.OnUnitSetActive(%, true)",
        "buff(%, 1, 4)",
        "buff(%, 3, 4)",
    ];

    /// <summary>Orders that a blow goes on through, or after.</summary>
    static readonly string[] Harmless =
    [
        "FightUtil.OnUnitBeAttack(%, 0x101, 1, 0)",
        "FightUtil.OnUnitBeAttack(0x201, %, 1, 0)",
        "FightUtil.OnBattlePause(true)",
        "FightUtil.OnBattlePause(false)",
        "FightUtil.OnMainSkill(true, %)",
        "FightUtil.OnMainSkill(false, %)",
        "FightUtil.OnSuperMainSkill(true)",
        "FightUtil.OnSuperMainSkill(false)",
        "FightUtil.SetScale(2)",
        "FightUtil.SetScale(1)",
    ];

    /// <summary>
    /// The random test draws from these both the hero that strikes and the one a harmless order
    /// names, so orders for one hero fall into the blows of another.
    /// </summary>
    static readonly uint[] Ids = [Own, Own2, Enemy];

    /// <summary>
    /// Skill 20 has a run with a clip of its own. Hero 20 is an animal, which has no clip for a blow; hero 21 strikes only from where it stands.
    /// </summary>
    const string Tables = """
        alter table SkillShowConfig add skillrunaction int; insert into SkillShowConfig(id, skillrunaction) values (20, 1);
        insert into HeroConfig(id, model) values (20, 'goat'), (21, 'smith');
        """;

    /// <summary>
    /// Strikes in the same script that adds the hero, before its model is loaded. The trailing
    /// space lets a case append a further order.
    /// </summary>
    const string Coming = "FightUtil.OnUnitAdd(fighter(0x202, 21)) strike(0x202, 5) ";
    /// <summary>
    /// The delay of 0.8 outlasts the 0.2 seconds that the cases wait, so their second order meets a
    /// hero that is not born yet.
    /// </summary>
    const string Unborn = "local made = fighter(0x202) made.bornDelay = 0.8 FightUtil.OnUnitAdd(made) strike(0x202, 5)";
    /// <summary>
    /// Removes the hero in the script that changed it, with no time to load in between. The case
    /// then adds the same id again and expects its blow to hit once.
    /// </summary>
    const string Lost = "FightUtil.OnUnitChange(fighter(0x201, 3)) FightUtil.OnUnitRemove(0x201)";
    /// <summary>
    /// Action 5 was cut off by a change of state before this, so the fresh attack must not report
    /// its number.
    /// </summary>
    const string Anew = "FightUtil.OnUnitStateChange(0x202, 0) FightUtil.OnShowAttack(0x202)";
    const string Charge = "FightUtil.Skill_MoveRole_Soldier(0x103, 0, 3, 0, 0, true, 0, true, 0)";

    /// <summary>
    /// There is no parameter for an attack or a skill here, so a strike finds nothing in this
    /// animator that it could start or wait for.
    /// </summary>
    const string Animal = """
        <animator>
          <parameter name="walk" kind="bool"/> <parameter name="thurt" kind="trigger"/>
          <layer start="fightidle">
            <any to="hurt" when="thurt" blend="0"/>
            <state name="fightidle" clip="loop"> <way to="walk" when="walk" blend="0"/> </state>
            <state name="walk" clip="loop"> <way to="fightidle" when="!walk" blend="0"/> </state>
            <state name="hurt"> <way to="fightidle" exit="1" blend="0"/> </state>
          </layer>
        </animator>
        """;

    /// <summary>
    /// Only "fightidle" leads to "attack1", so a strike ordered during "walk" or "hurt" has to wait
    /// until the hero idles again. Each way needs its trigger and the number 1 together, while a
    /// hit leads to "hurt" from any state.
    /// </summary>
    const string Smith = """
        <animator>
          <parameter name="attack" kind="int"/> <parameter name="tattack" kind="trigger"/>
          <parameter name="skill" kind="int"/> <parameter name="tskill" kind="trigger"/>
          <parameter name="walk" kind="bool"/> <parameter name="thurt" kind="trigger"/>
          <layer start="fightidle">
            <any to="hurt" when="thurt" blend="0"/>
            <state name="fightidle" clip="loop" behaviours="IdleBehaviour">
              <way to="attack1" when="tattack, attack = 1"/> <way to="attack1" when="tskill, skill = 1"/> <way to="walk" when="walk" blend="0"/>
            </state>
            <state name="walk" clip="loop"> <way to="fightidle" when="!walk" blend="0"/> </state>
            <state name="attack1" behaviours="SkillBehaviour1"> <way to="fightidle" exit="1"/> </state>
            <state name="hurt"> <way to="fightidle" exit="1" blend="0"/> </state>
          </layer>
        </animator>
        """;

    public BlowTests()
        : base(
            Tables,
            (res, _) =>
            {
                Add(res, "role/goat", Figure, Animal, "clip loop 1 loop\nclip hurt 0.3");
                // The blow lasts 1 second and hits at 0.5, so a wait of 2 seconds covers the hit
                // and the return even after a short delay.
                Add(res, "role/smith", Figure, Smith, "clip loop 1 loop\nclip hurt 0.3\nclip attack1 1\nevent 0.5 onAttack 1");
            }
        )
    {
        // An action has no entry in `struck` until its first hit, which is why tests compare with
        // nil. `returns` starts as nil too, hence the `or 0`; tests that count it set it to 0
        // first.
        Do(
            """
            struck, away = {}, {}
            function fighter(id, hero)
              return unit(id, { hero = { id = hero or 1 }, backToPos = function() away[id] = nil returns = (returns or 0) + 1 end })
            end
            function strike(id, action, row)
              away[id] = true
              FightUtil.GetRole(id):ReleaseSkill(0, row or 1, Vector3.New(0, 0, 0), 0, 1, action)
            end
            LuaMessenger.AddListener("to.skill.data", function(action) struck[action] = (struck[action] or 0) + 1 end)
            """
        );
        // The text is run as a script that calls fighter, so the functions above must be defined
        // first.
        Muster("fighter(0x101), fighter(0x102), fighter(0x201)");
    }

    /// <summary>
    /// Plays 300 rounds of orders drawn from a seeded generator, so a failing seed can be run
    /// again. In about a third of the rounds a breaking order comes before the strike. Two things
    /// must hold at the end: no hero is still awaited, and each blow that was hit before it was
    /// broken off, or never broken off, has exactly one hit moment.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Whatever_is_ordered_heroes_return_and_no_blow_is_lost_that_only_hits_and_halts_have_met(int seed)
    {
        Warm("role/w_yang_skin");
        var random = new Random(seed);
        Dictionary<uint, int> latest = []; // each hero's last blow, as long as nothing may have broken it off
        List<int> whole = [];
        for (int action = 1; action <= 300; action++)
        {
            uint id = Ids[random.Next(Ids.Length)];
            if (random.Next(3) == 0)
            {
                // Settles the last blow before the order is given, because a hit that came earlier
                // must still count once.
                Break(id);
                string order = Breaking[random.Next(Breaking.Length)];
                Do(order.Replace("%", id.ToString()));
                FinishLoads(); // a sheep's model that came later would break off the blow
                Pass(random.Next(3) * 0.05f);
                Do($"buff({id}, 3, {Ice}) FightUtil.OnUnitStateChange({id}, 0)");
            }
            // A new strike may itself cut off the one before. After a breaking order the entry is
            // already gone, and this call changes nothing.
            Break(id);
            Do($"strike({id}, {action})");
            // A hero that is switched off owes no hit moment, though it must still leave `away` by
            // the end.
            if (Ctrl(id).IsActive)
                latest[id] = action;
            // Gives zero to four orders, 0 to 0.15 seconds apart. None of them touches `latest`,
            // so the blows under way remain due.
            for (int more = random.Next(5); more > 0; more--)
            {
                Pass(random.Next(4) * 0.05f);
                Do(Harmless[random.Next(Harmless.Length)].Replace("%", Ids[random.Next(Ids.Length)].ToString()));
            }
            Pass(random.Next(3) * 0.5f);
        }
        // The last rounds may have left a pause, a skill or double speed on, and blows held by
        // them could not end in the 2 seconds that follow.
        Do("FightUtil.SetScale(1) FightUtil.OnBattlePause(false) FightUtil.OnMainSkill(false, 0) FightUtil.OnSuperMainSkill(false)");
        Pass(2);
        // Whatever is still in `latest` was never broken off, so it has to have hit by now.
        whole.AddRange(latest.Values);
        // The script joins the ids that are still awaited, so a failure names the heroes that did
        // not return.
        Assert.Equal("", Do("local ids = '' for id in pairs(away) do ids = ids .. id .. ' ' end return ids"));
        Assert.All(whole, action => Assert.Equal($"{action}: 1", Do($"return '{action}: ' .. (struck[{action}] or 0)")));

        // Forgets the hero's last blow, and keeps its action in `whole` only if it has hit
        // already. If action 7 has one hit it is checked at the end; if action 8 has none it is
        // dropped, since it may hit or not.
        void Break(uint id)
        {
            if (latest.Remove(id, out int action) && Do($"return struck[{action}]") != "nil")
                whole.Add(action);
        }
    }

    /// <summary>
    /// Runs each of the 20 orders at the start of a blow and 0.2 seconds into it, 40 runs on one
    /// hero, and expects one return for each.
    /// </summary>
    [Fact]
    public void The_end_of_a_blow_is_told_once_whatever_is_ordered_meanwhile()
    {
        // Lifts the halts that an order may have left, which would otherwise keep the blow from
        // ending within the wait.
        const string GoOn =
            "FightUtil.OnBattlePause(false) FightUtil.OnMainSkill(false, 0) FightUtil.OnSuperMainSkill(false) buff(0x101, 3, 2) buff(0x101, 3, 4)";
        Warm("role/w_yang_skin");
        foreach (string order in Breaking.Concat(Harmless))
        foreach (float wait in (float[])[0, 0.2f])
        {
            Do("returns = 0 strike(0x101, 1)");
            Pass(wait);
            Do(order.Replace("%", "0x101"));
            FinishLoads();
            Do(GoOn);
            Pass(2);
            // Readies the hero for the next run. The count is read only afterwards, so a second
            // return caused by these orders would show.
            Do("FightUtil.OnUnitStateChange(0x101, 0) FightUtil.OnUnitSetActive(0x101, true) FightUtil.OnUnitReset(0x101)");
            Pass(0.5f);
            // The order and the wait are in both tuples only to name the run that failed.
            Assert.Equal((order, wait, "1"), (order, wait, Do("return returns")));
        }
    }

    /// <param name="then">The order that comes some seconds after the first.</param>
    /// <param name="end">What has to be true in the end.</param>
    [Theory]
    [InlineData(Unborn, 0.2f, "FightUtil.OnUnitFly(0x202, 2, 0, 1, Vector3.New(0, 0, 0))", "away[0x202] == nil")]
    [InlineData(Unborn, 0.2f, "FightUtil.OnUnitStateChange(0x202, 1)", "away[0x202] == nil")]
    [InlineData(Coming + "FightUtil.OnUnitStateChange(0x202, 1)", 0, "", "away[0x202] == nil")]
    [InlineData(Coming + "FightUtil.OnUnitStateChange(0x202, 1)", 0, Anew, "struck[5] == nil")]
    [InlineData(Lost, 5, "FightUtil.OnUnitAdd(fighter(0x201, 21)) strike(0x201, 5)", "struck[5] == 1")]
    [InlineData(Charge, 0.3f, "men.unit:ShowAttack() men.unit:PlayAnimation(1)", "FightUtil.GetRolePos(0x103).x == -3")]
    public void Whoever_was_sent_into_a_blow_comes_back(string order, float wait, string then, string end)
    {
        // `men` is global because the charge's case reaches the formation through `men.unit` in a
        // later script. That case expects it back at its home, x -3.
        Do("men = troop(0x103)");
        Muster("men");
        Do(order);
        // Loads finish only after the first order, so that a hero who is added there gets its
        // strike without a model.
        FinishLoads();
        Pass(wait);
        Do(then);
        FinishLoads();
        Pass(2);
        Assert.Equal("true", Do($"return tostring({end})"));
    }

    /// <summary>The first step of a new animator clears the number of the clip.</summary>
    [Theory]
    [InlineData("FightUtil.OnUnitSetActive(0x202, false)", "FightUtil.OnUnitSetActive(0x202, true)")]
    [InlineData("FightUtil.OnUnitChange(fighter(0x202))", "FightUtil.OnUnitChange(fighter(0x202, 21))")]
    [InlineData("FightUtil.OnUnitRemove(0x202)", "FightUtil.OnUnitAdd(fighter(0x202, 21))")]
    public void A_blow_falls_that_is_ordered_in_the_frame_in_which_a_hero_appears(string before, string appear)
    {
        Muster("fighter(0x202, 21)");
        Do(before);
        Pass(5);
        // Both orders run in one script, so no frame passes between the hero's appearance and the
        // strike.
        Do(appear + " strike(0x202, 5, 2)");
        Pass(2);
        Assert.Equal("1 true", Do("return (struck[5] or 0) .. ' ' .. tostring(away[0x202] == nil)"));
    }

    /// <summary>The script sends the hero home at the end of its first blow, which is the moment at which the second begins.</summary>
    [Fact]
    public void Two_blows_in_a_row_end_once_each()
    {
        // This callback replaces the one from fighter, so `away` is not cleared here and `returns`
        // alone tells of the ends.
        Do(
            """
            returns = 0
            local made = fighter(0x202)
            made.backToPos = function() returns = returns + 1 FightUtil.MoveRole4(0x202, 0, 0, 0, 0.5, true, 0, true) end
            FightUtil.OnUnitAdd(made)
            """
        );
        FinishLoads();
        Do("strike(0x202, 5)");
        Pass(0.3f);
        Do("strike(0x202, 6)");
        Pass(0.3f);
        // At 0.6 seconds the second blow has run for 0.3, so only the first may have ended.
        Assert.Equal("1", Do("return returns"));
        Pass(2);
        Assert.Equal("2 1", Do("return returns .. ' ' .. struck[6]"));
    }

    /// <summary>The animator decides whether that breaks off the blow; this one's does not.</summary>
    [Fact]
    public void A_model_hears_of_a_walk_that_begins_during_its_blow()
    {
        Do("strike(0x101, 5)");
        Pass(0.2f);
        Do("FightUtil.WalkRoleToPos(0x101, -1, 1, 1)");
        Pass(0.1f, 0.02f);
        // At 0.3 seconds the blow still plays, yet the animator already has its "walk" set.
        Assert.True(Plays(Own, "attack1") && Ctrl(Own).GetComponent<Animator>()!.GetBool("walk"));
    }

    [Fact]
    public void A_skills_run_that_is_ordered_during_a_blow_is_shown_after_it_and_not_at_the_next_walk()
    {
        Do("strike(0x101, 5)");
        Pass(0.2f);
        // The last argument picks row 20, whose run has a clip. The move takes 2 seconds from
        // here, so at 1.4 seconds the blow is over and the run still goes on.
        Do("FightUtil.SkillMoveRole(0x101, 0, 3, 0, 2, true, 0, true, 20)");
        Pass(1.2f);
        Assert.True(Plays(Own, "run_skill"));
        Pass(1);
        Do("FightUtil.WalkRoleToPos(0x101, -3, 0, 1)");
        Pass(0.5f);
        // The run was over before this walk, so its clip must not turn up again.
        Assert.True(Plays(Own, "walk"));
    }

    [Fact]
    public void A_model_without_the_clip_of_a_blow_walks_and_is_hit()
    {
        // Hero 20 has the animal's model. If its strike waited for a clip that never plays,
        // neither the walk nor the hit below would be shown.
        Muster("unit(0x202, { hero = { id = 20 } })");
        Do("strike(0x202, 5) FightUtil.WalkRoleToPos(0x202, 0, 0, 1)");
        Pass(0.3f);
        Assert.True(Plays(Enemy2, "walk"));
        Pass(1);
        Do("strike(0x202, 6)");
        Pass(0.2f);
        Do("FightUtil.OnUnitBeAttack(0x101, 0x202, 1, 0)");
        Pass(0.1f);
        Assert.True(Plays(Enemy2, "hurt"));
    }

    [Theory]
    [InlineData("a model that comes late", 2, "1")]
    [InlineData("a missing model", 3, "nil")]
    public void A_blow_is_over_that_is_ordered_before_there_is_a_model(string model, int row, string strikes)
    {
        AllowError("load role error");
        // `row` is the hero's id here, not the row of the strike.
        Do($"FightUtil.OnUnitAdd(fighter(0x202, {row})) strike(0x202, 5)");
        FinishLoads();
        Pass(1.5f);
        // Without a model there is no hit moment, but the hero must be handed back all the same.
        Assert.Equal((model, strikes + " nil"), (model, Do("return tostring(struck[5]) .. ' ' .. tostring(away[0x202])")));
        Do("strike(0x202, 6)");
        Pass(1.5f);
        Assert.Equal((model, strikes + " nil"), (model, Do("return tostring(struck[6]) .. ' ' .. tostring(away[0x202])")));
    }

    [Theory]
    [InlineData("FightUtil.OnUnitBeAttack(0x101, 0x202, 1, 0)", "FightUtil.OnUnitBeAttack(0x101, 0x202, 1, 0)")]
    [InlineData("FightUtil.OnUnitBeAttack(0x101, 0x202, 1, 0)", "FightUtil.WalkRoleToPos(0x202, 0, 0, 1)")]
    [InlineData("FightUtil.WalkRoleToPos(0x202, 0, 0, 1)", "FightUtil.OnUnitBeAttack(0x101, 0x202, 1, 0)")]
    public void A_blow_falls_that_has_to_wait_for_the_end_of_a_hit_or_of_a_step(string before, string meanwhile)
    {
        Muster("unit(0x202, { hero = { id = 21 } })");
        foreach (int row in (int[])[1, 2])
        {
            // The strike comes 0.05 seconds into a hit or a step, and the second order 0.15 later.
            // A hit's clip lasts 0.3 seconds, so at 0.2 the strike is still waiting for
            // "fightidle" and must outlive that order too.
            Do(before);
            Pass(0.05f);
            Do($"strike(0x202, {row}, {row})");
            Pass(0.15f);
            Do(meanwhile);
            Pass(2);
            Assert.Equal("1", Do($"return struck[{row}]"));
        }
    }

    [Theory]
    [InlineData("FightUtil.OnMainSkill(true, 0x101)")]
    [InlineData("FightUtil.OnSuperMainSkill(true)")]
    public void A_helper_whom_a_skill_summons_strikes_at_once(string skill)
    {
        // The skill is still on while 0x102 strikes: its blow must run through although the enemy
        // stands paused.
        Do(skill + " strike(0x102, 5)");
        Pass(1.2f);
        Assert.Equal("1 true", Do("return struck[5] .. ' ' .. tostring(away[0x102] == nil)"));
        Assert.True(Ctrl(Enemy).m_bPauseCtrl);
        // A reset frees the enemy from the pause even though the skill has not ended.
        Do("FightUtil.OnUnitReset(0x201)");
        Assert.False(Ctrl(Enemy).m_bPauseCtrl);
    }
}
