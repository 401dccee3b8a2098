/*
 * Checks how the views of buildings are loaded, replaced, previewed and given back to their pools.
 * Loads take time, so the tests issue calls while a model is still on its way, let AwaitModels
 * finish the loads, and then count the models in use and read what the scripts reported. Two
 * sources are compared: the registry behind BuildBuildingUtil and the copies found in the scene by
 * walking its roots. The last test repeats this with random calls and uses AssertAgreement as its
 * invariant.
 */
using System.Numerics;
using Engine;
using kq.city;
using Xunit;

namespace Client.Tests.City;

public class TownViewTests : TownTest
{
    const string CannotLoad = "load role error : prefab can't loaded";

    public TownViewTests()
    {
        Open();
        // The key 1024 + 2 stands for cell (1, 2), as the expected name "Building_7_(1-2)" shows.
        // In Lua 0 counts as true, so add(7, 'barn', 0) really passes x = 0 and not the default 1.
        Do(
            """
            function add(gid, name, x)
              local script = { SetTransform = function(_, model) log "stands "(model.Name) end, AttackDone = log "shot" }
              BuildBuildingUtil.AddBuilding(gid, 0, 1024 + 2, Vector2.New(x or 1, 0), name or "house", 100, script)
            end
            """
        );
    }

    /// <summary>
    /// Deleting with true calls off a load that is under way, while deleting with false lets the
    /// model arrive. A deletion before the request has no effect on it, and two requests for one id
    /// end in a single report and a single model.
    /// </summary>
    [Theory]
    [InlineData("add(7) BuildBuildingUtil.DelBuilding(7, true)", "")]
    [InlineData("add(7) BuildBuildingUtil.Clear()", "")]
    [InlineData("add(666666) map:CancleBuildingCreate()", "")]
    [InlineData("add(7) BuildBuildingUtil.DelBuilding(7, false)", "stands Building_7_(1-2)")]
    [InlineData("BuildBuildingUtil.DelBuilding(7, true) add(7)", "stands Building_7_(1-2)")]
    [InlineData("add(7) BuildBuildingUtil.DelBuilding(7, true) add(7)", "stands Building_7_(1-2)")]
    [InlineData("add(7) add(7)", "stands Building_7_(1-2)")]
    public void A_model_that_comes_too_late_goes_back_before_any_script_hears_of_it(string calls, string reports)
    {
        Do(calls);
        AwaitModels();
        Pass(0.1f);
        Assert.Equal(reports, Reports());
        Assert.Equal(reports == "" ? 0 : 1, ModelsInUse().Count());
    }

    [Theory]
    [InlineData(7, "BuildBuildingUtil.DelBuilding(7, true)", true)]
    [InlineData(New, "map:CancleBuildingCreate()", false)]
    public void A_preview_that_is_loading_outlasts_its_building_but_not_a_cancelled_placing(int gid, string call, bool appears)
    {
        // The select root is hidden first, so finding it active at the end proves that the
        // arriving preview switched it on. Deleting building 7 stops its own model and not the
        // preview; cancelling the placing stops both.
        Do($"add({gid}) map:SetActive_SelectRoot(false) BuildBuildingUtil.SetTempSprite(map.selectTrans, 'barn', 0, {gid}, false, true)");
        Do(call);
        AwaitModels();
        Assert.Equal(appears ? ["building"] : [], ModelsInUse().Select(model => model.Name));
        Assert.Equal(appears, map.selectTrans.GameObject.ActiveSelf);
    }

    [Fact]
    public void A_missing_model_and_one_without_a_position_are_errors_that_leave_the_old_view()
    {
        ExpectError(CannotLoad, "building unit worldPos is null");
        Build(7, 2, 2, 2);
        // The first call fails because its bundle holds no model, the second because its position
        // is (0, 0). Neither may take away the view at (2, 2) that was there before.
        Do("add(7, 'empty') add(7, 'barn', 0)");
        AwaitModels();
        Assert.Equal("Building_7_(2-2)", Assert.Single(ModelsInUse()).Name);
    }

    [Fact]
    public void A_view_that_replaces_another_is_reported_too_and_a_body_goes_back_only_once()
    {
        Build(7, 2, 2, 2);
        // Reports empties the list, so the second round proves that replacing a view of the same
        // id is reported again.
        for (int i = 0; i < 2; i++)
        {
            Do("add(7)");
            Pass(0.1f);
            Assert.Equal("stands Building_7_(1-2)", Reports());
        }
        // Gives the body back early, and building 8 may then take it from the pool. Deleting 7
        // must not return that body a second time, or building 8 would lose its model and title.
        BuildBuildingUtil.GetBuildingSrc(7)!.SetBody(null);
        Build(8, 2, 5, 5);
        BuildBuildingUtil.DelBuilding(7, false);
        Assert.Equal("Building_8_(5-5)", Assert.Single(ModelsInUse()).Name);
        Assert.True(BuildBuildingUtil.GetBuildingTitle(8)!.Transform.IsChildOf(map.BuildingRoot));
    }

    [Fact]
    public void A_panel_gets_its_model_unless_it_was_closed_and_the_pool_gets_it_back_as_it_was()
    {
        var closed = Child(null, "closed");
        var open = GameObject.NewElement("open", null);
        open.AddComponent<Canvas>().SortingOrder = 30;
        // Both loads are started before one panel is destroyed, so the model for the closed panel
        // arrives with nowhere to go and must end up in the pool.
        BuildBuildingUtil.LoadBuildingOnUI("house", closed, 0);
        BuildBuildingUtil.LoadBuildingOnUI("house", open.Transform, 0);
        EngineObject.DestroyImmediate(closed.GameObject);
        AwaitModels();
        var model = Assert.Single(ModelsInUse());
        var ground = model.Transform.Find("under")!.GameObject;
        // On a panel the model is drawn two above the canvas's order of 30, lies on the UI layer
        // and hides its ground.
        Assert.Equal(
            (32, Layers.UI, false),
            (model.GetComponentInChildren<SpriteRenderer>()!.SortingOrder, model.Layer, ground.ActiveSelf)
        );

        // The same object is taken from the pool for a building on the map, so scale and ground
        // must have been reset by then.
        GameObjectUtil.DisposeGameObject(model);
        Build(7, 2, 2, 2);
        Assert.Equal((Vector3.One, true), (model.Transform.LocalScale, ground.ActiveInHierarchy));
    }

    [Fact]
    public void A_building_turns_to_its_target_until_it_is_stopped()
    {
        Do("add(7)");
        AwaitModels();
        var building = BuildBuildingUtil.GetBuildingSrc(7)!;
        var model = building.Body!.GameObject;
        model.Transform.Find("main")!.GameObject.AddComponent<F2Animation>();
        // Switching the model off and on sends its components through enabling again, now with the
        // animation present.
        model.SetActive(false);
        model.SetActive(true);

        // The target lies straight to the right. The attack is delayed by 0.2 s, and after 0.3 s
        // the attack point is the building's (1, 0) plus the template's (1, 2).
        building.setAttackTarget(new Target(Child(null, "soldier", 9, 0)));
        building.InvokePlayAttack(0.2f, 1);
        Pass(0.3f);
        AssertNear(new(2, 2), building.Ctrl!.getAttackPoint());
        // Throws away the "stands" report, so that the next one must begin with "shot".
        Reports();
        model.SendMessage("onAttack");
        Assert.StartsWith("shot", Reports());

        building.StopAllInvoke();
        Pass(2);
        // Once stopped, the building has no attack point in use and answers with its own position.
        AssertNear(new(1, 0), building.Ctrl.getAttackPoint());
    }

    /// <summary>The model "house" comes at once, "barn" late whenever the pool was emptied, "empty" never.</summary>
    [Fact]
    public void After_random_calls_registry_and_scene_agree_and_every_other_model_is_in_its_pool()
    {
        AllowError(CannotLoad);
        // The fixed seed makes a failure repeatable.
        var random = new Random(28);
        string[] models = ["house", "house", "barn", "empty"];
        var wanted = new Dictionary<int, string>();
        for (int step = 1; step <= 10_000; step++)
        {
            // Ids run from 1 to 8; 9 is kept for refilling the pool below.
            int gid = random.Next(1, 9);
            string model = models[random.Next(models.Length)];
            switch (random.Next(7))
            {
                case 0 or 1:
                    BuildBuildingUtil.AddBuilding(gid, 0, 0, Vector2.One, model, 0, null);
                    // A load that fails leaves the earlier view in place, so "empty" does not
                    // change what is expected.
                    if (model != "empty")
                        wanted[gid] = model;
                    break;
                case 2:
                    BuildBuildingUtil.DelBuilding(gid, true);
                    wanted.Remove(gid);
                    break;
                case 3:
                    BuildBuildingUtil.MoveBuilding(gid, 0, step, new(step, 1), 0);
                    break;
                case 4:
                    map.ChangeSelectSprite(gid, 0);
                    break;
                case 5:
                    BuildBuildingUtil.SetTempSprite(map.tempTrans, model, 0, gid, false, true);
                    break;
                default:
                    World.Step(0.01f);
                    break;
            }
            if (step % 100 != 0)
                continue;
            AwaitModels();
            AssertAgreement(wanted);
            // Emptying the pool makes "barn" slow again, while building and deleting 9 puts one
            // "house" back. It comes after the check, so the comparison does not see building 9.
            ModelManager.GetInst().ClearPoolModel();
            Build(9, 1, 1, 1);
            BuildBuildingUtil.DelBuilding(9, false);
        }
    }

    void AssertAgreement(Dictionary<int, string> wanted)
    {
        World.Step(0.01f);
        // Ids without a building yield null, which OfType drops.
        var registered = Enumerable.Range(1, 8).Select(BuildBuildingUtil.GetBuildingSrc).OfType<BuildBuilding>().ToList();
        Assert.Equal(wanted, registered.ToDictionary(building => building.ID, building => building.ResName));
        // A selected building's model may hang under the select root instead of the building root,
        // so both are searched.
        var onMap = ChildrenOf(map.BuildingRoot).Concat(ChildrenOf(map.selectTrans)).ToHashSet();
        Assert.True(onMap.SetEquals(registered.Select(building => building.Body!)));
        Assert.InRange(map.tempTrans.ChildCount, 0, 1);
        Assert.Equal(onMap.Count + map.tempTrans.ChildCount, ModelsInUse().Count());
        Assert.Equal(onMap.Count, Copies().Count(title => title.Name == "BuildingTitle" && !title.disposed));
        // An idle model must be back on its shared material; a name with "Instance" marks a
        // private copy left from its last use.
        Assert.DoesNotContain(
            Models().Except(ModelsInUse()),
            idle => idle.GetComponentInChildren<SpriteRenderer>(true)!.SharedMaterial!.Name.Contains("Instance")
        );
    }

    static IEnumerable<PoolGameObject> Copies() => Scenes.Roots.SelectMany(root => root.GetComponentsInChildren<PoolGameObject>(true));

    static IEnumerable<GameObject> Models() =>
        Copies().Select(copy => copy.GameObject).Where(copy => copy.GetComponent<F2BindPoint>() != null);

    /// <summary>
    /// Pooled copies stay in the scene with the disposed flag set, so walking the scene finds them
    /// too and the flag tells them apart.
    /// </summary>
    static IEnumerable<GameObject> ModelsInUse() => Models().Where(model => !model.GetComponent<PoolGameObject>()!.disposed);

    sealed record Target(Transform? Body) : IAimTarget;
}
