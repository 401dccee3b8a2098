/*
 * Checks the campaign map's items: reading their description from Lua tables, loading and
 * unloading markers, map pieces and territories as the view moves, and the pool that keeps their
 * objects. Most tests run script through Do, which also returns script values as text, then let
 * time pass and inspect the scene from C#. Scripts record calls with note, and Heard returns what
 * was recorded since it was last asked. A territory's colour and vanishing state must outlive its
 * CellImage, which is dropped when the view leaves.
 */
using System.Numerics;
using Engine;
using Scripting;
using Xunit;

namespace Client.Tests.WorldMap;

public class CampaignItemTests : CampaignMapTest
{
    /// <summary>What the template of each kind of marker shows.</summary>
    readonly Dictionary<int, string> looks = [];

    /// <summary>
    /// Searched for anew at each use, because the image comes and goes with the view; null while no
    /// territory is loaded.
    /// </summary>
    CellImage? Territory => map.EffectRoot!.GetComponentInChildren<CellImage>();

    /// <summary>
    /// Copies the direct children into a list, which stays fixed while objects are loaded or moved.
    /// </summary>
    static List<Transform> Children(Transform parent) => [.. Enumerable.Range(0, parent.ChildCount).Select(parent.GetChild)];

    [Fact]
    public void Rows_become_records()
    {
        // Row 2 of the effects lacks what a record needs. It is reported and left out, and row 3
        // after it is still read.
        ExpectError("Row 2 of effectCfg");
        Do(
            """
            d = describe()
            d.mapIndex, d.mapCfg.gotoDir, d.mapCfg.speed, d.mapCfg.id = 2, 2, 2.5, "7"
            d.cityCfg[1].road2Pos = "120,-40"
            d.cityCfg[3] = city { id = 3, cityPos = "9,9" }
            d.effectCfg = { effect { id = 1, effectType = 5, name = "bigmap/r3", pos = "1,2" }, { id = 2 }, effect { id = 3, pos = "0,0" } }
            data:InitMapData(d)
            """
        );
        // The speed of 2.5 becomes the whole number 2 and the id text "7" a number. The record
        // keeps the script's own table, not a copy.
        Assert.Equal(
            "2 2 7 tianxiamap/m true",
            Do("local m = data.MapConfig return m.gotoDir, m.speed, m.id, m.imgFullName, m.luaTable == d.mapCfg")
        );
        // road2Pos gives city 1 its place at 120, -40. The added row with id 3 asks for 9,9, but
        // the city's x remains 200.
        Assert.Equal("120 -40 200", Do("local c = data.CityConfigDic return c[1].posX, c[1].posY, c[3].posX"));
        Assert.Equal("r3 3 nil 3", Do("local e = data.MapEffectConfigDic return e[1].imgName, e[1].rangeIdx, e[2], e[3].id"));
    }

    /// <summary>
    /// Each case damages one thing in a good description. The error has to reach the calling script
    /// and name the cause, so that the writer of the table can find it.
    /// </summary>
    [Theory]
    [InlineData("d.mapSortCfg = nil", "mapSortCfg")]
    [InlineData("d.mapCfg.image = nil", "image")]
    [InlineData("d.cityCfg[2] = 5", "no table")]
    [InlineData("d.cityCfg[2].cityPos = '12'", "x,y")]
    [InlineData("d.cityCfg[2].cityType = 0", "no template")]
    public void A_faulty_description_is_an_error_of_the_script(string damage, string told) =>
        Assert.Contains(told, Assert.Throws<LuaException>(() => Do($"d = describe() {damage} open(d)")).Message);

    [Fact]
    public void Pieces_cover_the_map_from_its_top_left_and_only_some_cities_get_markers()
    {
        Do(
            """
            d = describe()
            d.mapCfg.width, d.mapCfg.height, d.mapCfg.row, d.mapCfg.column = 3000, 2000, 2, 3
            d.cityCfg[3] = city { id = 5, cityType = 1, subZoneId = 5, cityPos = "0,0" }
            d.cityCfg[4] = city { id = 6, cityType = 2, subZoneId = 6, cityPos = "0,0" }
            open(d)
            """
        );
        Pass(0.05f);
        var pieces = Children(map.ImageRoot!.Transform);
        // Pieces are 1024 wide and high and placed by their middle. The top left corner of a 3000
        // by 2000 map is (-1500, 1000), so the first middle is (-988, 488).
        Assert.Equal(new Vector3(-988, 488, 0), pieces[0].LocalPosition);
        // The last of 2 rows and 3 columns is two steps right and one down: -988 + 2048 = 1060 and
        // 488 - 1024 = -536.
        Assert.Equal(new Vector3(1060, -536, 0), pieces[5].LocalPosition);
        // Textures are numbered from one with two digits, so the piece at index 5 shows m_06.
        Assert.Equal("m_06", pieces[5].GameObject.GetComponentInChildren<RawImage>()!.Texture!.Name);
        // City 5 gets neither marker nor zone. City 6 gets its zone but no marker in it, which is
        // why zone 6 is listed with no children.
        Assert.Equal([("0", 2), ("6", 0)], Children(map.AreanRoot!.Transform).Select(zone => (zone.Name, zone.ChildCount)));
        Assert.Equal("nil nil 3", Do("return items:FindCity(5), items:FindCity(6), items:FindCity(3).Name"));
    }

    [Fact]
    public void Finding_a_city_loads_its_marker_and_its_territory_however_far_they_are()
    {
        Do("open()");
        CentreOn(-3000, 0);
        Assert.Null(Territory);
        // No time passes between the search and the check below: FindCity has to load marker and
        // territory within the call, even though the view is far away.
        Assert.Equal("3", Do("return items:FindCity(3).Name"));
        Assert.NotNull(Territory);
    }

    [Fact]
    public void Wherever_the_view_goes_near_items_have_children_and_far_ones_have_none()
    {
        // Spreads 600 cities 200 apart, from -2900 to 2900 across and -1900 to 1900 up. The
        // callback counts rows loaded for the first time, and each city gets an extra marker on
        // the same spot that is created by hand.
        Do(
            """
            d = describe()
            d.mapCfg.row, d.mapCfg.column = 4, 6
            for i = 0, 599 do
              table.insert(d.cityCfg, city { id = 10 + i, cityType = 1, cityPos = i % 30 * 200 - 2900 .. "," .. math.floor(i / 30) * 200 - 1900 })
            end
            open(d)
            seen, new = {}, 0
            items:PreLoadOverLuaFunc(2, function(_, row) if not seen[row] then seen[row], new = true, new + 1 end end)
            for id = 10, 609 do
              local c = data.CityConfigDic[id]
              items:CreateItem(2, 1, map.AreanRoot.Transform:GetChild(0), c.posX, c.posY, "extra", c, nil)
            end
            """
        );
        var holders = Children(map.ImageRoot!.Transform).Concat(Children(map.AreanRoot!.Transform.GetChild(0))).ToList();
        // The fixed seed repeats the same walk in each run, so a failure can be reproduced.
        var random = new Random(1);
        for (int round = 0; round < 40; round++)
        {
            // Even rounds jump to another place and odd rounds change the depth, since both alter
            // what is near.
            if (round % 2 == 0)
                view.ToMapPos(new Vector3(random.Next(-3000, 3000), random.Next(-2000, 2000), 0));
            else
                map.SetScrollInitDepth(2 * random.NextSingle());
            // Gives loading time to settle before the holders are checked. Meanwhile no more than
            // 20 new rows may load in one short pass, which keeps the work spread out; reading the
            // count also resets it.
            for (int frame = 0; frame < 50; frame++)
            {
                Pass(0.05f);
                Assert.Equal("true", Do("local few = new <= 20 new = 0 return few"));
            }
            foreach (var holder in holders)
            {
                // Measured from the middle of the viewport in screen sizes, so 0.5 is the edge of
                // the screen and 1 is half a screen beyond it.
                var place = camera.WorldToViewport(holder.Position).AsVector2() - new Vector2(0.5f);
                float screens = Math.Max(Math.Abs(place.X), Math.Abs(place.Y));
                bool isPiece = holder.Parent == map.ImageRoot.Transform;
                // The map moves under a view that stays around the origin, so the distance past
                // its edge follows from the holder's position and half the view's size.
                var beyondView = Vector2.Abs(holder.Position.AsVector2()) - new Vector2(view.ViewWidth, view.ViewHeight) / 2;
                float outside = Math.Max(beyondView.X, beyondView.Y);
                // Between the two limits either state is accepted. A piece reaches 512 from its
                // middle, so one whose middle lies less than 512 outside can still show in the
                // view and must be loaded, however the screen measure turns out.
                if (screens < 0.99f || (isPiece && outside < 512))
                    Assert.Equal(1, holder.ChildCount);
                else if (screens > 1.17f && (!isPiece || outside > 700))
                    Assert.Equal(0, holder.ChildCount);
            }
        }
    }

    [Fact]
    public void A_marker_that_a_script_moves_appears_and_vanishes_though_the_view_stands_still()
    {
        Do("open() extra = items:CreateItem(2, 3, map.AreanRoot.Transform, -3000, 0, 'extra', nil, nil)");
        // The marker starts out of view at -3000, comes in, leaves and returns. Since the view
        // never moves, the change of position alone has to bring about loading and unloading.
        foreach (int x in new[] { 0, -3000, 100 })
        {
            Pass(0.5f);
            Do($"extra:SetPos(Vector3.New({x}, 0, 0))");
            Pass(0.3f);
            Assert.Equal(x == -3000 ? "false" : "true", Do("return extra.isLoad"));
        }
    }

    /// <summary>
    /// A long random walk of new managers, replaced templates and markers loaded and unloaded in
    /// turn. The pool lives on across managers, so a copy parked under an old template could be
    /// handed to a marker of a new one. The name of a copy's first child tells which template it
    /// came from.
    /// </summary>
    [Fact]
    public void Through_many_maps_and_new_templates_each_marker_is_a_copy_of_its_own_template()
    {
        BigMapPrefabPool.Instance.Init();
        var random = new Random(5);
        var markers = new List<(BigmapItem Item, string Look)>();
        BigMapItemManager manager = null!;
        int made = 0;
        for (int step = 0; step < 2000; step++)
        {
            if (step == 0 || random.Next(40) == 0)
            {
                // The old manager must be gone at once, before its successor exists. Its markers
                // go with it and may not be used again.
                EngineObject.DestroyImmediate(manager?.GameObject);
                markers.Clear();
                manager = new GameObject("items").AddComponent<BigMapItemManager>();
                manager.PreLoadStartLuaFunc((int)BigmapItem.ItemType.City, null);
                manager.PreLoadOverLuaFunc((int)BigmapItem.ItemType.City, null);
                Register(1);
                Register(3);
            }
            else if (random.Next(10) == 0)
                Register(random.Next(2) == 0 ? 1 : 3);
            if (random.Next(3) == 0)
            {
                int kind = random.Next(2) == 0 ? 1 : 3;
                var item = manager!.CreateItem(BigmapItem.ItemType.City, (BigMapItemManager.PrefabType)kind, null, 0, 0, "", null, null)!;
                // Remembers the look at creation: a marker keeps to that template even if another
                // is registered before it loads.
                markers.Add((item, looks[kind]));
            }
            else if (markers.Count > 0 && markers[random.Next(markers.Count)] is var (marker, look))
            {
                if (marker.isLoad)
                    marker.DisposeChild();
                else
                    marker.Load();
                Assert.Equal(marker.isLoad ? look : null, marker.childGo?.Transform.GetChild(0).Name);
            }
        }

        // Numbers each template's child afresh, so that two templates of the same kind can be told
        // apart by name, and records the newest look for the kind.
        void Register(int kind)
        {
            var template = new GameObject("template");
            new GameObject(looks[kind] = $"look {++made}").Transform.SetParent(template.Transform, false);
            manager!.PreLoadPrefab(kind, template);
        }
    }

    /// <summary>
    /// The marking comes before the territory exists or after it has loaded, at once or as a slow
    /// change. In the last case a change to colour 1 is under way when colour 2 is set, and the
    /// later call must win.
    /// </summary>
    [Theory]
    [InlineData("items:InitAllCells { attackList = { 3 } }", "")]
    [InlineData("items:PlayFamousChangeColor(3, 9, 1, 2)", "")]
    [InlineData("", "items:ChangeCellColor(3, 2)")]
    [InlineData("", "items:PlayFamousChangeColor(3, 9, 3, 3)")]
    [InlineData("", "items:PlayFamousChangeColor(3, 0.1, 2, 1) items:ChangeCellColor(3, 2)")]
    public void A_marked_territory_is_still_marked_after_scrolling_away_and_back(string beforeLoad, string afterLoad)
    {
        Do("open() " + beforeLoad);
        Pass(0.3f);
        Do(afterLoad);
        // Forty seconds in steps of a quarter outlast the slow changes, so what is compared is the
        // final colour.
        Pass(40, 0.25f);
        Assert.Equal(Marked, Territory!.Color);
        CentreOn(-3000, 0);
        Assert.Null(Territory);
        // The view's return makes the territory load again, and its colour has to come from what
        // the items remember.
        CentreOn(0, 0);
        Assert.Equal(Marked, Territory!.Color);
    }

    [Fact]
    public void A_hidden_territory_is_shown_to_vanish_with_its_range_pieces()
    {
        ExpectError("Effect null id = 9");
        Do(
            """
            d = describe()
            d.effectCfg = {}
            for id, step in pairs { [7] = "0", [8] = "1", [9] = "" } do
              table.insert(d.effectCfg, effect { id = id, effectType = 5, pos = "0,0", effectParam = 3, effectParam2 = step })
            end
            open(d)
            items:CreateCellRanges()
            items:InitAllCells { hideList = { 3, 99 } }
            """
        );
        Pass(0.3f);
        Assert.Equal("", Shown());
        Do("items:PlayFamousEffect(3, 0.5, note 'gone')");
        // A piece is named by city, step and effect id. Lua's pairs promises no order, so Shown
        // sorts the names before they are compared.
        Assert.Equal("3_0_7 3_1_8 3_cell", Shown());
        // With half a second a step, 0.7 seconds lie between the end of the first step and that of
        // the second: one range piece and six points remain.
        Pass(0.7f);
        Assert.Equal(("3_1_8 3_cell", 6, ""), (Shown(), Territory!.PointCount, Heard()));
        Pass(2);
        // The image stays active when its points are gone, and the callback comes at the very end.
        Assert.Equal(("3_cell", 0, "gone"), (Shown(), Territory.PointCount, Heard()));

        string Shown() =>
            string.Join(' ', Children(map.EffectRoot!.Transform).Where(t => t.GameObject.ActiveSelf).Select(t => t.Name).Order());
    }

    /// <summary>
    /// Covers a view that leaves before the vanishing has begun and one that leaves midway. The
    /// effect must run on without its image and call back, or a script waiting for it would hang.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.7f)]
    public void A_territory_vanishes_to_its_end_though_the_view_leaves_it(float secondsInView)
    {
        Do("open()");
        Pass(0.3f);
        Do("items:PlayFamousEffect(3, 0.5, note 'gone')");
        Pass(secondsInView);
        CentreOn(-3000, 0);
        Pass(1);
        Assert.Equal("gone", Heard());
        // A small move far away must not bring the finished territory back.
        CentreOn(-3000, 10);
        Assert.Null(Territory);
        CentreOn(0, 0);
        // Back in view, the territory loads with no points, and the callback is not repeated.
        Assert.Equal((0, ""), (Territory!.PointCount, Heard()));
    }

    [Fact]
    public void On_a_turned_map_a_child_comes_back_from_the_pool_as_it_was()
    {
        // With the map turned by 10 degrees, moving a child to the pool and back while preserving
        // its world rotation would leave a turn in its local angles. They must be 0 again.
        view.Content!.LocalEulerAngles = new Vector3(0, 0, 10);
        Do("open()");
        Pass(0.3f);
        CentreOn(-3000, 0);
        Assert.Null(Territory);
        CentreOn(0, 0);
        Assert.Equal(0, Territory!.Transform.LocalEulerAngles.Z, 0.01f);
    }

    /// <summary>
    /// Builds the map twice, with or without clearing it and with or without a pause, so leftovers
    /// of the first build may still be waiting when the second begins.
    /// </summary>
    [Theory]
    [InlineData("items:LoadAll()", 0)]
    [InlineData("map:ClearUI() items:LoadAll()", 0)]
    [InlineData("map:ClearUI()", 0.3f)]
    public void A_map_that_is_built_again_has_each_child_once(string first, float pause)
    {
        Do("open()");
        Pass(0.3f);
        Do(first);
        Pass(pause);
        // The callback searches for the very city that is being loaded. That nested call must not
        // load it a second time, or its id would be noted twice.
        Do("items:PreLoadOverLuaFunc(2, function(_, row) note(row.id)() items:FindCity(row.id) end) items:LoadAll()");
        Pass(0.5f);
        Assert.Equal("1, 3", Heard());
        Assert.Single(map.EffectRoot!.GetComponentsInChildren<CellImage>());
    }

    [Fact]
    public void The_pool_hands_out_its_oldest_living_object_and_one_territory_a_city()
    {
        ExpectError("地图块预设不存在 id:4");
        AllowMissingBundles();
        var pool = BigMapPrefabPool.Instance;
        pool.Init();
        var template = new GameObject("template");
        GameObject Get(int city = 0) => pool.GetGameObject(BigMapItemManager.PrefabType.Map, template, city)!;
        void Park(GameObject go, int city = 0) => pool.DisposeGameObject(BigMapItemManager.PrefabType.Map, go, city);

        List<GameObject> made = [Get(), Get(), Get()];
        // Parks them in the order in which they were made, which is the order they have to come
        // back in.
        made.ForEach(go => Park(go));
        // A parked object can be destroyed from elsewhere; the pool has to pass over it and hand
        // out the next.
        EngineObject.Destroy(made[0]);
        Assert.Equal([made[1], made[2]], [Get(), Get()]);

        List<GameObject> cells = [Get(3), Get(3)];
        cells.ForEach(go => Park(go, 3));
        Assert.Same(cells[0], Get(3));
        // Two objects were parked for city 3 but one was kept, so the second request gets a new
        // one.
        Assert.DoesNotContain(Get(3), cells);
        Assert.Null(Get(4));

        pool.Clean();
        // An object handed over after Clean is left as it is, active and alive.
        Park(template);
        Pass(0.05f);
        Assert.True(cells[1] == null && template.ActiveInHierarchy);
    }

    [Fact]
    public void A_territory_has_a_two_tone_border_takes_its_size_and_changes_colour_hexagon_by_hexagon()
    {
        var image = CellImage.Create(GameObject.NewElement("land", view.Content));
        var mesh = image.GameObject.AddComponent<MeshWatch>();
        // Points 0 to 5 form hexagon 0 and points 6 to 11 hexagon 1. The first point has the
        // largest y and the others the largest distance in x.
        for (int i = 0; i < 12; i++)
            image.LoadIdxPoint(i / 6, i == 0 ? new Vector3(150, 80, 0) : new Vector3(-200, -50, 0));
        image.rangePoints.Add(new RangePoint { idx = 2, centerPos = new Vector3(100, 0, 0) });
        // Drawing the border twice must leave one border: the mesh below has eight corners beyond
        // the twelve points.
        image.DrawRange(Plain, Marked);
        image.DrawRange(Marked, Plain);
        image.PlayChangeColorEffect(1, Plain, Marked);
        Pass(1.5f);

        // The size is twice the farthest reach on each axis: 2 * 200 = 400 and 2 * 80 = 160.
        Assert.Equal(new Vector2(400, 160), image.Rect.SizeDelta);
        // Two strips along the upper side of the range hexagon around (100, 0), both starting at y
        // = 50. The wide one reaches down to 43 and the narrow one, drawn later and so on top, to
        // 47.2.
        Vector2[] border =
        [
            new(56, 50),
            new(144, 50),
            new(141.5f, 43),
            new(58.5f, 43),
            new(56, 50),
            new(144, 50),
            new(143, 47.2f),
            new(57, 47.2f),
        ];
        Assert.Equal(border, mesh.Vertices.Skip(12).Select(v => v.Position.AsVector2()));
        // The hexagons change one second apart, so after 1.5 seconds the first is marked and the
        // second still plain. The wide strip is plain and the narrow one marked.
        Assert.Equal("MMMMMMpppppp" + "ppppMMMM", string.Concat(mesh.Vertices.Select(v => v.Color == Marked ? 'M' : 'p')));
        Pass(2);
        Assert.Equal(Marked, image.Color);
    }

    [Fact]
    public void The_small_maps_list_fills_an_entry_at_a_time_and_starts_over()
    {
        var list = new GameObject("list").AddComponent<BigMapSamllMapList>();
        Do(
            """
            list = GameObject.Find("list"):GetComponent(BigMapSamllMapList)
            list.prefab = GameObject.Find("marker")
            list:InitData(list.Transform, { "a", "b", "c" }, function(_, names, index) note(names[index + 1])() end)
            list:LoadItem(3, 0.5)
            """
        );
        // Entries come at 0.5 and 1 second; the third would follow at 1.5.
        Pass(1.3f);
        Assert.Equal("a, b", Heard());
        // Starting over has to remove the two entries and stop the first run, or its third entry
        // would still arrive during the three seconds.
        Do("list:LoadItem(1, 0.5)");
        Pass(3);
        Assert.Equal(("a", 1), (Heard(), list.Transform.ChildCount));
    }

    sealed class MeshWatch : Component, IMeshModifier
    {
        public List<UiVertex> Vertices = [];

        /// <summary>
        /// Called whenever the mesh is built; copies the vertices out and so keeps the latest build
        /// for the test to read.
        /// </summary>
        public void ModifyMesh(UiMesh mesh) => Vertices = [.. Enumerable.Range(0, mesh.VertexCount).Select(mesh.GetVertex)];
    }
}
