/*
 * Runs the whole hex map, `SLGMapLoader`, against small asset bundles made for each test, mostly
 * through the Lua calls a script would make. A test first calls `Open`, which sets `map`, the
 * camera and the Lua globals; before that `map` is null. It then changes the map with `Do`, lets
 * time run with `Pass` or `StepUntil`, and looks at what stands under `Layer`. Callbacks write
 * into the Lua table `notes`, which `Notes` reads and empties. Two tests take random steps and
 * compare the map with a simple model of their own.
 */
using System.Numerics;
using Client.Tests.Script;
using Engine;
using kq.game;
using kq.res;
using kq.ui.view;
using Scripting;
using Xunit;

namespace Client.Tests.WorldMap;

/// <summary>A map of 40 x 40 open cells, of which a screen shows 10 x 9.</summary>
public sealed class HexMapTests : ScriptTest
{
    const int Side = 40;
    const float CameraSize = 560;
    const int Team = 11;
    const int Model = 2;

    SLGMapLoader map = null!;

    Transform Layer => map.mapLayer.Transform;

    [Theory]
    [InlineData("no ground", "the ground file")]
    [InlineData("huge ground", "more than 262144 cells")]
    [InlineData("no water", "the water file")]
    public void A_start_without_its_files_ends_in_one_line_and_an_empty_view(string fault, string line)
    {
        ExpectError(line);
        AllowError("has no");
        // The huge map is a bare header of 513 x 512, which is 262,656 cells and so 512 above the
        // limit. For the other faults the height is 0, so no cells need follow the header, and a
        // null file is replaced by an asset of another name.
        Open(ground: fault == "no ground" ? null : Words(513, fault == "huge ground" ? 512 : 0), water: fault == "no water" ? null : []);
        // Scripts go on calling a map that failed to start, so these calls may neither throw nor
        // add children or a second "hex map:" line.
        Do("map:MoveTo(20, 20)  map:ShowCity(1, 1, 'castle', 20, 20, 8, 0, 0)");
        Pass(0.2f);
        Assert.Equal(0, Layer.ChildCount);
        Assert.Single(ErrorTexts, text => text.StartsWith("hex map:"));
    }

    [Fact]
    public void Unknown_ground_ids_cost_one_line()
    {
        ExpectError("invalid sprite id:");
        // Ids run 1, 2, 3 through the cells, while the atlas from `Open` has only the sprite "1".
        // Two ids are thus unknown, in over a thousand cells, yet a single error is allowed.
        Open(Words([Side, Side, .. Enumerable.Range(0, Side * Side).Select(cell => 1 + cell % 3)]), []);
        Do("map:MoveTo(30, 20)");
        Assert.NotEmpty(Blocks());
        Assert.Single(Errors);
    }

    [Fact]
    public void Water_zones_share_the_key_of_their_sum_and_a_cut_record_ends_the_file()
    {
        // The lone byte at the end makes the file's length odd, so its last word is followed by
        // half a word.
        Open(Ground(), [.. Words(3, 5, 1, 9, 4, 4, 2, 1, 2, 1, 1, 7, 5), 0]);
        map.LoadWater(3, 5);
        map.LoadWater(3, 5);
        map.LoadWater(8, 0);
        map.LoadWater(1, 1);
        // Zones (3, 5) and (8, 0) both have the sum 8 and bring the same two objects, each then
        // with two references. The repeated call for (3, 5) adds nothing, or there would be six
        // items, and neither does (1, 1).
        Assert.Equal([(1, 2), (2, 2), (1, 2), (2, 2)], map.waters.Select(item => (item.obj.id, item.obj.refcnt)));
    }

    [Fact]
    public void The_nine_blocks_follow_the_centre_and_take_their_meshes_along()
    {
        Open(Ground(), []);
        Do("map:SetMoveCallback(function(x, y) note(x, y) end)");
        var before = Blocks();
        Assert.Equal(9, before.Count);
        // The map stands at 20, 20 already, so the first move is not reported, nor is the repeated
        // move to 30, 20.
        Do("map:MoveTo(20, 20)  map:MoveTo(30, 20)  map:MoveTo(30, 20)  map:MoveTo(36, 20)");
        Pass(0.1f);
        Assert.Equal("30 20, 35 20", Notes()); // the last one is as far as the map's rim allows
        Assert.Equal(6, Blocks().Count); // three of the nine blocks would lie beyond the map's edge
        // The centre moves on by one column of blocks: three meshes of the first nine go and the
        // other six are the ones still shown.
        Assert.Equal(3, before.Count(mesh => mesh == null));

        Do("map:SetClickCallback(note)");
        // Dragging the ground by 2 cells right and 2 rows down moves the centre the other way,
        // from 35, 20 to 33, 18. `ScreenOf` for the click is evaluated after the drag, so it
        // already uses the moved view.
        map.OnBeginDrag(ScreenOf(30, 20));
        map.OnDrag(ScreenOf(32, 22));
        map.OnPointerClick(ScreenOf(27, 19));
        Assert.Equal("33 18, 27 19", Notes());
    }

    [Fact]
    public void A_walk_is_sent_step_by_step_and_only_confirmed_steps_move_the_team()
    {
        Open(Ground(), []);
        Do(
            "map:SetSendMoveCallback(note)  map:MoveOrCreateTeam(1, 'a', 20, 20, 1, 0, 1, 0)  map:ShowCity(2, 0, 'castle', 19, 20, 8, 0, 0)"
        );
        // The model arrives some frames after the call, so the test waits for it before it looks
        // at positions.
        StepUntil(() => Models().Count == 1);
        // The return value is the number of steps that wait for `StartWalk`. It is 0 for the
        // team's own cell, for the castle's blocked cell, and for a free neighbour too, because
        // that single step is sent at once, as the note shows.
        Assert.Equal(
            "0 0 0",
            Do("return map:PrepareWalk(1, 20, 20, 20, 20), map:PrepareWalk(1, 20, 20, 19, 20), map:PrepareWalk(1, 20, 20, 21, 20)")
        );
        Assert.Equal("1 21 20", Notes());
        // The second `StartWalk` must not send the first step again.
        Assert.Equal("3", Do("local steps = map:PrepareWalk(1, 20, 20, 23, 20)  map:StartWalk()  map:StartWalk()  return steps"));
        Pass(0.7f);
        Do("map:StopWalk()");
        Pass(2);
        // Two of the three steps were sent within 0.7 seconds; `StopWalk` keeps back the third,
        // however long the test waits.
        Assert.Equal("1 21 20, 1 22 20", Notes());
        // Sent steps are only requests: without a `MoveTeam` the model still stands on its first
        // cell.
        Assert.Equal(SLGUtil.gridToReal(20, 20), Models()[0].LocalPosition);

        // the second step is redirected, which drops the third
        Do(
            "map:MoveTeam(1, 20, 20, 21, 20, true, true)  map:MoveTeam(1, 21, 20, 22, 20, true, true)  map:MoveTeam(1, 22, 20, 23, 20, true, true)"
        );
        Do("map:MoveTeam(1, 21, 20, 21, 21, true, true)");
        // A quarter of a second lies within the walk, during which the path grid is hidden; it
        // returns once the team stands still.
        Pass(0.25f);
        Assert.False(Layer.Find("pathgrid")!.GameObject.ActiveSelf);
        Pass(2);
        Assert.Equal(SLGUtil.gridToReal(21, 21), Models()[0].LocalPosition);
        // The view went along with the team, so the centre is now the team's last cell.
        Assert.Equal("21 21", Do("return map.centerPos.x, map.centerPos.y"));
        Assert.True(Layer.Find("pathgrid")!.GameObject.ActiveSelf);
    }

    [Theory]
    [InlineData("map:MoveOrCreateTeam(1, 'b', 21, 20, 1, 0, 1, 0)")]
    [InlineData("map:RemoveObj(1, 11)")]
    public void A_team_that_loses_its_model_in_a_step_leaves_the_path_grid_around_its_cell(string script)
    {
        Open(Ground(), []);
        Do("map:MoveOrCreateTeam(1, 'a', 20, 20, 1, 0, 1, 0)");
        StepUntil(() => Models().Count == 1);
        Do("map:MoveTeam(1, 20, 20, 21, 20, true, true)");
        // After 0.2 seconds the step to 21, 20 is still under way. The script then swaps the model
        // or removes the team, so no model is left to finish the step and bring the hidden grid
        // back.
        Pass(0.2f);
        Do(script);
        var grid = Layer.Find("pathgrid")!.GameObject;
        Assert.True(grid.ActiveSelf);
        // The grid must surround the cell the step led to, not the one it started from.
        Assert.Equal((21, 20), SLGUtil.realToGrid(grid.GetComponent<MeshFilter>()!.Mesh!.Bounds.Center));
    }

    [Fact]
    public void A_title_hangs_above_its_object_by_its_offset()
    {
        new GameObject("CameraUI").AddComponent<Camera>().Orthographic = true;
        Open(Ground(), []);
        Do(
            """
            map:SetTitleConfig(GameObject.New("titles").Transform, nil)
            map:AddTitlePrefab(1, "prefab/Title")
            map:ShowCity(1, 1, "castle", 20, 20, 8, 0, 0)
            map:ShowCity(2, 1, "castle", 22, 20, 8, 0, 30)
            """
        );
        Pass(0.1f);
        var titles = GameObject.Find("titleroot")!.Transform;
        // Children are sorted by their place on the screen, as their order under "titleroot" is no
        // part of the rule. City 1 in column 20 comes first, then city 2 in column 22.
        float[] heights = [.. Enumerable.Range(0, 2).Select(titles.GetChild).OrderBy(t => t.Position.X).Select(t => t.Position.Y)];
        // Both cities stand in row 20, so their titles differ in height only by the last argument
        // of `ShowCity`, 0 against 30.
        Assert.Equal(30, heights[1] - heights[0], 0.01f);
    }

    [Fact]
    public void Titles_live_within_half_a_screen_and_buildings_are_drawn_by_row()
    {
        // The callback fails on each call, after its note. The map must log that and still keep
        // titles and buildings up to date.
        ExpectError("from the script");
        Open(Ground(), []);
        Do(
            """
            map:SetTitleConfig(GameObject.New("titles").Transform, function(id, _, shown) note(id, tostring(shown)) error "from the script" end)
            map:AddTitlePrefab(1, "prefab/Title")
            map:ShowCity(1, 1, "castle", 26, 20, 8, 0, 0)
            map:ShowCity(2, 1, "castle", 20, 21, 8, 0, 0)
            """
        );
        Pass(0.1f);
        // A screen is 10 cells wide, so a title needs its object within 5 columns: the castle in
        // column 26 is 6 away from the centre and has none yet.
        Assert.Equal("2 true", Notes());
        // One step to the right brings the first castle within 5 columns. The second castle keeps
        // its title while it moves from row 21 to row 19, so it adds no note.
        Do("map:MoveTo(21, 20)  map:ShowCity(2, 1, 'castle', 20, 19, 8, 0, 0)");
        Pass(0.1f);
        Assert.Equal("1 true", Notes());
        // Each building has four corners, so vertices 0 and 4 open the first two buildings. Z
        // falls as the row grows; the building of the smaller row, 19, must therefore come first
        // to be drawn behind row 20.
        var corners = Layer.Find("build")!.GameObject.GetComponent<MeshFilter>()!.Mesh!.Vertices;
        Assert.True(corners[0].Z > corners[4].Z, "the moved building lies behind the other now");
        Do("map:MoveTo(20, 20)  map:RemoveObj(2, 0)");
        Pass(0.1f);
        // The view's return puts the first castle out of reach again, which is not noted; only the
        // removed object reports false. Both titles are gone all the same, as the next check
        // shows.
        Assert.Equal("2 false", Notes());
        Assert.Empty(GameObject.Find("titleroot")!.GetComponentsInChildren<LuaBehaviour>());
    }

    /// <summary>
    /// Twelve possible things share 16 cells, so they often overlap. `things` holds what each
    /// should be: its model name, its cell and the cells it blocks. A removed thing may free only
    /// those cells that nothing else still blocks.
    /// </summary>
    [Fact]
    public void After_random_shows_moves_and_removals_cells_and_models_are_those_of_a_plain_model()
    {
        AllowMissingBundles();
        AllowError("role/missing");
        Open(Ground(), []);
        var random = new Random(8);
        var things = new Dictionary<(int Kind, int Id), (string Model, (int, int) Cell, (int, int)[] Blocks)>();
        for (int step = 0; step < 10_000; step++)
        {
            var kind = new[] { 0, Model, Team }[random.Next(3)];
            var id = random.Next(4);
            var (x, y) = (random.Next(4), random.Next(4));
            string model = kind == 0 ? "" : new[] { "a", "b", "missing" }[random.Next(3)];
            // With flag 0 a thing blocks its own cell. With flag 1 a model or team blocks nothing,
            // while a city blocks the cells around it instead.
            int flag = random.Next(2);
            (int, int)[] blocks = flag == 0 ? [(x, y)] : [];
            bool known = things.TryGetValue((kind, id), out var old);
            var now = (Model: model, Cell: (x, y), Blocks: blocks);
            if (kind == 0)
            {
                map.ShowCity(id, 0, "castle", x, y, 8, flag, 0);
                now.Blocks = flag == 1 ? [.. SLGUtil.Neighbours(x, y)] : blocks;
            }
            else if (kind == Model)
                map.ShowModel(id, 0, model, x, y, flag, 0);
            else
            {
                map.MoveOrCreateTeam(id, model, x, y, 0, 0, flag, 0);
                // A team that is given the cell it already stands on keeps its former blocking,
                // even if the flag is now another.
                if (known && old.Cell == (x, y))
                    now.Blocks = old.Blocks;
            }
            things[(kind, id)] = now;
            if (random.Next(4) == 0)
            {
                map.RemoveObj(id, kind);
                things.Remove((kind, id));
            }
            // Time passes in only about one step of ten, so many changes hit a thing whose earlier
            // change has not been worked off.
            if (random.Next(10) == 0)
                Pass(0.05f);
            var blocked = things.Values.SelectMany(thing => thing.Blocks).ToHashSet();
            // Things stand in columns and rows 0 to 3 and their neighbours reach 4, so a square of
            // 6 also shows that nothing beyond is blocked. Neighbours at -1 stay in the set but
            // are never compared.
            Assert.DoesNotContain(
                SLGUtil.CellsOfBlock(0, 0, 6, 6, Side),
                cell => blocked.Contains(cell) != (((IPathFinderHelper)map).getWalkLevel(cell.X, cell.Y) == 1)
            );
        }

        // Cities have an empty model name, and "missing" has no bundle, so neither adds a pooled
        // model under the layer.
        var standing = things.Values.Where(thing => thing.Model is "a" or "b").ToList();
        StepUntil(() => Models().Count == standing.Count);
        Pass(20);
        Assert.Equal(
            standing.Select(thing => thing.Cell).Order(),
            Models().Select(model => SLGUtil.realToGrid(model.LocalPosition)).Order()
        );
        // The renderers are collected while the map lives, since they must outlast it: after its
        // end each still exists but is inactive and has its sorting order back at 0.
        var renderers = Models().ConvertAll(model => model.GameObject.GetComponent<MeshRenderer>()!);
        EngineObject.Destroy(map.GameObject);
        Pass(0.1f);
        Assert.All(renderers, renderer => Assert.True(renderer != null && renderer.SortingOrder == 0 && !renderer.GameObject.ActiveSelf));
    }

    /// <summary>
    /// The model keeps one number for each axis: the centre, which a move may not take further beyond the bounds than it was.
    /// </summary>
    [Theory]
    [InlineData(1, 40, CameraSize)]
    [InlineData(2, 40, 900)]
    [InlineData(3, 11, CameraSize)]
    [InlineData(4, 3, CameraSize)]
    [InlineData(5, 30, CameraSize, 1.2f)]
    public void However_the_view_is_moved_it_follows_as_far_as_the_rim_and_a_walking_team_stays_in_sight(
        int seed,
        int side,
        float size,
        float aspect = 0
    )
    {
        Open(Ground(side), [], side, size);
        // An aspect of 0 in the data stands for the camera's own; 1.2 changes the view only after
        // the map has started.
        if (aspect == 0)
            aspect = map.mapCamera.Aspect;
        map.mapCamera.Aspect = aspect; // as after a change of the window's shape
        var random = new Random(seed);
        // Half the ground seen in each direction. At 45 degrees the depth is stretched by the
        // square root of 2, so a camera size of 560 covers about 792 units of ground on each side
        // of the centre.
        var half = new Vector2(size * aspect, size * MathF.Sqrt(2)); // the camera looks down by 45 degrees
        // The left and lower rim are the outer edges of the first column and the last row. The
        // right rim is half a cell wider than `side` columns, which leaves room for the rows that
        // are shifted sideways.
        var rimMin = new Vector2(-SLGUtil.unitX / 2, (1 - side) * SLGUtil.unitZ - SLGUtil.gridRadius);
        const float Tall = 180;
        var rimMax = new Vector2(side * SLGUtil.unitX, SLGUtil.gridRadius + Tall * MathF.Sqrt(2)); // room for heads on the first row
        var (x, y) = (0, 0);
        map.MoveOrCreateTeam(1, "a", x, y, 1, 0, 0, 0);
        StepUntil(() => Models().Count == 1);
        Do("map:SetSendMoveCallback(note)");

        var centre = Vector2.Zero;
        for (int step = 0; step < 300; step++)
        {
            // The first step is always `Init`, as the model's centre is not known before it and
            // `Open` starts at 20, 20, which is outside the smaller maps. Later, walking steps
            // make up half of the choices.
            switch (random.Next(step == 0 ? 1 : 6))
            {
                case 0:
                    var start = (X: random.Next(side), Y: random.Next(side));
                    map.Init(start.X, start.Y);
                    // `Init` is not held to the rim, so the view may start beyond its bounds;
                    // `HoldAxis` has to allow for that.
                    centre = Flat(SLGUtil.gridToReal(start.X, start.Y));
                    break;
                case 1:
                    var cell = (X: random.Next(side), Y: random.Next(side));
                    map.MoveTo(cell.X, cell.Y);
                    centre = Hold(Flat(SLGUtil.gridToReal(cell.X, cell.Y)));
                    break;
                case 2:
                    var from = new Vector2(random.Next(Screen.Width), random.Next(Screen.Height));
                    var began = centre;
                    map.OnBeginDrag(from);
                    for (int i = 0; i < 5; i++)
                    {
                        var to = new Vector2(random.Next(Screen.Width), random.Next(Screen.Height));
                        map.OnDrag(to);
                        // Each target is measured from where the drag began, not from the last
                        // event. Dragging right by half a screen therefore asks for a centre
                        // `half.X` to the left of `began`, then held to the bounds.
                        centre = Hold(began + (from - to) * half * 2 / new Vector2(Screen.Width, Screen.Height));
                    }
                    break;
                default:
                    var steps = SLGUtil
                        .Neighbours(x, y)
                        .Where(next => next.X >= 0 && next.Y >= 0 && next.X < side && next.Y < side)
                        .ToList();
                    var (toX, toY) = steps[random.Next(steps.Count)];
                    map.MoveTeam(1, x, y, toX, toY, true, false);
                    (x, y) = (toX, toY);
                    // Twelve frames of 0.05 seconds suffice for one step of the walk. The centre
                    // is held anew in each frame, because a view that has come inward may not go
                    // out again.
                    for (int frame = 0; frame < 12; frame++)
                    {
                        Pass(0.05f);
                        centre = Hold(Flat(Models()[0].LocalPosition));
                    }
                    Assert.Equal(SLGUtil.gridToReal(x, y), Models()[0].LocalPosition);
                    foreach (var point in new[] { Models()[0].Position, Models()[0].TransformPoint(new(0, Tall / 100, 0)) })
                    {
                        var seen = map.mapCamera.WorldToViewport(point);
                        Assert.True(seen.X is >= 0 and <= 1 && seen.Y is >= 0 and <= 1, $"step {step}: foot or head is at {seen}");
                    }
                    break;
            }
            // Turns the centre from the map's space into the layer's, in which the cells are laid
            // out, so that it can be compared with the model.
            var shown = Flat(Layer.InverseTransformPoint(map.Transform.TransformPoint(map.center)));
            Assert.True(Vector2.Distance(centre, shown) < 1, $"step {step}: {shown} is not {centre}");
            Assert.Equal(SLGUtil.realToGrid(new(shown.X, 0, shown.Y)), (map.centerPos.x, map.centerPos.y));
        }

        Vector2 Hold(Vector2 wanted) => new(HoldAxis(wanted, 0), HoldAxis(wanted, 1));

        float HoldAxis(Vector2 wanted, int axis)
        {
            float low = rimMin[axis] + half[axis];
            float high = rimMax[axis] - half[axis];
            // A map smaller than the view has no room to move, so both bounds become its middle.
            if (low > high)
                low = high = (low + high) / 2;
            // The bounds are widened to the present centre, which lets a view outside them stay or
            // come back. With bounds of 10 to 50 and a centre of 60, a wish of 70 gives 60 and a
            // wish of 40 gives 40; from there the limit is 50 again.
            return Math.Clamp(wanted[axis], Math.Min(low, centre[axis]), Math.Max(high, centre[axis]));
        }

        static Vector2 Flat(Vector3 point) => new(point.X, point.Z);
    }

    [Fact]
    public void A_team_that_blocks_its_own_cell_still_finds_its_way()
    {
        Open(Ground(), []);
        Do("map:SetSendMoveCallback(note)  map:MoveOrCreateTeam(1, 'a', 20, 20, 1, 0, 0, 0)");
        // Team 1 may leave the cell it blocks itself, which takes three steps. For id 2 the same
        // cell is a blocked target, so there is no way.
        Assert.Equal("3 0", Do("return map:PrepareWalk(1, 20, 20, 23, 20), map:PrepareWalk(2, 23, 20, 20, 20)"));
    }

    /// <summary>
    /// Packs each number into two bytes, as the map files hold 16-bit words; higher bits are
    /// dropped.
    /// </summary>
    static byte[] Words(params int[] words) => [.. words.SelectMany(word => BitConverter.GetBytes((ushort)word))];

    /// <summary>
    /// A ground file is its width and height, then one id for each cell, here the known sprite "1".
    /// </summary>
    static byte[] Ground(int side = Side) => Words([side, side, .. Enumerable.Repeat(1, side * side)]);

    List<Mesh> Blocks() =>
        [
            .. map
                .mapLayer.GetComponentsInChildren<MeshFilter>()
                .Where(part => part.GameObject.Name.StartsWith("block_"))
                .Select(part => part.Mesh!),
        ];

    List<Transform> Models() => [.. map.mapLayer.GetComponentsInChildren<PoolGameObject>().Select(model => model.Transform)];

    /// <summary>
    /// Depends on where the view is now, so take the point just before using it: a move makes
    /// earlier results stale.
    /// </summary>
    Vector2 ScreenOf(int x, int y) => map.mapCamera.WorldToScreen(Layer.TransformPoint(SLGUtil.gridToReal(x, y))).AsVector2();

    /// <summary>
    /// Empties the list as it reads, so each check sees only what came since the last one.
    /// </summary>
    string Notes() => Do("local all = table.concat(notes, ', ')  notes = {}  return all");

    /// <summary>
    /// Builds the bundles first, then the camera and the map, and calls `Init` from Lua last, when
    /// everything it loads exists. A null `ground` or `water` still gives a bundle, but without the
    /// asset of the expected name.
    /// </summary>
    void Open(byte[]? ground, byte[]? water, int side = Side, float cameraSize = CameraSize)
    {
        AssetLoader2.debugRes = true;
        const string Title =
            """<template><object name="Title" rect="c 0,0 9x9"><LuaBehaviour luaFile="Title" singleton="true"/></object></template>""";
        new BundleFolder("ui", loose: true)
            .Add("atlas/slg.vaskel", [], m => m.AddSprites("1", "castle"))
            .Add(
                "mat/slg.vaskel",
                [],
                m =>
                    m.Add("slg", "material", """<material shader="UI/Default"/>""")
                        .Add("grid", "material", """<material shader="UI/Default"/>""")
            )
            .Add("prefab/title.vaskel", [], m => m.Add("Title", "template", Title))
            .Finish();
        // The path data is all zeros, so every cell is open until something is put on it.
        var res = new BundleFolder("res", loose: true)
            .Add(
                "slg/data.vaskel",
                [],
                m =>
                    m.Add(ground == null ? "other" : "data", "text", "data", ground ?? [])
                        .Add("path", "text", "path", [.. Words(side, side), .. new byte[side * side]])
            )
            .Add("slg/waterdata.vaskel", [], m => m.Add(water == null ? "other" : "water", "text", "water", water ?? []));
        foreach (string model in new[] { "a", "b" })
            res.Add(
                $"role/{model}.vaskel",
                [],
                m => m.Add(model, "template", $"""<template><object name="{model}"><MeshRenderer/></object></template>""")
            );
        res.Finish();
        StartAssets().GameObject.AddComponent<Timer2Runner>();

        var camera = new GameObject("camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.OrthographicSize = cameraSize;
        // Height 2000 and distance 2000 with a tilt of 45 degrees point the camera at the origin.
        camera.Transform.Position = new(0, 2000, -2000);
        camera.Transform.Rotation = Rotations.Euler(45, 0, 0);
        new GameObject("plane") { Layer = Layers.SlgMap }
            .AddComponent<BoxCollider>()
            .Size = new(9000, 0.01f, 9000);
        map = new GameObject("map").AddComponent<SLGMapLoader>();
        map.mapCamera = camera;
        map.mapLayer = new GameObject("layer");
        Layer.SetParent(map.Transform, false);
        using (var globals = (LuaTableRef)lua.GetObject("_G")!)
            globals.Set("map", map);
        // Marking `Title` as loaded makes `require` return at once instead of looking for a script
        // file. `note` joins its arguments with `table.concat`, which takes strings and numbers
        // only, so a boolean needs `tostring` first.
        Do(
            """
            notes, Title = {}, {}
            package.loaded.Title = true
            function note(...) notes[#notes + 1] = table.concat({ ... }, " ") end
            map:Init(20, 20)
            """
        );
        Pass(0.1f);
    }
}
