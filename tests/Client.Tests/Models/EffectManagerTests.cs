/*
 * Tests the life of effects, from the request through delay, play and pause to removal. A create
 * call returns a handle, Item turns it into the effect's record, and Pass moves time on. The model
 * behind an effect has to be loaded first, so a test either warms its path beforehand or calls
 * FinishLoads. Removal shows in two places: the handle arrives in removed through the messenger,
 * and the model's copy drops out of CopiesInUse. Both are checked, since an effect can be
 * announced as removed while its copy is still fading.
 */
using System.Numerics;
using Engine;
using kq.config;
using kq.evt;
using Xunit;

namespace Client.Tests.Models;

public sealed class EffectManagerTests : ModelTest
{
    /// <summary>
    /// Handles in the order of their announcement. xUnit makes a new instance for each test, so the
    /// list starts empty.
    /// </summary>
    readonly List<int> removed = [];

    public EffectManagerTests() => Messenger.AddListener<int>(BattleEventType.BATTLE_EFFECT_REMOVE, removed.Add);

    EffectItem Item(int handle) => effects.GetEffectItem(handle)!;

    [Fact]
    public void An_effect_is_shown_after_its_delay_and_ends_with_its_row_both_counted_from_its_arrival()
    {
        ExpectError("effect not found:unknown");
        Warm("effect/spark");
        var heard = new List<string>();
        float start = Time.Now;
        int handle = effects.CreateEffect(
            "spark",
            null,
            default,
            delayTime: 1,
            playCallback: (shown, _, param) => heard.Add($"{param[0]} {shown.ActiveInHierarchy} {Time.Now - start:0.00}"),
            playOverCallback: param => heard.Add($"{param[0]} over {Time.Now - start:0.00}"),
            param: ["mine"]
        );
        // A failed request gives 0 and uses up no handle: the next effect below still gets handle
        // + 1.
        Assert.Equal(0, effects.CreateEffect("unknown", null, default));
        Assert.False(Item(handle).m_obj.ActiveSelf);
        // Steps of 0.25 s land exactly on 1.00 and 1.50. The end is counted from the request and
        // not from the moment of showing.
        Pass(1.5f, 0.25f);
        Assert.Equal(["mine True 1.00", "mine over 1.50"], heard);
        Assert.Empty(removed);
        // The effect has played to its end but is not announced yet. Asking for its removal as
        // well must not lead to a second announcement.
        effects.RemoveEffect(handle);
        Pass(0.25f);
        Assert.Equal([handle], removed);
        Assert.Empty(CopiesInUse());
        Assert.Equal(handle + 1, effects.CreateEffect("spark", null, default));
    }

    /// <summary>
    /// The bind stands at x = 5 with a yaw of 90, and the given position is x = 7, so x and yaw
    /// tell which of the two was used. An offset that turns with the bind would run along z and
    /// leave x at 5.
    /// </summary>
    [Theory]
    [InlineData(1, true, 5, 90, true)]
    [InlineData(4, true, 7, 90, false)]
    [InlineData(5, true, 5, 90, false)]
    [InlineData(7, true, 7, 0, false)]
    [InlineData(9, true, 0, 0, false)]
    [InlineData(3, false, 7, 0, false)]
    [InlineData(6, false, 7, 0, false)]
    public void The_position_type_places_the_container(int type, bool bound, float x, float yaw, bool follows)
    {
        Warm("effect/spark"); // a load that is still running would outlive the test's folder
        var bind = new GameObject("bind").Transform;
        bind.Position = new(5, 0, 0);
        bind.EulerAngles = new(0, 90, 0);
        var place = Item(effects.CreateEffect1("spark", type, bound ? bind : null, new(7, 0, 0))).m_obj.Transform;
        Assert.Equal((x, yaw, follows), (place.Position.X, MathF.Round(place.EulerAngles.Y), place.Parent == bind));
    }

    [Fact]
    public void An_effect_on_the_ground_stays_there_and_goes_with_what_it_is_bound_to()
    {
        Warm("effect/ground");
        var bind = new GameObject("bind").Transform;
        int playing = effects.CreateEffect("ground", bind, default);
        // The spark is not warmed, so its model is still loading when the bind is destroyed. The
        // copy that arrives afterwards must go back too.
        int loading = effects.CreateEffect("spark", bind, default);
        var place = Item(playing).m_obj.Transform;
        Assert.Equal(30, place.LocalEulerAngles.Y, 2);
        bind.Position = new(0, 3, 0);
        effects.Update();
        // A second update would show a height correction that adds up. The effect must stay at 0.1
        // although its bind has risen to 3.
        effects.Update();
        Assert.Equal((1f, 0.1f, 2f), (place.Position.X, MathF.Round(place.Position.Y, 3), place.LossyScale.X));
        EngineObject.DestroyImmediate(bind.GameObject);
        FinishLoads();
        Pass(0.1f);
        Assert.Equal([playing, loading], removed);
        Assert.Empty(CopiesInUse());
    }

    [Fact]
    public void Failing_callbacks_and_listeners_cost_only_themselves_and_new_effects_wait_a_frame()
    {
        ExpectError("effect callback:spark", "deaf");
        Warm("effect/spark");
        Do("LuaMessenger.AddListener('battle.effect.remove', function() error('deaf') end)");
        int calls = 0;
        int made = 0;
        int first = effects.CreateEffect("spark", null, default, liveTime: 0.01f, playOverCallback: Fail);
        int second = effects.CreateEffect("spark", null, default, liveTime: 0.01f, playOverCallback: Fail);
        Pass(0.1f);
        // The effect made by the second callback was created during an update and must not be
        // advanced by that same update.
        Assert.Equal(0, Item(made).m_fTime);
        Pass(0.5f);
        Assert.Equal(2, calls);
        Assert.Equal([first, second], removed);

        void Fail(object?[] param)
        {
            calls++;
            // Creates an effect while the manager is ending another one, and keeps the handle
            // before throwing. The new effect has no callback, so calls stays at 2.
            made = effects.CreateEffect("spark", null, default);
            throw new InvalidOperationException();
        }
    }

    [Fact]
    public void A_main_skill_stops_the_effects_of_others_and_a_copy_removed_meanwhile_runs_again()
    {
        Warm("effect/endless");
        var caster = Item(effects.CreateEffect("endless", null, default, ownID: 7));
        var other = Item(effects.CreateEffect("endless", null, default, ownID: 8));
        var dropped = Item(effects.CreateEffect("endless", null, default, ownID: 8));
        var droppedAnimator = dropped.m_obj.GetComponentInChildren<Animator>(true)!;
        Pass(0.25f, 0.25f);
        // The keys are owner ids: the effects of 7 go on and move to layer 9, the others stop.
        effects.OnMainSkill(true, new() { [7] = 1 });
        var late = Item(effects.CreateEffect("endless", null, default, ownID: 7));
        effects.RemoveEffect(dropped.handle);
        Pass(1, 0.25f);
        var particles = other.m_obj.GetComponentInChildren<ParticleSystem>()!;
        Assert.Equal((1.25f, 0.25f, 1f), (caster.m_fTime, other.m_fTime, late.m_fTime));
        Assert.Equal((9, 0, 9, true), (caster.ctrl!.GameObject.Layer, other.m_obj.Layer, late.m_obj.Layer, particles.IsPaused));
        // The copy was frozen when it was removed. Without its speed reset, the next effect to get
        // it from the pool would stand still.
        Assert.Equal(1, droppedAnimator.Speed);

        effects.OnMainSkill(false, null);
        Pass(0.25f, 0.25f);
        Assert.Equal((0, 0.5f, true), (caster.ctrl.GameObject.Layer, other.m_fTime, particles.IsPlaying));
    }

    [Fact]
    public void A_pause_and_a_main_skill_each_end_without_ending_the_other()
    {
        Warm("effect/endless");
        var items = Enumerable.Range(7, 3).Select(owner => Item(effects.CreateEffect("endless", null, default, ownID: owner))).ToArray();
        Pass(0.25f, 0.25f);
        Dictionary<int, int> casters = new() { [7] = 1 };
        effects.OnMainSkill(true, casters);
        effects.OnBattlePause(true);
        Pass(1, 0.25f);
        // Nothing advanced during the paused second. Owner 9 must stay stopped by the main skill,
        // although the pause that also held it is over.
        effects.OnBattlePause(false);
        casters[8] = 1; // another caster joins
        // Owner 8 runs from this call on: 0.25 + 1 = 1.25 s, while 9 keeps its 0.25 s.
        effects.OnMainSkill(true, casters);
        Pass(1, 0.25f);
        Assert.Equal([(1.25f, 9), (1.25f, 9), (0.25f, 0)], items.Select(item => (item.m_fTime, item.m_obj.Layer)));

        effects.OnBattlePause(true);
        // The skill ends within the pause, so the next second adds nothing. After the pause the
        // last 0.25 s reach all three, which gives 1.5, 1.5 and 0.5.
        effects.OnMainSkill(false, null);
        Pass(1, 0.25f);
        effects.OnBattlePause(false);
        Pass(0.25f, 0.25f);
        Assert.Equal([(1.5f, 0), (1.5f, 0), (0.5f, 0)], items.Select(item => (item.m_fTime, item.m_obj.Layer)));
    }

    [Fact]
    public void A_skipped_super_skill_announces_its_effects_twice_also_after_a_restart()
    {
        effects.CreateEffect("endless", null, default);
        ModelsState.Reset();
        Messenger.Cleanup();
        // Cleanup has dropped the constructor's listener, and without a new one removed would stay
        // empty.
        Messenger.AddListener<int>(BattleEventType.BATTLE_EFFECT_REMOVE, removed.Add);
        int ofSkill = effects.CreateEffect("endless", null, default, param: [false]);
        // Its first param is a number and not a bool, so the skip must leave this effect alone.
        effects.CreateEffect("endless", null, default, param: [1, true]);
        Do("LuaMessenger.Broadcast('battle.super.skill.skip.result', { {} })");
        Pass(0.1f);
        Assert.Equal([ofSkill, ofSkill], removed);
    }

    [Fact]
    public void A_map_effect_grows_once_lies_above_its_order_and_replaces_its_namesake()
    {
        Warm("effect/spark");
        var bind = new GameObject("building").Transform;
        int[] handles =
        [
            .. Enumerable.Range(0, 3).Select(_ => effects.CreateEffect3("spark", bind, default, particleScale: 3, sortingOrder: 40)),
        ];
        Pass(0.2f);
        var particles = Assert.Single(bind.GameObject.GetComponentsInChildren<ParticleSystem>());
        // The size on the map is start size times scale. It must be 3; growing both would give 9.
        // The order is one above the given 40.
        Assert.Equal((3, 41), (particles.StartSize * particles.Transform.LossyScale.X, particles.SortingOrder));
        Assert.Equal(handles[..2], removed);
        Assert.Single(CopiesInUse());
    }

    [Fact]
    public void On_a_flat_map_a_ground_effect_keeps_its_place_and_its_later_parts_are_drawn_above_the_map()
    {
        Warm("effect/ground");
        var effect = Item(effects.CreateEffect3("ground", null, new(3, -7, 0), sortingOrder: 40));
        var place = effect.m_obj.Transform.Position;
        Pass(1.5f);
        var ring = Assert.Single(effect.m_obj.GetComponentsInChildren<SpriteRenderer>());
        Assert.Equal((41, place), (ring.SortingOrder, effect.m_obj.Transform.Position));
    }

    [Fact]
    public void A_map_effect_that_is_removed_unseen_leaves_no_scale_to_the_next()
    {
        Warm("effect/spark");
        // With a delay of 5 s the effect is removed before it was ever shown, so its scale of 3
        // must not stay on the container or the copy.
        effects.RemoveEffect(effects.CreateEffect3("spark", null, default, delayTime: 5, particleScale: 3));
        Pass(0.1f);
        var next = Item(effects.CreateEffect3("spark", null, default));
        Pass(0.2f);
        Assert.Equal(Vector3.One, next.ctrl!.Transform.LossyScale);
    }

    [Fact]
    public void Only_a_tinted_mesh_fades_out_and_it_comes_back_opaque()
    {
        Warm("effect/ghost", "effect/spark");
        var ghost = Item(effects.CreateEffect3("ghost", null, default, alphaDispose: true)).ctrl!.GetComponent<SkinnedMeshRenderer>()!;
        effects.CreateEffect3("spark", null, default, alphaDispose: true);
        Pass(0.1f);
        effects.RemoveAllEffect();
        Pass(0.25f);
        // Both removals are announced at once, but the ghost's copy stays in use until its fade is
        // over. The spark has no tint to fade and is back already.
        Assert.Equal(2, removed.Count);
        Assert.Equal([ghost.Name], CopiesInUse());
        Assert.InRange(ghost.SharedMaterial!.GetColor("_TintColor").A, 0.1f, 0.9f);
        Pass(0.4f);
        Assert.Empty(CopiesInUse());
        // The material goes back to the pool with the copy, so an alpha left at 0 would make the
        // next ghost invisible.
        Assert.Equal(1, ghost.SharedMaterial!.GetColor("_TintColor").A);
    }

    [Fact]
    public void A_state_effect_shows_the_icon_of_the_raised_attribute_above_the_sprites_of_its_unit()
    {
        var unit = new GameObject("unit");
        unit.AddComponent<SpriteRenderer>().SortingOrder = 12;
        var item = Item(
            effects.CreateEffect("Buff_zhuangtai", unit.Transform, default, param: [ConfigAsset.Instance.GetById<BuffConfig>(1)])
        );
        FinishLoads();
        var icon = item.m_obj.GetComponentsInChildren<ParticleSystem>(true)[1];
        // The icon is the second particle system, looked up with hidden ones included. Its order
        // is one above the unit's sprite, 12 + 1.
        Assert.Equal((7, 13), (icon.SheetFrame, icon.SortingOrder));
    }
}
