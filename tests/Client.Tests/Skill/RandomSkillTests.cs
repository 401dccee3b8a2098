/*
 * Builds random skill tables and effect bundles, fights two battles with random orders and checks
 * the stage after each. The tables are drawn once from a fixed seed, while the seed of the test
 * decides the orders and the waits between them, so a failing number can be played again. In each
 * battle the orders come first, then LetAllEnd brings everything to rest, CheckStage and CheckHero
 * compare with the state before, and LeaveInTheMidst quits amid new orders. The orders given
 * through Tell are logged, and Check prints the latest of them with a failure.
 */
using System.Globalization;
using System.Numerics;
using System.Text;
using Client.Tests.Battle;
using Engine;
using kq;
using kq.skill;
using Xunit;

namespace Client.Tests.Skill;

/// <summary>
/// Skills with random rows, effects and bullets, whose stages heroes and troops play in any order. Whatever was played, everybody stands again,
/// nothing is held, and no effect is left. SKILLS=200 plays more of them, and SKILLS=17-17 that one.
/// </summary>
public sealed class RandomSkillTests : BattleTest
{
    const int Skills = 120;
    const int Effects = 24;
    const int Bullets = 12;
    const uint Troop = 0x103;
    const uint EnemyTroop = 0x203;
    const uint Nobody = 0x999;

    static readonly uint[] heroes = [Own, Own2, Enemy, Enemy2];
    /// <summary>
    /// Built from heroes, so it must stay below that field: static fields are set in the order they
    /// are written. Nobody is not mustered, which makes some orders name a unit that does not
    /// exist.
    /// </summary>
    static readonly uint[] units = [.. heroes, Troop, EnemyTroop, Nobody];

    /// <summary>What the templates of effects may hold.</summary>
    static readonly string[] templates =
    [
        """<object name="s"><ParticleSystem/><object name="t"><ParticleSystem/><TrailRenderer/></object></object>""",
        """
            <EffectDelay><field name="objs"><item v="#ring"/><item v="#ring2"/></field><field name="tm"><item v="0"/><item v="0.5"/></field></EffectDelay>
            <object name="ring" id="ring" active="false"><SpriteRenderer/></object><object name="ring2" id="ring2"><ParticleSystem/></object>
            """,
        """
            <TimeScaler><field name="arrayTimeScaleData">
              <item beginFrame="3" endFrame="12" scale="0.3"/><item beginFrame="9" endFrame="15" scale="2"/>
            </field></TimeScaler><ParticleSystem/>
            """,
        """
            <EffectToCameraShake><field name="effectToCameraShakeData">
              <item shakeTimePoint="0.2"/><item shakeTimePoint="0.4"/>
            </field></EffectToCameraShake>
            """,
        """<LineRenderer/><object name="b"><LineRenderer/><UVAnim speedX="1"/></object>""",
        """<Animator controller="@:moves"/><object name="d"><Delay delayTime="0.3"/><MeshRenderer sharedMaterial="@:skin"/></object><RealTimeParticle/>""",
        """<ParticleScaler particleScale="2"/><object name="p" id="p"><ParticleSystem/></object>""",
        "",
    ];

    readonly List<string> told = [];
    /// <summary>
    /// Replaced by a seeded one at the start of the test; the tables do not depend on it.
    /// </summary>
    Random random = new();

    /// <summary>
    /// MakeTables runs before the object exists, hence it is static and gets a generator of its
    /// own. Its seed is the same for each battle number, so skill 17 has the same row in all of
    /// them.
    /// </summary>
    public RandomSkillTests()
        : base(MakeTables(new Random(1)), (res, _) => AddBundles(res)) =>
        Do(
            """
            function troop(id)
              return unit(id, { isSoldier = 1, soliderNum = 20, soliders = {}, hero = { id = 9, level = 1 } })
            end
            """
        );

    public static TheoryData<int> Battles => Seeds.Wanted("SKILLS", 4);

    [Theory, MemberData(nameof(Battles))]
    public void Whatever_skills_are_played_the_battle_ends_clean(int seed)
    {
        // These errors may or may not turn up, depending on what is drawn, so they are allowed and
        // not expected.
        AllowError("failed to get anim data", "飞行特效特效无", "连线特效无绑定点");
        random = new Random(seed);
        // For about half of the seeds the effects are loaded beforehand; for the others an order
        // can be overtaken by the next while its effect is still loading.
        if (random.Next(2) == 0)
            Warm([.. Enumerable.Range(0, Effects).Select(i => "effect/fx" + i)]);
        // The second battle starts after the first was left in the middle, so anything the first
        // leaves behind can show up in it.
        for (int battle = 0; battle < 2; battle++)
        {
            if (battle > 0)
                StartBattle();
            Muster("unit(0x101), unit(0x102, { hero = { id = 2 } }), unit(0x201), unit(0x202), troop(0x103), troop(0x203)");
            var before = heroes.ToDictionary(id => id, id => (Hero(id).GetBody()!.LocalScale, Hero(id).Position));
            for (int i = 0; i < 60; i++)
            {
                // Counts down to 0 inclusive, so one to four orders are given with no time passing
                // between them.
                for (int together = random.Next(4); together >= 0; together--)
                    GiveOrder();
                Pass(random.Next(5) == 0 ? 1 : random.NextSingle() * 0.3f);
            }
            LetAllEnd();
            CheckStage();
            foreach (var (id, (scale, place)) in before)
                CheckHero(id, scale, place);
            LeaveInTheMidst();
        }
    }

    void LetAllEnd()
    {
        // Pauses are lifted first, since effects that stand still would not run out in the waits
        // below. The main skills end next, and then each hero gets an action 7.
        Tell("FightUtil.OnBattlePause(false) CombatTime.PauseCombat(false)");
        Tell("CombatTime.OnMainSkill(false) FightUtil.OnMainSkill(false, 0)");
        Tell("CombatTime.OnSuperMainSkill(false) FightUtil.OnSuperMainSkill(false)");
        foreach (uint id in heroes)
            Tell($"FightUtil.OnSkillAction {{ unitid = {id}, target = {id}, skillid = 1, skilltype = 1, action = 7 }}");
        // Loads that are still pending would bring their effects after the check. Playing on for
        // 20 seconds can ask for new ones, so loading and waiting are done twice.
        FinishLoads();
        Pass(20);
        FinishLoads(); // of what was asked for meanwhile
        Pass(5);
    }

    void CheckStage()
    {
        Check(Time.Scale == 1, $"time runs at {Time.Scale}");
        Check(GameObject.Find("Main Camera")!.GetComponent<Camera>()!.Enabled, "the camera is off");
        Check(effects.Count == 0, $"{effects.Count} effects are left");
        // A unit may keep its entry in the map, but the list of handles in it must be empty.
        Check(((SkillStageHandler)Scene.m_skillStageHandler).mapSkillEffect.Values.All(handles => handles.Count == 0), "handles are kept");
    }

    void CheckHero(uint id, Vector3 scale, Vector3 place)
    {
        var body = Hero(id).GetBody()!;
        Check(Vector3.Distance(scale, body.LocalScale) < 0.01f, $"{id:x} has the size {body.LocalScale}");
        Check(Vector3.Distance(place, Hero(id).Position) < 0.01f, $"{id:x} has moved");
        Check(Plays(id, "fightidle") && body.GameObject.GetComponent<Animator>()!.Speed == 1, $"{id:x} is not idle");
        // Cinematics move heroes to another layer and skills can hide them, so both are checked
        // along with size, place and animation.
        Check(body.GameObject.Layer == 0 && body.GameObject.ActiveSelf, $"{id:x} is out of sight");
    }

    /// <summary>Leaves the battle amid effects, pauses and cinematics.</summary>
    void LeaveInTheMidst()
    {
        for (int i = 0; i < 8; i++)
        {
            GiveOrder();
            Pass(0.05f);
        }
        QuitBattle();
        // Loads that were pending when the battle was quit finish now, when nobody wants them any
        // more. Their copies must go back like the rest, which the count below shows.
        FinishLoads();
        Pass(0.2f);
        Check(CopiesInUse().Count == 0, "copies are in use: " + string.Join(", ", CopiesInUse()));
        Check((effects.Count, TimerManager.Count) == (0, 0), $"{effects.Count} effects and {TimerManager.Count} timers outlive the battle");
        Check(GameObject.Find("BloodRoot")!.Transform.ChildCount == 0, "a head bar outlives the battle");
        Check(Time.Scale == 1, $"time runs at {Time.Scale} after the battle");
    }

    /// <summary>
    /// The log is cut to the latest 60 orders. Waits and loads are not in it, so the seed is needed
    /// to play the same thing again.
    /// </summary>
    void Check(bool isRight, string fault) => Assert.True(isRight, $"{fault}, after\n{string.Join('\n', told.TakeLast(60))}");

    void Tell(string order)
    {
        // Logged before it is run, so the list also holds an order that fails.
        told.Add(order);
        Do(order);
    }

    void GiveOrder()
    {
        // These four values are drawn for each order, whether it uses them or not. Adding,
        // dropping or moving a draw here changes everything a given seed plays from then on.
        uint unit = units[random.Next(units.Length)];
        uint target = units[random.Next(units.Length)];
        // The upper bound of Next is exclusive, so the skill runs from 1 to 121, and 121 has no
        // row in the tables.
        int skill = random.Next(1, Skills + 2);
        string isOn = random.Next(2) == 0 ? "true" : "false";
        // Seven of the twelve numbers are skill actions, the rest one kind each. Number 11 is
        // split: a third of the time it skips the cinematic, otherwise it switches the super
        // skill. The guarded case must stand before the plain one to be reached.
        switch (random.Next(12))
        {
            case <= 6:
                Tell(Action(unit, target, skill));
                break;
            case 7:
                string place = "Vector3.New(2, 1, 1)";
                int bullet = random.Next(1, Bullets + 1);
                Tell($"FightUtil.OnStartBullet({Bit}, {unit}, {unit}, {target}, {skill}, {bullet}, {random.Next(9)}, {Moment}, {place})");
                break;
            case 8:
                Tell($"CombatTime.OnMainSkill({isOn}) FightUtil.OnMainSkill({isOn}, {unit})");
                break;
            case 9:
                Tell($"CombatTime.PauseCombat({isOn}) FightUtil.OnBattlePause({isOn})");
                break;
            case 10:
                string damage =
                    $"{random.Next(3) * 100}, {Bit}, {Bit}, {random.Next(3) * 40}, {random.Next(2) * 40}, {random.Next(2) * 20}";
                Tell(
                    $"FightUtil.OnSkillResult({unit}, {target}, {skill}, {random.Next(16)}, {damage}, {Bit}, {Bit}, {Bit}, {random.Next(2) * 7})"
                );
                break;
            case 11 when random.Next(3) == 0:
                Tell("LuaMessenger.Broadcast('battle.super.skill.skip.result', {})");
                break;
            case 11:
                Tell($"CombatTime.OnSuperMainSkill({isOn}) FightUtil.OnSuperMainSkill({isOn})");
                break;
        }
    }

    /// <summary>
    /// Draws anew each time it is read, so two uses in one order can differ. The same holds for
    /// Moment.
    /// </summary>
    int Bit => random.Next(2);

    /// <summary>
    /// Put together as text from 0.1 to 0.8, which keeps the decimal point whatever the culture.
    /// </summary>
    string Moment => $"0.{random.Next(1, 9)}";

    string Action(uint unit, uint target, int skill)
    {
        // Each unit is hit with a chance of one in three, so the list may be empty and may hold
        // the caster himself or nobody's id.
        string hit = string.Join(", ", units.Where(_ => random.Next(3) == 0));
        uint flyer = random.Next(3) == 0 ? target : unit;
        int type = random.Next(3) == 0 ? random.Next(1, 5) : 0;
        // A skill type is given for a third of the actions and is 0 otherwise. The integer
        // division turns 0 to 3 into the stages 0, 0, 1 and 1.
        string step = $"skilltype = {type}, action = {random.Next(8)}, stage = {random.Next(4) / 2}";
        return $"FightUtil.OnSkillAction {{ unitid = {unit}, flyid = {flyer}, skillid = {skill}, {step}, target = {target}, "
            + $"realTargets = {{ {hit} }}, destPosX = 2, destPosY = 1, flyTime = {Moment} }}";
    }

    static string MakeTables(Random random)
    {
        var sql = new StringBuilder(
            SkillTest.NumbersAndTroops
                + """
                update HeroConfig set mainskill = 1; alter table HeroConfig add godskill int;
                create table SkillConfig(id int, name text, casttype text, range2 text, starttm int, synctime int, skillmid int, target int);
                create table SkillShowConfig(id int, skilltype int, actidx int, animtime int, skillanim text, sing text, fly text, link text,
                  treatHit text, paoshow text, start text, startTarget text, startDelay text, effect text, effectDelay text);
                create table BulletConfig(id int, fx text, fxmove int, trace int, pos int, waittime int, moveparam text);
                insert into EffectConfig(id, lifetime, bind) values ('dazhao_baodian', 300, 'hit');

                """
        );
        for (int i = 0; i < Effects; i++)
            Insert(
                "EffectConfig",
                $"fx{i}",
                100 + random.Next(20) * 100,
                OneOf("hit", "5", "3", "8", "9", "DiMian", "H_weapon_R", "QuGan", ""),
                OneOf("", "0|1|0"),
                OneOf("", "0|30|0"),
                random.Next(3),
                random.Next(2)
            );
        for (int i = 1; i <= Skills; i++)
        {
            string cast = OneOf("1", "2|300|4", "2|100|3", "4|200|2", "5|300|3", "7", "9", "");
            string range = OneOf("", "1", "2", "3", "4", "5", "6", "7", "8");
            Insert("SkillConfig", i, $"skill{i}", cast, range, random.Next(5) * 100, random.Next(3) * 100, random.Next(2), random.Next(3));
            // One skill in six gets a cinematic. AddBundles makes no bundle for lost, so that one
            // stands for a cinematic whose object cannot be had.
            string cinematic = random.Next(6) == 0 ? OneOf("rain", "plain", "lost") : "";
            string shot = OneOf("", "1", "1|2", "0|3");
            // The values go in by position, in the order of the columns in the create statement.
            // The lists are drawn one by one, so a skill can have three effects and a single
            // delay.
            Insert(
                "SkillShowConfig",
                [
                    .. (object[])[i, random.Next(1, 4), random.Next(1, 3), 500 + random.Next(10) * 100, cinematic],
                    .. (object[])[OneOf("", Effect()), OneOf("", Effect()), OneOf("", Effect()), OneOf("", Effect()), shot],
                    .. (object[])[Several(Effect), Several(() => $"{random.Next(9)}"), Several(Delay), Several(Effect), Several(Delay)],
                ]
            );
        }
        for (int i = 1; i <= Bullets; i++)
            Insert("BulletConfig", i, Effect(), random.Next(2), random.Next(2), random.Next(3), random.Next(5) * 100, OneOf("", "1500"));
        return sql.ToString();

        // Puts each value between single quotes and escapes nothing, so no value may contain a
        // quote.
        void Insert(string table, params object[] values) =>
            sql.AppendLine(CultureInfo.InvariantCulture, $"insert into {table} values ('{string.Join("', '", values)}');");
        string OneOf(params string[] from) => from[random.Next(from.Length)];
        // Joins none to three items with bars; none gives an empty text.
        string Several(Func<string> item) => string.Join('|', Enumerable.Range(0, random.Next(4)).Select(_ => item()));
        string Effect() => "fx" + random.Next(Effects);
        string Delay() => $"{random.Next(5) * 100}";
    }

    static void AddBundles(BundleFolder res)
    {
        // Slows time within the cinematic, so that the checks of Time.Scale have something to find
        // if an end fails to set it back.
        const string SlowMotion = """
            <TimeScaler><field name="arrayTimeScaleData"><item beginFrame="6" endFrame="300" scale="0.5"/></field></TimeScaler>
            """;
        AddModel(res, "effect/dazhao_baodian", "");
        AddModel(res, "superskill/rain", SkillTest.Cinematic + SlowMotion);
        AddModel(res, "superskill/plain", "");
        // With 24 effects and 8 templates each template serves three effects, for example fx0, fx8
        // and fx16, which differ in their rows.
        for (int i = 0; i < Effects; i++)
            AddModel(res, "effect/fx" + i, templates[i % templates.Length]);
    }
}
