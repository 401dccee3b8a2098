/*
 * Checks how units on the exploration map walk, take orders and taps, and obtain and return their
 * models. A typical test opens a drawn map, gives orders in a Lua chunk, lets time pass and
 * compares the notes, the hero's cell or the models in use. Lua globals such as hero last from one
 * Do to the next within a test. Timing is part of the setup: Pass spreads a time over frames,
 * while World.Step makes one frame of the given length.
 */
using System.Numerics;
using Engine;
using rpg;
using Xunit;

namespace Client.Tests.Scene;

public class ExplorationUnitTests : ExplorationTest
{
    /// <summary>
    /// The first walk is under way when two more orders arrive in one chunk. The hero still
    /// finishes the step from 0,0 to 1,0, and only the latest order then counts, so neither 'first'
    /// nor 'second' is noted. The noted positions are cell centres in tiles of 100: 50, 150, 250.
    /// </summary>
    [Fact]
    public void A_walk_reports_its_steps_and_the_latest_order_takes_over_at_the_next_cell()
    {
        Open("......");
        Do("map.move = note 'step' addHero(0, 0) map:MoveUnitFunc(1, 5, 0, note 'first')");
        Pass(0.2f);
        Do("map:MoveUnitFunc(1, 4, 0, note 'second') map:MainUnitToNode { gridx = 2, gridy = 0, callback = note 'third' }");
        Pass(2);
        Assert.Equal("step(1,50,50,150,50,360,2) step(1,150,50,250,50,90,2) third(true)", Notes());
        Assert.Equal("2_0", HeroCell);

        // an order without a path reports an arrival at once, and StopWalking drops the order that was waiting
        Do("map.move = nil hero.movefun = nil map:MoveUnitFunc(1, 2, 0, note 'stay') map:MoveUnit(1, 5, 0) map:MoveUnit(1, 0, 0)");
        Do("hero:StopWalking() map:MoveUnitFunc(1, 4, 0, note 'last')");
        Pass(2);
        Assert.Equal(("stay(true) last(true)", "4_0"), (Notes(), HeroCell));
    }

    /// <summary>
    /// Row 1 is open only at its two ends, so the way from the top row to 0,2 leads back through
    /// 0,1. From 0.7 seconds on, moveUpdate repeats that order while the hero moves. If an order
    /// restarted the step in progress, he would never reach a cell at which to turn.
    /// </summary>
    [Fact]
    public void A_unit_that_gets_an_order_in_every_frame_still_turns_at_the_next_cell()
    {
        Open("...... .####. ......");
        Do("addHero(0, 0) map:MoveUnit(1, 5, 0)");
        Pass(0.7f);
        Do("hero.moveUpdate = function(id) map:MoveUnit(id, 0, 2) end");
        Pass(3);
        Assert.Equal("0_2", HeroCell);
    }

    /// <summary>
    /// The depth falls by 5 with each row, from -5 in row 0 to -15 in row 2. The camera stands at z
    /// -100, so the smaller value is the nearer one.
    /// </summary>
    [Fact]
    public void On_a_flat_map_a_unit_comes_nearer_to_the_camera_with_each_row()
    {
        Open();
        Do("addHero(0, 0)");
        Assert.Equal(-5, Hero.Transform.LocalPosition.Z);
        Do("map:MoveUnit(1, 0, 2)");
        Pass(3);
        Assert.Equal(-15, Hero.Transform.LocalPosition.Z);
    }

    /// <summary>
    /// Beyond 1,0 lies a blocked column in the first drawing and the edge of the grid in the last.
    /// The tap towards 0,1 comes either before or after the long frame, and both orders must bring
    /// the hero there.
    /// </summary>
    [Theory]
    [InlineData("..# ..#", false)]
    [InlineData("..# ..#", true)]
    [InlineData(".. ..", false)]
    public void A_long_frame_that_carries_the_player_off_the_walkable_cells_does_not_strand_him(string drawing, bool tapsOnTheWay)
    {
        Open(drawing);
        Do("addHero(0, 0) hero.moveSpeed = 9 map:MoveUnit(1, 1, 0)");
        Pass(0.05f);
        if (tapsOnTheWay)
            Tap(0, 1);
        // This has to be one single frame. Split into short ones, the time would not carry him
        // past his target in one go.
        World.Step(0.2f);
        if (!tapsOnTheWay)
            Tap(0, 1);
        Pass(1, frame: 0.02f);

        Assert.Equal("0_1", HeroCell);
    }

    [Fact]
    public void Failing_callbacks_unknown_ids_and_cells_outside_the_grid_cost_a_line_each()
    {
        ExpectError("boom", "has no unit 7", "has no cell 6,0", "has no cell -1,0", "no cell of the exploration map lies at");
        Open();
        Do("map.move = function() error 'boom' end addHero(0, 0) map:MoveUnit(1, 3, 3)");
        Do("map:MoveUnit(7, 0, 0) map:MoveUnit(1, 6, 0) map:SetRolePos(hero, -1, 0)");
        Do("map:WalkToNode(hero, Vector2.New(40, 0), Vector2.New(0, 0), nil)");
        Pass(4);

        Assert.Equal("3_3", HeroCell);
        // A cell outside the grid yields no unit, an id already in use yields the unit that has
        // it, and a second removal of the same id returns false.
        Assert.Equal(
            "nil true true false",
            Do(
                "return map:AddObjUnit(2, 0, 6, 0, 1, {}), hero == map:AddObjRoleUnit(1, 0, 5, 0, 1, {}), map:RemoveObjUnit(1), map:RemoveObjUnit(1)"
            )
        );
    }

    /// <summary>
    /// Directions count counter-clockwise from straight up, while the angle runs clockwise: 0 gives
    /// 1, 270 gives 3, 180 gives 5 and 90 gives 7. The rows 5.4 and 5.6 enclose the edge between
    /// directions 1 and 8.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(5.4f, 1)]
    [InlineData(5.6f, 8)]
    [InlineData(86, 7)]
    [InlineData(94, 7)]
    [InlineData(135, 6)]
    [InlineData(176, 5)]
    [InlineData(184, 5)]
    [InlineData(225, 4)]
    [InlineData(270, 3)]
    [InlineData(315, 2)]
    public void A_step_picks_the_facing_that_scripts_set_for_its_direction(float clockwise, int direction)
    {
        // Each direction gets a rotation whose X is its own number, so the X read back below names
        // the direction that was picked.
        Do("for direction = 1, 9 do map:SetDirectionVector3(direction, Vector3.New(direction, 0, 0)) end");
        // Sine comes first because the angle is measured from the y axis: 0 gives the step (0, 1)
        // and 90 gives (1, 0).
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(clockwise));

        Assert.Equal(direction, RpgFacing.RotationOf(RpgFacing.AngleOf(new Vector2(sin, cos))).X);
    }

    /// <summary>
    /// The unit with an AIfun receives its tap itself, and the one without it goes to
    /// MainUnitClickNpcLua. Neither tap, nor the one outside the grid, may move the hero. The tap
    /// on the free cell 0,3 then notes stop before path and sends him off.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_tap_goes_to_the_unit_under_it_and_else_makes_the_player_walk(bool is3D)
    {
        Open(root: $"Scene3D = {(is3D ? "true" : "false")}, CamUpdateMove = true, collecting = 1");
        Do("addHero(0, 0) addNpc(7, 4, 1, note 'ai') quiet = addNpc(6, 4, 3) quiet.Transform.LocalScale = Vector3.New(0.2, 0.2, 0.2)");
        Do("map.MainUnitClickLua, map.StopCollectLua, map.MainUnitClickNpcLua = note 'path', note 'stop', note 'npc'");

        Tap(4, 1);
        Tap(4, 3);
        Tap(9, 9); // beside the map
        Assert.Equal("ai(2) npc(4,3)", Notes());
        Assert.False(Hero.walking);

        Tap(0, 3);
        Pass(3);
        Assert.Equal(("stop() path()", "0_3"), (Notes(), HeroCell));
    }

    [Fact]
    public void A_3D_tap_beside_the_ground_reaches_a_unit_there()
    {
        Open(root: "Scene3D = true, CamUpdateMove = true");
        Do("addHero(0, 3) addNpc(7, 5, 0, note 'ai')");
        // This aims at the world point 6.5,0.5, outside the ground box that ends at x 6 and y 0.
        // The tap can therefore reach the unit at 5,0 only through the unit's own collider.
        Tap(6, -1);
        Assert.Equal("ai(2)", Notes());
    }

    /// <summary>The frames of the taps are short, or as long as a stall makes them at most.</summary>
    [Theory]
    [InlineData(0.05f)]
    [InlineData(0.33f)]
    public void A_short_tap_counts_once_whenever_it_comes(float frame)
    {
        Open();
        Do("addHero(0, 0) addNpc(7, 5, 0, note 'ai') map.MainUnitClickLua = note 'path'");
        Pass(0.1f);
        for (int tap = 0; tap < 6; tap++)
            Press(OnScreen(5, 0));
        Assert.Equal(("ai(2) ai(2) ai(2) ai(2) ai(2) ai(2)", false), (Notes(), Hero.walking));
        for (int tap = 0; tap < 3; tap++)
            Press(OnScreen(5, 3));
        // Three notes for three taps on free ground show that a tap also counts while an earlier
        // one has the hero walking.
        Assert.Equal("path() path() path()", Notes());

        // Goes through the input queue, unlike Tap, which calls the controller directly. Total
        // time and frame length are equal in the first Pass, so the button is down for one frame.
        void Press(Vector2 at)
        {
            PushedInput.Button(at, down: true);
            Pass(frame, frame);
            PushedInput.Button(at, down: false);
            Pass(0.1f);
        }
    }

    [Fact]
    public void A_held_pointer_steers_the_player_and_triggers_no_unit()
    {
        Open();
        // The collider is made larger than the whole map, so the held pointer is over the unit
        // wherever the hero is steered. An empty record then proves that holding does not count as
        // a tap.
        Do("addHero(0, 0) addNpc(7, 5, 3, note 'ai'):GetComponent('BoxCollider').Size = Vector3.New(99, 99, 1)");
        Pass(1);
        PushedInput.Button(OnScreen(0, 3), down: true);
        Pass(0.5f);

        Assert.True(Hero.walking);
        Assert.Equal("", Notes());
    }

    [Fact]
    public void A_rider_changes_mounts_and_stands_on_foot_when_one_cannot_be_had()
    {
        AllowMissingBundles();
        Open();
        Do("addHero(0, 0, 'pony')");
        StepUntil(Hero.IsModelInit);
        var rider = Hero.HeroModel!.GetComponent<Animator>()!;
        Assert.Equal(("seat", true), (rider.Transform.Parent!.Name, rider.GetBool("qima")));

        // the second order is answered first, from the pool
        Do("hero:ChangeSkin { horseid = 'mule', callback = note 'mule' } hero:ChangeSkin { horseid = 'pony', callback = note 'pony' }");
        FinishLoads();
        // The mule's answer comes after the pony's and must be ignored: its callback stays silent,
        // and only one horse is in use, so the late mule has gone back to the pool.
        Assert.Equal(("pony(true)", "horse/pony role/lord"), (Notes(), ModelsInUse()));

        Do("hero:ChangeSkin { horseid = 'dragon', callback = note 'dragon' }");
        FinishLoads();
        Assert.Equal(("dragon(false)", "role/lord"), (Notes(), ModelsInUse()));
        // When the mount fails to load, the pony is returned too. The rider moves from the seat to
        // the unit itself and leaves the riding state.
        Assert.Equal((Hero.Transform, false), (rider.Transform.Parent, rider.GetBool("qima")));
    }

    [Fact]
    public void Models_for_units_that_are_gone_go_back_to_the_pool()
    {
        Open();
        // Both units go away in the chunk that creates them, one through the map and one by plain
        // destruction, so their models are answered when nobody is left to take them.
        Do("addHero(0, 0, 'pony') map:RemoveObjUnit(1) GameObject.Destroy(addNpc(2, 1, 1, nil, 'mule').GameObject)");
        Pass(0.05f);
        FinishLoads();
        Assert.Equal("", ModelsInUse());
    }

    [Theory]
    [InlineData("mule", "false false", true)]
    [InlineData("", "false", false)]
    public void Another_players_models_are_hidden_until_they_are_shown_and_then_stand(string mount, string hidden, bool isMounted)
    {
        Open();
        Do($"other = map:AddObjUnit(2, 0, 1, 1, 1, {{ heroid = 2, horseid = '{mount}' }}) other:LoadModel()");
        FinishLoads();
        // On foot there is no HorseModel, so the script returns nil as its second value, which is
        // cut off before the comparison.
        Assert.Equal(hidden, Do("return other.HeroModel.ActiveSelf, other.HorseModel and other.HorseModel.ActiveSelf").Replace(" nil", ""));
        Do("other:ShowModel(true)");
        // No addHero was called here, so Hero finds the other player, the only role unit on the
        // map.
        var rider = Hero.HeroModel!.GetComponent<Animator>()!;
        Assert.Equal((true, isMounted, false), (Hero.HeroModel.ActiveInHierarchy, rider.GetBool("qima"), rider.GetBool("walk")));
    }

    /// <summary>
    /// With the resid 1, kind 1 finds 'lord' in HeroConfig, while kind 99 finds 'archer' in
    /// NPCDataConfig. Kinds 2 and 5 use the resid as a name, in lower case for the effect. Kind 7
    /// shows its BaoXiang child in place of a model, and kind 4 gets neither model nor collider.
    /// </summary>
    [Theory]
    [InlineData(1, "1", "role/lord", 1)]
    [InlineData(99, "1", "role/archer", 1)]
    [InlineData(2, "pony", "horse/pony", 1)]
    [InlineData(5, "Gate", "effect/gate", 1)]
    [InlineData(7, "", "", 1)]
    [InlineData(4, "1", "", 0)]
    public void An_NPC_gets_the_model_and_the_collider_of_its_kind_and_gives_the_model_back_bare(
        int kind,
        string resid,
        string model,
        int colliders
    )
    {
        Open();
        Do($"npc = addNpc({kind}, 1, 1, nil, '{resid}')");
        FinishLoads();
        var npc = map.RoleLayer.GetChild(0).GameObject;
        Assert.Equal((model, colliders), (ModelsInUse(), npc.GetComponentsInChildren<BoxCollider>().Length));
        Assert.Equal(kind == 7, npc.Transform.Find("BaoXiang")!.GameObject.ActiveSelf);

        EngineObject.DestroyImmediate(npc);
        Assert.Equal("", ModelsInUse());
        // The search includes inactive objects, so it also covers models resting in the pool. Only
        // the ground's box may remain: a collider left on a returned model would pass to its next
        // user.
        Assert.Equal(["BgTouch"], Scenes.Roots.SelectMany(root => root.GetComponentsInChildren<BoxCollider>(true)).Select(box => box.Name));
    }
}
