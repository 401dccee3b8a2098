/*
 * Checks how buildings are tapped, dragged, newly placed and swapped, and that their cells stay
 * right throughout. The map does not move a building's cells alone: its callbacks tell a script,
 * and Keeper plays that script by lifting the selected building off its cells and putting it back
 * when the selection ends. The tests therefore run Keeper before anything is swapped, and a tap
 * elsewhere ends the selection before cells are compared. The last test repeats random actions and
 * compares the map with PlainTown, a model that shares no state with it.
 */
using System.Numerics;
using Engine;
using kq.city;
using Xunit;

namespace Client.Tests.City;

public class TownPlacingTests : TownTest
{
    /// <summary>
    /// A script that keeps the town: it lifts the selected building off its cells and puts it down when the selection ends.
    /// </summary>
    const string Keeper = """
        town = {}
        function put(gid, kind, x, y) town[gid] = { x = x, y = y, kind = kind } map:addGidPosDic(x, y, gid, kind) end
        function moveTo(gid, x, y) town[gid].x, town[gid].y = x, y map:changeSelectVector(gid, x, y) end
        map:SetClickCallback(function(x, y, gid, kind, click)
          if click == 0 and gid ~= 666666 then
            town[gid] = { x = x, y = y, kind = kind }
            map:removeGidPosDic(x, y, gid, kind)
          elseif click == 1 and town[gid] then
            put(gid, kind, x, y)
          end
        end)
        map:SetDragEndCallback(function(x, y, gid) if gid ~= 666666 then moveTo(gid, x, y) end end)
        map:SetPushTempCallback(function(gid, kind, x, y)
          put(gid, kind, x, y)
          BuildBuildingUtil.MoveBuilding(gid, kind, x * 1024 + y, map:GetBuildingCenterPos(x, y, kind), 0)
          moveTo(map:GetSelectGid(), map.tempGrid.x, map.tempGrid.y)
        end)
        map:SetCanBuildCallback(function(fits) canBuild = fits == 1 end)
        """;

    public TownPlacingTests() => Open();

    /// <summary>
    /// Building 7 stands on (2, 2), building 8 on (6, 2), tree 5 on (2, 7) and tree 6 in the closed ring. Only the last tap counts.
    /// </summary>
    [Theory]
    [InlineData("3,3", "2,2,7,2,0 0,0,0,0,4,2,2")]
    [InlineData("3,3 7,4", "-1,-1,7,2,1,6,2 6,2,8,3,0")]
    [InlineData("3,3 2,2", "0,0,7,2,5,0,0")]
    [InlineData("3,3 9,9", "-1,-1,7,2,1,9,9")]
    [InlineData("3,8", "2,7,5,5,2,3,8")]
    [InlineData("3,3 3,8", "-1,-1,7,2,1,3,8 2,7,5,5,2,3,8")]
    [InlineData("3,8 9,9", "0,0,0,0,3,9,9")]
    [InlineData("3,8 3,3 9,9", "-1,-1,7,2,1,9,9 0,0,0,0,3,9,9")]
    [InlineData("11,5", "0,0,0,0,4,11,5")]
    public void Taps_are_reported_in_their_order(string taps, string reports)
    {
        // The fifth value of a report tells what happened: 0 a building is selected, 1 its
        // selection ends, 5 it is tapped again, 2 a tree is tapped, 3 the ground after a tree. A 4
        // comes when nothing was selected before, also behind the 0 of a first building. Tree 6
        // counts as plain ground because its ring is closed.
        map.addGidPosDic(2, 2, 7, 2);
        map.addGidPosDic(6, 2, 8, 3);
        map.addTreePosDic(2, 7, 0, 5, 2);
        map.addTreePosDic(11, 5, 0, 6, 1);
        Do("map:SetClickCallback(log '')");
        foreach (string[] cell in taps.Split(' ').Select(tap => tap.Split(',')))
        {
            // Throws away what the earlier taps reported.
            Reports();
            Tap(int.Parse(cell[0]), int.Parse(cell[1]));
        }
        Assert.Equal(reports, Reports());
    }

    [Fact]
    public void A_failing_click_function_does_not_leave_the_selection_half_made()
    {
        ExpectError("no such panel");
        map.addGidPosDic(2, 2, 7, 2);
        Do("map:SetClickCallback(function() error 'no such panel' end)");
        Tap(3, 3);
        // The error comes from the middle of the selection; the cells must still be claimed for
        // building 7 and its base remembered.
        Assert.Equal((2, 7), (map.lastClickGridX, Occupancy.gridToBuildingGidForNew(new(3, 3))));
    }

    [Fact]
    public void A_click_function_that_tears_the_city_down_leaves_no_cell_claimed()
    {
        map.addGidPosDic(2, 2, 7, 2);
        // The town is emptied while the tap is still being handled. Whatever the map does after
        // the callback must not claim cells for a building that is gone.
        Do("map:SetClickCallback(function() BuildBuildingUtil.Clear() end)");
        Tap(3, 3);
        Assert.True(Occupancy.isGridAvailable(new(2, 2), 2, isNew: true, isTemp: true));
    }

    [Fact]
    public void An_object_over_the_map_takes_the_tap_from_the_ground()
    {
        Do(
            """
            local function named(event) return function(object) log(event)(object.Name) end end
            map:SetDownGameobjectCallback(named "down ")
            map:SetUpGameobjectCallback(named "up ")
            map:SetClickGameobjectCallback(named "tap ")
            map:SetClickCallback(log "ground ")
            """
        );
        PushedInput.Click(ScreenOf(5, 5).AsVector2());
        Pass(0.2f);
        // For the bare map only the release names an object; the tap itself goes to the ground
        // function.
        Assert.Equal("up BuildMapContent(Clone) ground 0,0,0,0,4,5,5", Reports());

        Child(map.root, "icon", 0, map.Grid.CentreOf(5, 5).Y).GameObject.AddComponent<BoxCollider>().Size = new(1, 1, 4);
        PushedInput.Click(ScreenOf(5, 5).AsVector2());
        Pass(0.2f);
        Assert.Equal("down icon up icon tap icon", Reports());
    }

    /// <summary>On (5, 5) the building fits, on (6, 2) it does not.</summary>
    [Theory]
    [InlineData(5, 5, "drop 4,4,7,2")]
    [InlineData(6, 2, "")]
    public void A_second_finger_drops_the_building_and_then_zooms(int x, int y, string reports)
    {
        map.addGidPosDic(2, 2, 7, 2);
        map.addGidPosDic(6, 2, 8, 2);
        Do("map:SetDragEndCallback(log 'drop ')");
        Tap(2, 2);
        // The tap has selected building 7, so this finger can carry it. The drag counts from (3,
        // 3), where the finger first moved: going on to (5, 5) shifts the base from (2, 2) to (4,
        // 4). Going to (6, 2) shifts it to (5, 1), whose square covers a cell of building 8, so
        // nothing is dropped.
        Touch(0, 2, 2, TouchPhase.Began);
        Touch(0, 3, 3, TouchPhase.Moved);
        Touch(0, x, y, TouchPhase.Moved);
        Touch(1, 9, 9, TouchPhase.Began);
        Assert.Equal(reports, Reports());
        // The second finger closes in on the first, and this pinch must change the size although a
        // building was in the hand a moment ago.
        for (int cell = 9; cell > 6; cell--)
            Touch(1, cell, cell, TouchPhase.Moved);
        Assert.NotEqual(5, camera.OrthographicSize);

        void Touch(int finger, int toX, int toY, TouchPhase phase)
        {
            PushedInput.Finger(finger, ScreenOf(toX, toY).AsVector2(), phase);
            Pass(0.05f);
        }
    }

    [Fact]
    public void The_wheel_turns_the_town_again_once_the_pointer_has_left_a_building_where_it_does_not_fit()
    {
        map.addGidPosDic(2, 2, 7, 2);
        map.addGidPosDic(6, 2, 8, 2);
        Tap(2, 2);
        map.OnPointerDragBegin(ScreenOf(2, 2));
        map.OnPointerDrag(ScreenOf(6, 2));
        Assert.False(Zooms());
        map.OnPointerDragEnd(ScreenOf(6, 2));
        map.stopCameraDrag = true; // a script that wants the town to stand still
        Assert.False(Zooms());
        // The end of a drag gives the wheel back even when no drag is under way, and it also lifts
        // a stop that a script has set.
        map.OnPointerDragEnd(ScreenOf(6, 2));
        Assert.True(Zooms());

        // Turns the wheel one notch over the ground and tells whether the size has changed.
        bool Zooms()
        {
            float before = camera.OrthographicSize;
            PushedInput.Move(ScreenOf(5, 5).AsVector2());
            PushedInput.Scroll(1);
            Pass(0.1f);
            return camera.OrthographicSize != before;
        }
    }

    [Theory]
    [InlineData("map:CancleBuildingCreate()")]
    [InlineData("map:addGidPosDic(9, 9, 7, 2) map:SelectCreatingBuilding(9, 9)")]
    public void A_new_building_shows_where_it_fits_and_its_end_gives_the_pointer_back(string end)
    {
        Do("map:SetCanBuildCallback(log 'fits ') map:SetDragEndCallback(log 'drop ')");
        // The result is not needed: the call leaves the place in newBuildingPos, where
        // CreateNewBuilding picks it up.
        map.getNewBuildingPos(2, 9, 9);
        map.CreateNewBuilding(2);
        Assert.Equal(("10-10 10-9 9-10 9-9", ""), (Shown("grids"), Shown("red")));

        map.OnPointerDragBegin(ScreenOf(9, 9));
        map.OnPointerDrag(ScreenOf(15, 9));
        map.OnPointerDragEnd(ScreenOf(15, 9));
        Assert.Equal(("", "15-10 15-9"), (Shown("grids"), Shown("red")));
        // Where the building does not fit, the report still names (9, 9), the last place where it
        // did. The drop of a new building is reported all the same, under the gid 666666.
        Assert.Equal("fits 1,9,9 fits 0,9,9 drop 0,0,666666,2", Reports());
        // The camera stays held after the drop, because a new building remains in the hand until
        // it is confirmed or cancelled.
        Assert.True(map.stopCameraDrag);

        Do(end);
        Assert.False(map.stopCameraDrag);
    }

    [Theory]
    [InlineData(9, 9)]
    [InlineData(8, 2)]
    public void A_swap_preview_that_the_pointer_leaves_puts_the_building_back_with_its_cells(int x, int y)
    {
        // Building 9 has side 1. In the second case the pointer rests on it for longer than a swap
        // needs, but the sides differ, so no new swap is offered and the old one must still be
        // taken back.
        Build(9, 1, 8, 2);
        OfferSwap();
        map.OnPointerDrag(ScreenOf(x, y));
        Pass(1);
        map.OnPointerDragEnd(ScreenOf(x, y));

        var other = BuildBuildingUtil.GetBuilding(8)!;
        Assert.Equal((true, "Building_8_(6-2)", false), (other.ActiveSelf, other.Name, map.tempTrans.GameObject.ActiveSelf));
        Assert.Equal((8, 8, 0), (GidAt(6, 2), GidAt(7, 3), Occupancy.gridToBuildingGidForTemp(new(2, 2))));
    }

    [Fact]
    public void A_script_can_carry_a_swap_out_inside_the_report_of_the_drop()
    {
        OfferSwap();
        map.OnPointerDragEnd(ScreenOf(6, 2));
        // Ends the selection, upon which Keeper writes the cells of building 7.
        Tap(9, 9);

        var other = BuildBuildingUtil.GetBuilding(8)!;
        Assert.Equal((true, "Building_8_(2-2)"), (other.ActiveSelf, other.Name));
        Assert.Equal((8, 8, 7, 7), (GidAt(2, 2), GidAt(3, 3), GidAt(6, 2), GidAt(7, 3)));
    }

    [Fact]
    public void A_building_that_is_dragged_on_without_a_new_tap_swaps_from_where_it_was_dropped()
    {
        Do(Keeper);
        Build(7, 2, 2, 2);
        Build(8, 2, 6, 2);
        Tap(2, 2);
        Drag(2, 2, 9, 9);
        // The swap must send building 8 to (9, 9), where 7 was last dropped, and not to (2, 2),
        // where the tap found it.
        Drag(9, 9, 6, 2);
        Tap(2, 9);
        Assert.Equal((7, 8, 0), (GidAt(6, 2), GidAt(9, 9), GidAt(2, 2)));

        void Drag(int fromX, int fromY, int x, int y)
        {
            map.OnPointerDragBegin(ScreenOf(fromX, fromY));
            map.OnPointerDrag(ScreenOf(x, y));
            // Longer than the half second of rest after which a swap is offered.
            Pass(0.6f);
            map.OnPointerDragEnd(ScreenOf(x, y));
        }
    }

    [Fact]
    public void Random_placings_moves_swaps_and_removals_claim_each_cell_once_and_leave_none_claimed()
    {
        Do(Keeper);
        // The fixed seed makes a failing step come back on the next run.
        var random = new Random(27);
        var town = new PlainTown();
        int swaps = 0;
        for (int step = 1; step <= 10_000; step++)
        {
            int gid = town.Any(random);
            // Two of eight actions place a building. One removes, but only while more than eight
            // stand; otherwise it drags like the rest, so the town stays crowded enough for swaps.
            int action = gid == 0 ? 0 : random.Next(8);
            if (action < 2)
                PlaceNew(town, step, random.Next(1, 4), RandomCell(random));
            else if (action == 2 && town.Count > 8)
                Remove(town, gid);
            else if (DragAround(town, gid, random))
                swaps++;
            // Ends whatever selection is left. Until then cells may be lifted or claimed for the
            // time being, and the comparison would fail.
            map.OnPointerClick(default, null, 0, 0);
            AssertSameCells(town, step);
            // only a frame sweeps up the fades that were killed
            if (step % 100 == 0)
                World.Step(0.01f);
        }
        // Guards the test itself: without enough swaps the comparison would prove little.
        Assert.True(swaps > 1000, $"only {swaps} swaps");
    }

    /// <summary>
    /// Covers 0 to 11, one cell beyond the open ground on both sides, so places that do not fit
    /// come up too.
    /// </summary>
    static Cell RandomCell(Random random) => new(random.Next(0, 12), random.Next(0, 12));

    void PlaceNew(PlainTown town, int gid, int side, Cell at)
    {
        map.newBuildingPos = at.Position;
        map.CreateNewBuilding(side);
        bool fits = town.Fits(at, side);
        Assert.Equal(fits ? "true" : "false", Do("return canBuild"));
        // Claiming and freeing under this gid must leave the buildings alone even where the square
        // overlaps them, as the model is not changed here.
        map.addGidPosDic(at.X, at.Y, New, side);
        map.removeGidPosDic(at.X, at.Y, New, side);
        if (!fits)
        {
            map.CancleBuildingCreate();
            return;
        }
        // The cells must carry the real gid before SelectCreatingBuilding looks for the building
        // there.
        map.addGidPosDic(at.X, at.Y, gid, side);
        map.SelectCreatingBuilding(at.X, at.Y);
        town[gid] = (at, side);
    }

    void Remove(PlainTown town, int gid)
    {
        map.removeGidPosDic(town[gid].Base.X, town[gid].Base.Y, gid, town[gid].Side);
        town.Remove(gid);
    }

    /// <summary>
    /// Grabs a building at its base and rests on a few cells; then drops it, or a script ends the selection. Returns whether it swapped.
    /// </summary>
    bool DragAround(PlainTown town, int gid, Random random)
    {
        var (own, side) = town[gid];
        // The dragged building leaves the model first, so it cannot stand in its own way in the
        // checks below.
        town.Remove(gid);
        Tap(own.X, own.Y);
        map.OnPointerDragBegin(ScreenOf(own.X, own.Y));
        var lastFitting = own;
        var at = own;
        int displaced = 0;
        for (int stops = random.Next(1, 4); stops > 0; stops--)
        {
            // Half of the stops aim at the base of another building, as random cells alone would
            // seldom offer a swap.
            at = town.Count > 0 && random.Next(2) == 0 ? town[town.Any(random)].Base : RandomCell(random);
            map.OnPointerDrag(ScreenOf(at.X, at.Y));
            // Passes the half second of rest on the timers alone, which spares thousands of
            // frames.
            clock.Advance(510);
            TimerManager2.Tick();
            // A swap is offered by the building under the base of the dragged one, if the sides
            // match and the square is free once that building has gone to the start of the drag.
            // Moving off it withdraws the offer. Moving within it keeps the offer.
            int under = town.GidAt(at);
            if (under != displaced)
                displaced = 0;
            if (under != 0 && town[under].Side == side && town.With(under, own).IsFree(at, side))
                displaced = under;
            if (town.Fits(at, side))
                lastFitting = at;
        }
        bool drops = random.Next(5) > 0;
        if (drops)
            map.OnPointerDragEnd(ScreenOf(at.X, at.Y));
        if (drops && displaced != 0)
        {
            var freed = town[displaced].Base;
            town[displaced] = (own, side);
            // After an offer the pointer may have gone on to a cell where the building does not
            // fit. With side 2 and the other on (9, 9), a drop on (10, 10) would reach 12, past
            // the limit of 11, so the building takes the freed base (9, 9).
            lastFitting = town.Fits(at, side) ? at : freed;
        }
        town[gid] = (lastFitting, side);
        // Without a drop an offered swap lapses: the other building keeps its place and the
        // dragged one goes to its last fitting cell.
        return drops && displaced != 0;
    }

    /// <summary>
    /// Compares every cell with the model and demands that neither temporary claim is left. Gids
    /// are positive, so the sum is 0 only when both are.
    /// </summary>
    static void AssertSameCells(PlainTown town, int step)
    {
        int[,] expected = town.Cells();
        for (int x = 0; x < Width; x++)
        for (int y = 0; y < Height; y++)
            if (
                GidAt(x, y) != expected[x, y]
                || Occupancy.gridToBuildingGidForNew(new(x, y)) + Occupancy.gridToBuildingGidForTemp(new(x, y)) != 0
            )
                Assert.Fail($"step {step}: cell {x},{y} holds {GidAt(x, y)} or a temporary claim, instead of {expected[x, y]}");
    }

    /// <summary>Drags building 7 from (2, 2) until it rests on building 8 on (6, 2).</summary>
    void OfferSwap()
    {
        Do(Keeper);
        Build(7, 2, 2, 2);
        Build(8, 2, 6, 2);
        Tap(2, 2);
        map.OnPointerDragBegin(ScreenOf(2, 2));
        map.OnPointerDrag(ScreenOf(6, 2));
        // Brackets the delay: nothing is offered after 0.45 seconds, and the offer stands after
        // 0.55.
        Pass(0.45f);
        Assert.Equal((0, ""), (map.tempBuilding.gid, Shown("grids")));
        Pass(0.1f);
        Assert.Equal((8, "6-2 6-3 7-2 7-3"), (map.tempBuilding.gid, Shown("grids")));
        Assert.False(BuildBuildingUtil.GetBuilding(8)!.ActiveSelf);
        // The preview shows building 8 where it would go, on the square that 7 came from.
        AssertNear(map.GetBuildingCenterPos(2, 2, 2), map.tempTrans.Find("building")!.Position);
    }

    /// <summary>
    /// Sorts the names as text, so 10-9 comes before 9-9 and the order in the scene does not
    /// matter.
    /// </summary>
    string Shown(string layer) =>
        string.Join(
            ' ',
            ChildrenOf(map.layerParent!.Find("layer_" + layer)!)
                .Where(cell => cell.GameObject.ActiveInHierarchy)
                .Select(cell => cell.Name)
                .Order()
        );

    /// <summary>A plain model of the town, kept without the map's help, to compare the map with.</summary>
    sealed class PlainTown : Dictionary<int, (Cell Base, int Side)>
    {
        /// <summary>
        /// Gives 0 for an empty town, which makes the caller place a building.
        /// </summary>
        public int Any(Random random) => Count == 0 ? 0 : Keys.ElementAt(random.Next(Count));

        public int GidAt(Cell cell)
        {
            foreach (var (gid, (at, side)) in this)
                if (cell.X >= at.X && cell.X < at.X + side && cell.Y >= at.Y && cell.Y < at.Y + side)
                    return gid;
            return 0;
        }

        public bool IsFree(Cell at, int side) => at.AllOfSquare(side, (x, y) => GidAt(new(x, y)) == 0);

        /// <summary>
        /// The open ground runs from 1 to 10 both ways, so a side of 2 fits up to base 9.
        /// </summary>
        public bool Fits(Cell at, int side) => at.X >= 1 && at.Y >= 1 && at.X + side <= 11 && at.Y + side <= 11 && IsFree(at, side);

        /// <summary>
        /// Works on a copy, so asking what a swap would do leaves the model as it is.
        /// </summary>
        public PlainTown With(int moved, Cell to)
        {
            var copy = new PlainTown();
            foreach (var (gid, place) in this)
                copy[gid] = gid == moved ? (to, place.Side) : place;
            return copy;
        }

        public int[,] Cells()
        {
            int[,] cells = new int[Width, Height];
            foreach (var (gid, (at, side)) in this)
                for (int x = at.X; x < at.X + side; x++)
                for (int y = at.Y; y < at.Y + side; y++)
                    cells[x, y] = cells[x, y] == 0 ? gid : -1;
            return cells;
        }
    }
}
