/*
 * Exercises how a city building gets its sorting orders, materials and footprint, and how queued
 * calls reach scripts. The bind point and material tests write a small bundle with OpenBundle,
 * copy its "hall" template with NewBuilding, and read the results from the copies' renderers. The
 * services are reached through statics or components, and Lua run through Do supplies overrides
 * and receives calls. Later calls in a test depend on what earlier ones left behind, so their
 * order matters.
 */
using System.Numerics;
using System.Text;
using Client.Tests.Script;
using Engine;
using Engine.Tests;
using Scripting;
using Xunit;

namespace Client.Tests.City;

public class BuildingServiceTests : ScriptTest
{
    /// <summary>
    /// GetComponentsInChildren yields main, flag, head and shadow in the order of this tree; the
    /// tests compare orders in that sequence, and Worn takes the first three as wearers of "walls".
    /// No object is called "banner": the bind point's lists map that name to the object with id
    /// "flag".
    /// </summary>
    const string Building = """
        <template><object name="hall">
          <F2BindPoint orderConfig="@:orders">
            <field name="transScrObjs">
              <field name="nameList"><item v="banner"/></field>
              <field name="transList"><item v="#flag"/></field>
              <field name="sprList"><item v="#flag"/></field>
            </field>
          </F2BindPoint>
          <object name="main"><SpriteRenderer sharedMaterial="@:walls"/>
            <object name="flag" id="flag"><SpriteRenderer sharedMaterial="@:walls"/></object>
            <object name="smoke"><UIDepth isUI="false"/></object>
          </object>
          <object name="head"><SpriteRenderer sharedMaterial="@:walls" sortingOrder="7"/></object>
          <object name="shadow"><SpriteRenderer/></object>
          <object name="points"><object name="attack"><object name="1" pos="1,2,0"/></object></object>
        </object></template>
        """;

    [Fact]
    public void Bind_points_sort_and_find_the_parts_of_their_own_copy()
    {
        var building = NewBuilding(OpenBundle());
        building.Transform.Position = new(10, 0, 0);
        var bind = building.GetComponent<F2BindPoint>()!;

        // The base 150 meets the rows of "orders": "r" adds its number to the base (main 152, flag
        // 153), "s" is taken as it is (shadow 50), and head's row has no number, so its template
        // order 7 stays. The UIDepth in "smoke" has no row and gets main's 152.
        bind.SetOrders(150);

        Assert.Equal([152, 153, 7, 50], building.GetComponentsInChildren<Renderer>().Select(renderer => renderer.SortingOrder));
        Assert.Equal(152, building.GetComponentInChildren<UIDepth>()!.order);
        Assert.Same(building.Transform.Find("main/flag"), bind.Find("banner"));
        Assert.Same(bind.Find("main/flag"), bind.GetSpriteRenderer("banner")!.Transform);
        Assert.Equal([building.Transform], bind.getHits()!);
        // The point is at (1, 2, 0) inside a building that stands at (10, 0, 0). An unknown path,
        // as in the next check, gives the building's own position.
        Assert.Equal([new Vector3(11, 2, 0)], bind.getBindPositions("points/attack"));
        Assert.Equal(new Vector3(10, 0, 0), bind.getBindPosition("nothing"));
    }

    [Fact]
    public void Without_a_table_of_orders_a_model_is_sorted_by_its_place_with_its_parts_over_each_other_as_in_the_template()
    {
        var tower = new GameObject("tower");
        var (crossbow, wall, shade, scorch, banner) = (AddPart(201), AddPart(0), AddPart(-3), AddPart(50), AddPart(430));
        kq.city.PartOrders.Set(tower, 150);
        // Added after the first Set, so it keeps its 0 in both rounds below, while the wall, which
        // also began at 0, moves with the tower.
        var title = AddPart(0);
        foreach (int order in new[] { 90, 420 })
        {
            // Places are worked out from the template orders, not from the last result, so
            // repeated calls don't add up. With 90, the crossbow (201) gets 91, the wall (0) 90
            // and the shade (-3) 89.
            kq.city.PartOrders.Set(tower, order);
            Assert.Equal(
                (order + 1, order, order - 1, 50, 430, 0),
                (crossbow.SortingOrder, wall.SortingOrder, shade.SortingOrder, scorch.SortingOrder, banner.SortingOrder, title.SortingOrder)
            );
        }
        // in a panel all parts lie above its picture, and below the next panel
        kq.city.PartOrders.Set(tower, 121, inPanel: true);
        Assert.Equal((121, 123, 125), (scorch.SortingOrder, wall.SortingOrder, banner.SortingOrder));

        // a template that gives all its parts an order keeps them
        tower = new GameObject("gate");
        (crossbow, wall) = (AddPart(201), AddPart(200));
        kq.city.PartOrders.Set(tower, 420);
        Assert.Equal((201, 200), (crossbow.SortingOrder, wall.SortingOrder));

        // Reads the variable tower when it is called, so parts made after the reassignment belong
        // to the gate.
        SpriteRenderer AddPart(int order)
        {
            var part = new GameObject("part").AddComponent<SpriteRenderer>();
            part.SortingOrder = order;
            part.Transform.SetParent(tower.Transform, false);
            return part;
        }
    }

    [Fact]
    public void Buildings_share_one_flashing_and_one_grey_material_and_get_their_own_back()
    {
        var bundle = OpenBundle();
        var first = NewBuilding(bundle);
        var second = NewBuilding(bundle);
        var walls = Worn(first);

        BuildingMatManager.SetGrayMat(first, true);
        Assert.Equal(1, Worn(first).GetInt("_IsGray"));
        BuildingMatManager.SetSelectMat(first, Vector4.One, 0.8f, 0.3f);
        // Both buildings wear the same flashing material, so the last call wins: first now shows
        // 0.5 instead of its own 0.8.
        BuildingMatManager.SetSelectMat(second, Vector4.Zero, 0.5f, 0.3f);
        Assert.Same(Worn(first), Worn(second));
        Assert.Equal((0.5f, 0), (Worn(first).GetFloat("_ColorChange"), Worn(first).GetInt("_IsGray")));
        BuildingMatManager.ResetMat(first);
        Assert.Same(walls, Worn(first));

        // The override gets the building alone, without a self, and replaces the built-in reset,
        // so second keeps its flashing material.
        Do(
            "local own = BuildingMatManager_LuaScript.New() own.ResetMat = function(go) heard = go.Name end BuildingMatManager.SetLuaScript(own)"
        );
        BuildingMatManager.ResetMat(second);
        Assert.Equal("hall(Clone)", Do("return heard"));
        Assert.NotSame(walls, Worn(second));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_material_of_an_unloaded_bundle_gives_way_to_that_of_the_next_city(bool withAssets)
    {
        var bundle = OpenBundle();
        var old = NewBuilding(bundle);
        BuildingMatManager.SetSelectMat(old, default, 1, 1);
        var oldFlash = Worn(old);
        // Whether or not the loaded assets go too, the flashing material of the old bundle must
        // not turn up on a building from the next one.
        bundle.Unload(withAssets);

        var building = NewBuilding(OpenBundle());
        var walls = Worn(building);
        BuildingMatManager.ResetMat(building);
        Assert.Same(walls, Worn(building));
        BuildingMatManager.SetSharedMat(building);
        BuildingMatManager.SetSelectMat(building, default, 1, 1);
        Assert.NotSame(oldFlash, Worn(building));
        BuildingMatManager.ResetMat(building);
        Assert.Same(walls, Worn(building));
    }

    [Fact]
    public void Script_calls_run_in_order_thirty_a_frame_whatever_happens_to_some_of_them()
    {
        var recall = new GameObject("city").AddComponent<BuildingRecallManager>();
        Do(
            "heard = {} function hear(self, place) heard[#heard + 1] = self.gid assert(self.gid ~= 3 and place.Name == 'city', 'gave up') end"
        );
        var tables = new List<LuaTableRef>();
        for (int gid = 0; gid < 76; gid++)
        {
            tables.Add((LuaTableRef)lua.luaState!.Run($"return {{ gid = {gid}, SetTransform = hear }}")![0]!);
            recall.SetRecallItem(gid, "SetTransform", tables[gid], recall.Transform);
        }
        // Of 76 calls, 0 leaves the queue, 2 loses its table, and 3 fails only after it has noted
        // its gid, so 74 are heard.
        recall.ClearByIndex(0);
        tables[2].Dispose();
        ExpectError("gave up");

        Assert.Equal("0", HeardAfterAFrame());
        recall.SetCheck = true;
        // A frame takes 30 queued calls. The first handles 1 to 30, where the disposed 2 uses up a
        // turn unheard, which gives 29; the second reaches 60, the third hears the last 15, and
        // the fourth finds nothing left.
        Assert.Equal(["29", "59", "74", "74"], [HeardAfterAFrame(), HeardAfterAFrame(), HeardAfterAFrame(), HeardAfterAFrame()]);
        Assert.Equal("1 3 4 75", Do("return heard[1], heard[2], heard[3], heard[74]"));

        string HeardAfterAFrame()
        {
            World.Step(0.03f);
            return Do("return #heard");
        }
    }

    [Fact]
    public void The_footprint_of_a_kind_comes_from_scripts_the_table_or_is_three()
    {
        string file = Folder + "/tables.db";
        Directory.CreateDirectory(Folder + "/tables");
        File.WriteAllText(Folder + "/tables/BuildingDefinitionConfig.csv", "id,length,draggable\n3,2,5\n4,1000000000,-5\n");
        ContentBuilder.Tables.Build(Folder + "/tables", file);
        kq.config.ConfigAsset.Instance.Open(file);

        Do("m = BuildManager.Instance");
        Assert.Equal("2 5 3", Do("return m:buildingGridSearchNum(3), m:buildingDragSearchNum(3), m:buildingGridSearchNum(99)"));
        ExpectError("4: no building has 1000000000 cells a side");
        ExpectError("4: no building has -5 cells a side");
        // Row 4 has one length that is too large and one that is negative; each is reported, and 3
        // takes its place.
        Assert.Equal("3 3", Do("return m:buildingGridSearchNum(4), m:buildingDragSearchNum(4)"));
        // An override answers for its own method only: 3 * 2 gives 6, while the drag length 5
        // still comes from the table.
        Do("local own = BuildManager_LuaScript.New() own.buildingGridSearchNum = function(id) return id * 2 end m:SetLuaScript(own)");
        Assert.Equal("6 5", Do("return m:buildingGridSearchNum(3), m:buildingDragSearchNum(3)"));
        Do("local own = BuildManager_LuaScript.New() own.buildingDragSearchNum = function() end m:SetLuaScript(own)");
        Assert.Contains("override buildingDragSearchNum: ", Do("return pcall(m.buildingDragSearchNum, m, 3)"));
    }

    /// <summary>
    /// Writes to a new folder on each call, so two calls give two bundles with separate "walls"
    /// materials, as when one city follows another.
    /// </summary>
    static Bundle OpenBundle() =>
        Bundle.Open(
            new BundleMaker("fight2/hall.vaskel")
                .Add("hall", "template", Building)
                .Add("walls", "material", """<material shader="Game/Build/Sprite Flash and Translate"/>""")
                .Add("orders", "text", "orders.txt", Encoding.UTF8.GetBytes("main,r,2\r\nflag,r,3\r\nshadow,s,50\r\nhead,r\r\n"))
                .Write(TestRun.NewFolder())
        )!;

    static GameObject NewBuilding(Bundle bundle) => GameObject.Instantiate(bundle.Load<GameObject>("hall")!);

    /// <summary>Returns the one material that a building's "main", its flag and "head" share.</summary>
    static Material Worn(GameObject building) =>
        Assert.Single(building.GetComponentsInChildren<Renderer>().Take(3).Select(renderer => renderer.SharedMaterial!).Distinct());
}
