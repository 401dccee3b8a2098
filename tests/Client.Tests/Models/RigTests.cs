/*
 * Tests the character rig from both sides: scripts call it through the Lua global "rig", while C#
 * reads the animator, the anchors and the effects that result. The constructor loads one hero and
 * publishes it under that global, so every test starts with a live rig. Later tests cover what
 * works on or beside a rig: the mount, the show stage, animator relays, material effects and the
 * lookup of unit configs. Most waits are tied to clip lengths and delays set in ModelTest, so
 * changing those numbers changes the results here.
 */
using System.Numerics;
using Engine;
using kq;
using kq.evt;
using Xunit;

namespace Client.Tests.Models;

public sealed class RigTests : ModelTest
{
    readonly BindPoint rig;
    readonly Animator animator;

    public RigTests()
    {
        rig = LoadHero();
        // The script below finds the rig by this name, so the rename has to come first.
        rig.Name = "hero";
        animator = rig.GetComponent<Animator>()!;
        Pass(0.05f);
        Do("rig = GameObject.Find('hero'):GetComponent(BindPoint)");
    }

    /// <summary>
    /// Lists the names of all parameters that are not zero, sorted so that the order in the
    /// controller does not matter. GetFloat is used for every kind: after skill 2 the int and its
    /// trigger give "skill tskill".
    /// </summary>
    string SetParameters() =>
        string.Join(' ', animator.Controller!.Parameters.Select(p => p.Name).Where(name => animator.GetFloat(name) != 0).Order());

    [Fact]
    public void Scripts_drive_the_animator_through_the_rig()
    {
        (string Calls, string Set)[] cases =
        [
            ("rig:changeState('tskill', 1)", "thurt"),
            ("rig:changeState('skill', 2)", "skill tskill"),
            ("rig:win() rig:changeState('unknown', 0)", "stand"),
            ("rig:win() rig:fail()", "fail stand"),
            ("rig:idle() rig:idle() rig:die()", "die"),
            ("rig:idle(true) rig:topose(true)", "pose"),
            ("rig:relax() rig:skillshow()", "relax stand"),
            ("rig:qima()", "qima walk"),
            ("rig:topose(true) rig:OnDisable()", ""),
        ];
        foreach (var (calls, set) in cases)
        {
            Do(calls);
            // The script text is part of both sides, so a failure shows which case it was.
            Assert.Equal((calls, set), (calls, SetParameters()));
            // Switching the rig off clears what the case has set, as the last case shows by
            // calling OnDisable directly. Without this, flags would leak into the next case.
            rig.GameObject.SetActive(false);
            rig.GameObject.SetActive(true);
        }

        rig.PoseOffset_Rotation = new(0, 30, 0);
        Do("rig:topose(true)");
        Assert.Equal(30, rig.Transform.LocalEulerAngles.Y, 2);
    }

    [Fact]
    public void Points_and_bones_are_found_by_name_and_the_root_stands_in_for_missing_ones()
    {
        // Both "top" and the "TOP" below it fit the name, and findBind takes the deeper one,
        // whatever its case. No object fits point_hit, so the stale value set here is cleared.
        var deeper = new GameObject("TOP");
        deeper.Transform.SetParent(rig.point_top!.Transform, false);
        rig.point_hit = deeper;
        Do("rig:findBind()");
        Assert.Equal((deeper, null), (rig.point_top, rig.point_hit));
        // H_weapon_O2, which sits below "back", is not among the results.
        Assert.Equal(["H_weapon_O1"], rig.getOtherWeapon("8")!.Select(point => point!.Name));
        Assert.Equal(["H_wuqi_O1"], rig.getOtherWeapon("9")!.Select(point => point!.Name));
        // The names are in the order of the binds. '4', 'BACK' and 'ROOT' find nothing and give
        // the root, "hero". So does '8', although getOtherWeapon knows it, and "BACK" shows that
        // this lookup minds the case.
        Assert.Equal(
            "H_weapon_L hero hero back hero hero",
            Do(
                "local n = {} for _, bind in ipairs { '1', '4', '8', 'back', 'BACK', 'ROOT' } do n[#n + 1] = rig:showPos(bind).Name end return unpack(n)"
            )
        );
    }

    [Fact]
    public void A_weapon_is_attached_also_when_the_script_that_sees_it_fails()
    {
        // The error has to be announced before the script raises it.
        ExpectError("clumsy");
        Do("rig:LoadWeapsAndCallBack('axe', function(weapon) error('clumsy') end)");
        FinishLoads();
        // The name 'axe' stands for a pair, axe_l and axe_r, with one for each hand.
        Assert.Equal((1, 1), (rig.weapon_left!.Transform.ChildCount, rig.weapon_right!.Transform.ChildCount));
    }

    [Fact]
    public void A_fade_writes_the_shared_material_and_a_clip_event_pushes_the_model()
    {
        // The material is read from a second hero, so a fade that wrote to a private copy of the
        // rig's material would not be seen here.
        var skin = LoadHero().GetComponentInChildren<MeshRenderer>()!.SharedMaterial!;
        Do("rig:uiRoleFade(true, 1)");
        Assert.Equal(0, skin.GetFloat("_Alpha"));
        animator.Play("relax");
        // Three quarters of the one-second fade give an alpha of 0.75.
        Pass(0.75f, 0.25f);
        Assert.Equal(0.75f, skin.GetFloat("_Alpha"));
        Pass(0.25f);
        Assert.Equal(Vector3.UnitZ, rig.Transform.Position);
    }

    [Fact]
    public void A_clip_event_shakes_the_main_camera()
    {
        var eye = new GameObject("eye");
        eye.AddComponent<Camera>().IsMain = true;
        var shaken = eye.AddComponent<Animator>();
        // The message carries a controller and no camera. The receiver has to find the main camera
        // and give the controller to its animator.
        rig.GameObject.SendMessage("onShake", animator.Controller);
        Assert.Same(animator.Controller, shaken.Controller);
    }

    [Fact]
    public void A_rider_walks_with_the_mount()
    {
        var pony = Load("horse/pony").GetComponent<BindPoint_horse>()!;
        pony.findBind();
        // The rider must hang below the mount's role_point before the mount walks, since the state
        // is passed on to what is attached there.
        rig.Transform.AttachTo(pony.role_point!.Transform);
        pony.changeState("walk");
        Assert.Equal("qima walk", SetParameters());
        // A second "walk" switches walking off, while "qima" stays set for as long as the rider is
        // mounted.
        pony.changeState("walk");
        Assert.Equal("qima", SetParameters());
    }

    [Fact]
    public void The_start_effects_of_a_skill_go_to_their_anchors_before_the_voice()
    {
        // Pooled effects are made inside ShowEffectFx, so their containers can be read directly
        // after the call.
        Warm("effect/spark", "effect/endless");
        int voices = 0;
        Messenger.AddListener<string, float>(AudioEventType.PLAY_SOUND, (_, _) => voices++);
        // The effect "endless" has the bind 8, which stands for these points, so it is made once
        // for each of the two.
        rig.weapon_others = [rig.weapon_left, rig.weapon_right];
        Do("rig:ShowEffectFx(1)");
        var made = rig.GetComponentsInChildren<EffectContainer>(true).Select(container => effects.GetEffectItem(container.handle)!);
        Assert.Equal(
            ["top 0.5 9", "H_weapon_L 0 9", "H_weapon_R 0 9"],
            made.Select(item => $"{item.m_obj.Transform.Parent!.Name} {item.m_fDelayTime} {item.ctrl!.GameObject.Layer}")
        );
        // Skill 2 makes its first spark and then fails for want of a second startTarget. That is
        // why there are 4 effects, 3 from skill 1 and 1 from here, but only one voice: the sound
        // comes after the effects.
        Assert.Contains("startTarget", Do("return pcall(rig.ShowEffectFx, rig, 2)"));
        Assert.Equal((4, 1), (effects.Count, voices));
    }

    [Fact]
    public void A_relax_keeps_the_rig_busy_for_the_length_of_its_clip()
    {
        Do("rig:PlayRelax(1)");
        int afterFirst = effects.Count;
        Pass(1.9f);
        // Clearing sets the count to 0, so the next count tells whether the second request did
        // anything.
        effects.clearAllEffectPool();
        Do("rig:PlayRelax(1)");
        Assert.Equal(0, effects.Count);
        // Now 2.1 seconds have passed since the first relax, which is past the clip's 2 seconds,
        // and the third request is taken.
        Pass(0.2f);
        Do("rig:PlayRelax(1)");
        Assert.Equal((1, 1), (afterFirst, effects.Count));
    }

    [Fact]
    public void In_show_mode_the_model_approaches_plays_its_set_and_returns_and_a_set_without_target_leaves_it_free()
    {
        // The first set aims at a target it does not have and must not block the rig, so that the
        // later call can start the charge. The final playRelax comes during the approach and is
        // ignored, which leaves "walk" as the only parameter set.
        Do(
            """
            local function set(attackPos) local s = skillinfo.New() s.attackPos = attackPos return s end
            local charge = set(SkillAttackPos.middle)
            charge.middle_area = GameObject.New('middle')
            charge.middle_area.Transform.Position = Vector3.New(5, 0, 0)
            charge.weaponEffect = GameObject.New('gleam')
            rig:findBind()
            rig:initSkillinfos { set(SkillAttackPos.targetPos), charge, set(7), set(0) }
            rig:playSkill(1) rig:playAttack() rig:playSkill(2) rig:playRelax()
            """
        );
        Assert.Equal("walk", SetParameters());
        Pass(1.05f);
        // The middle area is at x = 5 and the rig stops one unit short of it. The skill trigger
        // fires there, and walking ends.
        Assert.Equal((4, true, false), (rig.Transform.Position.X, animator.GetBool("tskill"), animator.GetBool("walk")));
        Assert.Equal(3, rig.GetComponentsInChildren<Transform>().Count(part => part.Name == "gleam(Clone)"));
        Pass(5.1f);
        // The rig is back at its start by now, and the same request that was ignored before is
        // accepted.
        Do("rig:playRelax()");
        Assert.Equal((0, true), (rig.Transform.Position.X, animator.GetBool("relax")));
    }

    [Fact]
    public void The_stage_reports_a_missing_hero_and_else_its_end_once()
    {
        AllowMissingBundles();
        var heard = new List<string>();
        var stage = new GameObject("stage").AddComponent<SkillShowSceneMono>();
        stage.delayTime = 0.5f;
        stage.finishTime = 1;
        // No bundle exists for this role, so the failure callback is heard. Play then has nobody
        // to show: its callback is dropped and the stage stays inactive.
        stage.CreateRole("nobody", 1, () => heard.Add("ready"), () => heard.Add("missing"));
        stage.Play(() => heard.Add("too early"));
        FinishLoads();
        Assert.False(stage.IsActive);
        // The hero's bundle was loaded by the constructor. The effect waits for delayTime, so the
        // count is still 0 right after this call, and the end is reported once although 3 seconds
        // pass.
        stage.CreateRole("hero", 1, () => stage.Play(() => heard.Add($"end with {effects.Count}")));
        Assert.Equal(0, effects.Count);
        Pass(3);
        Assert.Equal(["missing", "end with 1"], heard);
    }

    [Fact]
    public void Relays_clear_stale_requests_and_a_controller_takes_only_its_own_slots_away()
    {
        var mine = new List<int>();
        var others = new List<int>();
        var idle = animator.GetBehaviour<IdleBehaviour>()!;
        var walk = animator.GetBehaviour<WalkBehaviour>()!;
        // Each delegate's target is the list itself. ClearRelays(mine) compares targets, so it
        // removes the slot that points at "mine" and leaves the one that belongs to "others".
        walk.stateEnter = mine.Clear;
        walk.stateExit = others.Clear;
        animator.ClearRelays(mine);
        Assert.True(walk.stateEnter == null && walk.stateExit != null);

        var helper = rig.GameObject.AddComponent<AnimatorHelper>();
        var heard = new List<string>();
        // States are addressed by the hash of their full path, layer name included.
        helper.AddExit(Animator.StringToHash("Base Layer.idle"), (_, _, _) => heard.Add("left idle"));
        helper.AddEnter(Animator.StringToHash("Base Layer.walk"), (_, _, _) => heard.Add("walks"));
        idle.stateEnter = () => heard.Add("skill " + animator.GetInt("skill"));
        rig.walk();
        // The skill is requested while the rig walks and no state takes it up. It has to be
        // cleared before idle calls its relay, which therefore reads 0.
        rig.skill(3);
        Pass(0.2f);
        rig.walk();
        Pass(0.2f);
        // The new state is entered before the old one is left, so "walks" comes ahead of "left
        // idle".
        Assert.Equal(["walks", "left idle", "skill 0"], heard);
    }

    [Fact]
    public void Material_effects_follow_the_clock_skip_what_is_gone_and_are_taken_back()
    {
        var weapon = Load("weapon2/axe_l");
        var body = rig.GetComponentInChildren<MeshRenderer>()!;
        var render = new RoleRender(rig.Transform);
        render.AddComponentGo(weapon);
        // The render still refers to this weapon after it is destroyed, and later calls have to
        // skip it.
        EngineObject.DestroyImmediate(weapon);
        var passedOn = Load("weapon2/axe_l");
        render.AddComponentGo(passedOn);
        // Giving the second weapon back ends the render's claim to it. Loading it again returns
        // the same copy for a new owner, and its shader must then stay as it is.
        GiveBack(passedOn);
        Assert.Same(passedOn, Load("weapon2/axe_l"));
        // An unknown shader name changes nothing.
        render.ReplaceShader("no such shader");
        Assert.Equal("Custom/role", body.SharedMaterial!.Shader!.Name);

        render.ReplaceShader("Custom/TextureAlpha");
        render.StartBurnEffect(0.75f);
        render.PlayHurt();
        var seen = new List<(float Burn, float Rim)>();
        for (int frame = 0; frame < 4; frame++)
        {
            World.Step(0.25f);
            render.Update();
            seen.Add((body.Material!.GetFloat("_BurnAmount"), body.Material.GetFloat("_RimLight")));
        }
        // Each frame lasts 0.25 seconds of a burn of 0.75, so the amounts are 1/3, 2/3 and 1, and
        // the burn then stays at 1. The rim light of the hurt effect falls from 0.5 to 0.25 and
        // rests there until RevertShader sets it to 0.
        Assert.Equal([(1 / 3f, 0.5f), (2 / 3f, 0.25f), (1, 0.25f), (1, 0.25f)], seen);
        Assert.Equal("Custom/role", passedOn.GetComponent<Renderer>()!.SharedMaterial!.Shader!.Name);
        render.RevertShader();
        Assert.Equal(("Custom/role", 0f), (body.Material!.Shader!.Name, body.Material.GetFloat("_RimLight")));
    }

    [Fact]
    public void The_unit_type_chooses_the_table()
    {
        (uint Type, uint Id)[] units = [(0, 1), (1, 1), (2, 1), (0, 2)];
        // Type 0 reads HeroConfig and type 1 NPCDataConfig, which has no mainskill column, so the
        // bandit gets 0. An unknown type and a missing id both end in an empty config with id 0
        // instead of an error.
        Assert.Equal(
            ["1 hero 9 False", "1 bandit 0 False", "0  0 True", "0  0 True"],
            units.Select(unit => new cUnitConfig(unit.Type, unit.Id)).Select(cfg => $"{cfg.id} {cfg.name} {cfg.mainskill} {cfg.IsNull()}")
        );
    }
}
