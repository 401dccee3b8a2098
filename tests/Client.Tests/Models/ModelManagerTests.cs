/*
 * Tests how models are loaded, shared through a pool and handed back. A request names a path and a
 * callback, which must be called exactly once, with a copy or with nothing if the model is
 * missing. Copies come from the pool when it has one and otherwise after a load, which FinishLoads
 * waits for. GiveBack returns a copy, and whatever its last owner did to it must be undone before
 * it is handed out again. Some calls go through Lua, whose tables have to be released once a
 * request is answered.
 */
using System.Numerics;
using Engine;
using kq;
using kq.res;
using Scripting;
using Xunit;

namespace Client.Tests.Models;

public sealed class ModelManagerTests : ModelTest
{
    [Fact]
    public void Waiting_requests_get_a_copy_each_in_their_order_whatever_the_others_do()
    {
        ExpectError("model callback:role/hero");
        var answers = new List<GameObject>();
        void Keep(EngineObject? copy, object?[]? param) => answers.Add((GameObject)copy!);
        models.LoadRole("Hero", -1, Keep);
        models.LoadRole("HERO", -1, (_, _) => throw new InvalidOperationException());
        // Three spellings of one model. The exception thrown by the second callback must not keep
        // this third request from its copy.
        models.LoadModelNew("Role/hero", Layers.SkillCam, 0, Keep);
        Assert.Empty(answers);
        FinishLoads();
        // A layer of -1 leaves the model on its own layer, here 0. The given layer reaches nested
        // children as well.
        Assert.Equal([0, 9], answers.Select(copy => copy.Transform.Find("body/top")!.GameObject.Layer));
    }

    [Fact]
    public void A_missing_model_is_answered_with_nothing_and_asked_for_again()
    {
        AllowMissingBundles();
        // The second round shows that a failed load is not remembered: the missing model is asked
        // for and answered again.
        for (int round = 1; round <= 2; round++)
        {
            Do(
                "answers = answers or 0 ModelManager.GetInst():LoadRole('nobody', 0, function(copy) if not copy then answers = answers + 1 end end, {})"
            );
            var table = (LuaTableRef)lua.luaState!.Run("return {}")![0]!;
            object?[] param = [table, "stays"];
            models.LoadRole("nobody", 0, null, param);
            FinishLoads();
            Assert.Equal($"{round}", Do("return answers"));
            Assert.False(table.IsSet);
            // The script table is released and its place in the caller's array cleared, while
            // plain values stay. This happens without a callback as well.
            Assert.Equal([null, "stays"], param);
        }
    }

    [Fact]
    public void A_reused_model_has_nothing_of_its_last_owner()
    {
        Warm("weapon2/axe_l", "weapon2/axe_r", "effect/spark");
        var rig = LoadHero();
        var model = rig.GameObject;
        var body = model.GetComponentInChildren<MeshRenderer>()!;
        // Taken before the burn and fade change the look, to see below that the renderer gets this
        // very material back.
        var shared = body.SharedMaterial!;
        var animator = model.GetComponent<Animator>()!;
        Pass(0.1f);
        Layers.SetTree(model, Layers.SkillCam);
        rig.LoadWeaps("axe");
        new RoleRender(model.Transform).StartBurnEffect(1);
        rig.showHit(Vector3.UnitZ);
        rig.uiRoleFade(false, 1);
        // These callbacks fail the test if the walk and idle further down still reach them.
        animator.GetBehaviour<IdleBehaviour>()!.stateEnter = () => Assert.Fail("the last owner was called");
        animator.GetBehaviour<WalkBehaviour>()!.stateExit = () => Assert.Fail("the last owner was called");
        // Lives for 100 s, so when it is gone below, the return of its owner has ended it.
        int effect = effects.CreateEffect("spark", rig.Transform, default, liveTime: 100);
        Pass(0.1f);
        var weapon = rig.weapon_left!.Transform.GetChild(0).GameObject;
        new RoleRender(model.Transform).HideRole();
        var top = model.Transform.Find("body/top")!;
        top.GameObject.SetActive(false);
        top.Position = new(5, 5, 5);
        body.Transform.LocalEulerAngles = new(0, 90, 0);
        body.Transform.LocalScale = new(3);
        GiveBack(model);
        Assert.False(weapon.ActiveInHierarchy);

        Assert.Same(model, Load("role/hero"));
        Assert.True(body.GameObject.ActiveInHierarchy && top.GameObject.ActiveInHierarchy);
        // These are the template's values: the moved child is back at its height of 2, not at the
        // origin.
        Assert.Equal(
            (new(0, 2, 0), Quaternion.Identity, Vector3.One),
            (top.LocalPosition, body.Transform.LocalRotation, body.Transform.LocalScale)
        );
        rig.towalk(true);
        Pass(0.2f);
        rig.idleTrue();
        rig.idle(false);
        rig.towalk(false);
        Pass(1);
        Assert.True(animator.GetBool("stand")); // the rig has its idle slot again
        Assert.Equal((Vector3.Zero, 0), (model.Transform.Position, body.GameObject.Layer));
        // Layers are restored child by child; a plain reset to 0 would lose this one.
        Assert.Equal(Layers.IgnoreRay, model.Transform.Find("body/back")!.GameObject.Layer);
        Assert.Same(shared, body.SharedMaterial);
        Assert.Equal(("Custom/role", 1f), (shared.Shader!.Name, shared.GetFloat("_Alpha")));
        Assert.Null(effects.GetEffectItem(effect));
        Assert.Equal([model.Name], CopiesInUse());
    }

    [Fact]
    public void Preloads_count_pooled_and_missing_models_as_done()
    {
        AllowMissingBundles();
        Warm("role/hero");
        var heard = new List<string>();
        Messenger.AddListener(ModelManager.PRELOAD_SUCCESS, () => heard.Add("done"));
        Messenger.AddListener<int, int>(ModelManager.PRELOAD_PROGRESS, (left, all) => heard.Add($"{left}/{all}"));
        Do("UIController = { Getbattle1loadType = function() return 1 end } ModelManager.GetInst():PreloadRes('Role/Hero,')");
        // Hero is pooled by now and drops out of the count, so the total is 2. The missing model
        // still counts as done, or the end would never be announced.
        Do("ModelManager.GetInst():PreloadRes('Role/Hero,horse/Pony,role/nobody')");
        FinishLoads();
        Assert.Equal(["done", "2/2", "1/2", "done"], heard);
        Assert.Empty(CopiesInUse());

        models.ClearPoolModel();
        // A repeated and a missing name must still lead to one single call at the end.
        Do("ends = 0 ModelManager.GetInst():PreLoadModel({ 'Hero', 'nobody', 'Hero' }, function() ends = ends + 1 end)");
        StepUntil(() => Do("return ends") != "0");
        // The callback sets m before the same script returns, so the preloaded copy must be handed
        // out within the call.
        Assert.Equal(
            "1 true",
            Do("local m ModelManager.GetInst():LoadModel('role/hero', 0, function(c) m = c end, {}) return ends, m ~= nil")
        );
    }

    [Fact]
    public void Weapons_reach_their_hands_or_go_back_to_the_pool()
    {
        var armed = LoadHero();
        var destroyed = LoadHero();
        var reused = LoadHero();
        armed.Name = "armed";
        // Blanks, upper case, a full path and a repeated name must still come down to one weapon
        // for each hand.
        Do("ModelManager.GetInst():LoadWeapon(GameObject.Find('armed').Transform, ' Axe_l|weapon2/axe_r|axe_l')");
        foreach (var rig in new[] { destroyed, reused })
            models.LoadWeapon(rig.GameObject, "axe_l|axe_r");
        reused.LoadWeaps("axe");
        // Both rigs go away while their weapons are loading: one is destroyed, the other is pooled
        // and at once handed out again. The late weapons must not land on the new owner's rig.
        EngineObject.DestroyImmediate(destroyed.GameObject);
        GiveBack(reused.GameObject);
        Assert.Same(reused, LoadHero());
        FinishLoads();
        Assert.Contains("axe_l", armed.weapon_left!.Transform.GetChild(0).Name);
        Assert.Contains("axe_r", armed.weapon_right!.Transform.GetChild(0).Name);
        // These two belong to the armed rig.
        Assert.Equal(2, CopiesInUse().Count(name => name.Contains("axe")));
    }

    [Fact]
    public void Random_loads_removals_and_restarts_answer_every_request_once_and_leave_nothing()
    {
        AllowMissingBundles();
        string[] paths = ["role/hero", "ROLE/HERO", "horse/pony", "weapon2/axe_l", "role/nobody", "role/"];
        string[] effectIds = ["spark", "endless", "lost", "ghost"];
        var random = new Random(18);
        var answers = new List<int>();
        var held = new List<GameObject>();
        var tables = new List<LuaTableRef>();
        var handles = new List<int>();

        for (int step = 0; step < 10_000; step++)
        {
            // Out of 1000 draws, 8 clear the pool and 2 restart, which is about 80 and 20 times in
            // the whole run. A case whose list is empty falls through to a later one, so Pick
            // never meets an empty list.
            switch (random.Next(1000))
            {
                case < 330:
                    Request();
                    break;
                case < 580 when held.Count > 0:
                    Release(random.Next(held.Count));
                    break;
                case < 700:
                    var bind = held.Count > 0 ? Pick(held).Transform : null;
                    handles.Add(effects.CreateEffect3(Pick(effectIds), bind, default, alphaDispose: true, delayTime: random.Next(2)));
                    break;
                case < 780 when handles.Count > 0:
                    // The handle may be long gone, even from before a restart; removing it again
                    // must do no harm.
                    effects.RemoveEffect(Pick(handles));
                    break;
                case < 810 when held.Count > 0:
                    Pick(held).GetComponent<BindPoint>()?.LoadWeaps("axe");
                    break;
                case < 990:
                    // One step in twenty lasts 40 s, so that many endings fall into a single step.
                    World.Step(random.Next(20) == 0 ? 40 : 0.1f);
                    break;
                case < 998:
                    models.ClearPoolModel();
                    break;
                default:
                    Restart();
                    break;
            }
        }
        // Has to come before the release, because late answers still add to held.
        FinishLoads();
        while (held.Count > 0)
            Release(0);
        effects.RemoveAllEffect();
        // Gives ghosts the time to fade out and deferred destruction the time to happen.
        Pass(1);

        Assert.All(answers, count => Assert.Equal(1, count));
        Assert.DoesNotContain(tables, table => table.IsSet);
        Assert.Equal(0, effects.Count);
        Assert.Empty(CopiesInUse());
        Assert.DoesNotContain(Scenes.Roots, root => root.GetComponentInChildren<EffectContainer>(true) != null);

        T Pick<T>(IReadOnlyList<T> list) => list[random.Next(list.Count)];

        void Request()
        {
            int number = answers.Count;
            // The counter must exist before the request, since a pooled copy can be answered
            // within the call.
            answers.Add(0);
            tables.Add((LuaTableRef)lua.luaState!.Run("return {}")![0]!);
            models.LoadModelNew(Pick(paths), random.Next(-1, 10), random.Next(4) == 0 ? 0 : 1, Answer, [tables[^1]]);

            void Answer(EngineObject? copy, object?[]? param)
            {
                answers[number]++;
                if (copy is not GameObject model)
                    return;
                // A copy must not have two owners at the same time.
                Assert.DoesNotContain(model, held);
                held.Add(model);
            }
        }

        void Release(int index)
        {
            // Destroys some copies instead of returning them, which must not leave them counted as
            // in use. The choice hangs on the copy itself and not on a new draw.
            if (held[index].InstanceId % 7 == 0)
                EngineObject.Destroy(held[index]);
            else
                GiveBack(held[index]);
            held.RemoveAt(index);
        }

        // restarts all but the script host, so that a script table that was never released is still there at the end
        void Restart()
        {
            // Must answer what is still pending, which the count of zero and the final check of
            // the answers show. Models in held outlive the restart and are released later.
            ModelsState.Reset();
            Assert.Equal(0, models.PendingCount);
            EngineObject.DestroyImmediate(AssetLoader2.Instance!.GameObject);
            Messenger.Cleanup();
            StartServices();
        }
    }
}
