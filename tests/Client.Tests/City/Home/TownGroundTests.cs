/*
 * Checks the ground of the town: which cells are open, which are taken, how a free place is found,
 * and how objects and tiles on the layers are made and given back. The tests write through the map
 * or its scripts and read the result through the map, Occupancy and the scene tree. Each test
 * calls Open itself, because some must set up the map or its overrides first.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.City;

public class TownGroundTests : TownTest
{
    /// <summary>Columns 10 to 13 carry the marks 1, 2, 3 and 0.</summary>
    [Theory]
    [InlineData(1, "1000", "1000", "1100")]
    [InlineData(2, "1100", "1100", "1110")]
    [InlineData(3, "1100", "1110", "1110")]
    [InlineData(9, "1100", "1110", "1110")]
    public void A_level_opens_its_rings_and_shows_the_next_one_again(int level, string placeable, string marked, string shown)
    {
        Open();
        // Level 0 comes first so that the rings shown afterwards are the work of the second call.
        map.UpdateLayerForLua(0);
        map.UpdateLayerForLua(level);

        // The three strings differ on purpose. At level 3 the column with mark 3 is open but not
        // placeable, and at level 2 it is shown but not open. Mark 0 stays closed at level 9 too.
        Assert.Equal(placeable, Columns(x => map.CheckOpenArray(x, 5) == 1));
        Assert.Equal(marked, Columns(x => map.isOpen(x, 5)));
        Assert.Equal(shown, Columns(x => map.layerComponents[0].GetGridObj(x, 5)!.ActiveSelf));

        static string Columns(Func<int, bool> test) => string.Concat(Enumerable.Range(10, 4).Select(x => test(x) ? 1 : 0));
    }

    [Fact]
    public void Outside_the_map_cells_are_closed_and_writes_change_nothing()
    {
        map.unloadLayers = ["di"];
        Open();
        // Leaving out the tiles of a layer must not close its cells: none is built, yet (5, 5) is
        // open.
        Assert.Equal((0, 1), (map.layerComponents[0].tileObjs.Count, map.CheckOpenArray(5, 5)));

        // this cell lies outside the map; an unchecked index y * Width + x would hit (5, 5)
        map.ResetOpenArray(Width + 5, 4, 1);
        Assert.Equal((false, 0, -1), (map.isOpen(Width + 5, 4), map.CheckOpenArray(Width + 5, 4), map.GetTileValue(Width + 5, 4, "mark")));
        // A key of x * 1000 + y would mix up this cell with (5, 5), as 4 * 1000 + 1005 = 5005.
        map.addGidPosDic(4, 1005, 7, 1);
        Assert.Equal(0, GidAt(5, 5));
        // A coordinate outside the map becomes 0 by itself, and the other one is kept.
        Assert.Equal(new Vector2(0, 3), map.getNewBuildingPos(2, Width, 3));
        Assert.Equal(new Vector2(3, 0), map.getNewBuildingPos(2, 3, Height));
    }

    [Theory]
    [InlineData("nil")]
    [InlineData("rules")]
    public void The_search_for_a_free_place_goes_ring_by_ring_and_avoids_trees_until_they_are_cleared(string overrides)
    {
        Open();
        Do($"BuildManager.Instance:SetLuaScript({overrides})");
        string found = "";
        for (int i = 0; i < 11; i++)
        {
            // Eleven searches cover the start, its ring of eight and two cells of the next ring. A
            // tree is put on each result, so the next search has to go on; within a ring x grows
            // slowest.
            var place = Occupancy.searchForAvailableGrid(5, 5, 1);
            found += $"{place.X}{place.Y} ";
            Occupancy.AddTree(place, i + 1, 1);
        }
        Assert.Equal("55 44 45 46 54 56 64 65 66 33 34 ", found);
        // The open ground is 10 cells wide, so a side of 11 fits nowhere and the search gives back
        // the cell it was asked for.
        Assert.Equal(new Vector2(5, 5), Occupancy.searchForAvailableGrid(5, 5, 11));

        Do("map:removeTreePosDic(5, 5, 0, 1) map:addTreePosDic(5, 5, 0, 40, 1)");
        Assert.Equal(40, Occupancy.gridToTreeId(new(5, 5)));

        Occupancy.Clear();
        Assert.True(Occupancy.isGridAvailable(new(3, 3), 5, true, true));
    }

    [Fact]
    public void The_search_asks_a_script_about_open_ground_only_and_about_the_margin_first()
    {
        Open();
        map.newSearchRange = 2;
        Do("rules.isGridAvailable = function(at, side) log ''(at.x, at.y, side) return side == 2 end");
        // Cell (0, 0) is closed, so the first candidate is (1, 1). The script is asked about the
        // square with one cell of margin around it, from (0, 0) with side 2 + 2 = 4, and after its
        // refusal about the bare square.
        Assert.Equal((new Vector2(1, 1), "0,0,4 1,1,2"), (Occupancy.searchForAvailableGrid(0, 0, 2), Reports()));
    }

    [Fact]
    public void Placing_a_building_clears_what_stands_on_its_base_and_leaves_its_old_cells()
    {
        Open();
        map.addGidPosDic(1, 1, 7, 2);
        map.addGidPosDic(5, 5, 8, 3);
        map.addGidPosDic(6, 6, 7, 2);
        // Building 8 loses all its cells, even (5, 5), which the new square does not touch. The
        // old cells of 7 at (1, 1) remain, so whoever moves a building must free them with
        // removeGidPosDic.
        Assert.Equal((7, 0, 7), (GidAt(1, 1), GidAt(5, 5), GidAt(7, 7)));
    }

    [Fact]
    public void An_object_that_is_replaced_or_removed_gives_back_its_sprite_and_title()
    {
        Open();
        Do("map:SetTitleConfig(nil, log 'title ') map:AddObjLayer(2, 'trees,50,1,0,0.5,prefab/building/buildingtitle2')");
        // The third field must be a number. The bad text raises an error before any layer object
        // is made.
        Do("assert(not pcall(map.AddObjLayer, map, 3, 'rocks,50,x,0,0,nil'))");
        Assert.Null(map.layerParent!.Find("layer_rocks"));
        var layer = map.layerParent.Find("layer_trees")!;

        map.AddObj(9, 2, 1024 + 1, 0, -1, "pine", true);
        // The same id again replaces the object. The place is packed as x * 1024 + y, so this is
        // (2, 3).
        map.AddObj(9, 2, 2 * 1024 + 3, 1, -2, "pine", true);
        var tree = Assert.Single(ChildrenOf(layer));
        Assert.Equal(("2-3(9)", 1, "title 9,2,false"), (tree.Name, tree.ChildCount, Reports()));
        Assert.Same(tree, map.getTreeByPosId(9));
        var sprite = tree.GameObject.GetComponent<SpriteRenderer>()!;
        Assert.Equal(101 + 3 * 4 + 2 * 3, sprite.SortingOrder);

        map.MoveObj(9, 1, 2, 4, 5);
        // The order grows by 4 per y and 3 per x: 50 + 20 + 12 = 82, with the 50 from the layer's
        // text.
        Assert.Equal(50 + 5 * 4 + 4 * 3, sprite.SortingOrder);
        map.RemoveObj(9, 2);
        Assert.Equal((0, 0, null), (layer.ChildCount, tree.ChildCount, map.getTreeByPosId(9)));
    }

    [Fact]
    public void What_a_script_hangs_on_a_tile_does_not_come_back_with_the_next_one()
    {
        Open();
        Build(7, 2, 2, 2);
        var title = BuildBuildingUtil.GetBuildingTitle(7)!.GetComponent<PoolGameObject>()!;
        // The pooled title hangs two levels below the tile. Releasing the tile must take the title
        // out before the flag is destroyed, or the pool would lose its copy.
        Do(
            """
            layer = map.layerComponents[0]
            tile, flag = layer:GetGridObj(5, 5), GameObject.New("flag")
            flag.Transform:SetParent(tile.Transform, false)
            BuildBuildingUtil.GetBuildingTitle(7).Transform:SetParent(flag.Transform, false)
            layer:ReleaseTile(5, 5)
            layer:UpdateTile(5, 5)
            """
        );
        Assert.Equal("true 0", Do("return layer:GetGridObj(5, 5) == tile, tile.Transform.ChildCount"));
        // The flag leaves the tile at once but is destroyed only when a frame has passed.
        Pass(0.1f);
        Assert.Equal("true", Do("return IsNull(flag)"));
        Assert.True(title != null && title.disposed, "a pooled copy goes back to its own pool");
    }

    [Fact]
    public void Overrides_replace_operations_and_get_hit_lists_until_the_map_is_released()
    {
        Do(
            """
            own = BuildMapManager_LuaScript.New()
            own.OnPointerClick = function(_, hits, x) log "click "(hits[0].GameObject.Name, x) end
            own.OnChangePartOfLayer = log "level"
            own.OnisLayerGridAvailable = function(_, x) return x == 2 end
            map:SetLuaScript(own)
            """
        );
        Open();
        PushedInput.Click(ScreenOf(5, 5).AsVector2());
        Pass(0.1f);
        map.UpdateLayerForLua(2);
        Assert.Equal("click BuildMapContent(Clone),-1 level", Reports());
        // The column with mark 2 opens although the script has taken over OnChangePartOfLayer; the
        // script's rule for free cells lets only x = 2 through.
        Assert.Equal((1, true, false), (map.CheckOpenArray(11, 5), map.isGridAvailable(2, 2, 1), map.isGridAvailable(3, 2, 1)));

        Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN);
        Assert.Equal(0, camera.CullingMask);
        Messenger.Broadcast(UIEventType.SHOW_CUR_SCEEN);
        map.Release();
        Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN);
        // After the release the map no longer listens, so the mask keeps all its bits, and the
        // script's rule is gone.
        Assert.Equal((-1, true), (camera.CullingMask, map.isGridAvailable(3, 2, 1)));
        Assert.Same(map.getBuildRoot, new GameObject().AddComponent<BuildMapManager>().getBuildRoot);
    }
}
