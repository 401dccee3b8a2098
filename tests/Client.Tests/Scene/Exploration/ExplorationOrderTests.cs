/*
 * Plays random orders against a real map while keeping a small model of what each unit should end
 * up doing. Each of six rounds sends a burst of orders through Order, which also updates the
 * expectations in units, and then Settle lets the walks finish and compares map, answers and
 * loaded models with them. Orders go through Lua, where a table counts the answers by order
 * number. Map, orders and pauses are all drawn from Rng after it is seeded, so a failing seed can
 * be run again.
 */
using System.Numerics;
using Engine;
using rpg;
using Xunit;

namespace Client.Tests.Scene;

/// <summary>
/// Seeded random orders to several units, on maps of many sizes: who stands where at the end, who hears of it, and which models are left.
/// </summary>
public sealed class ExplorationOrderTests : ExplorationTest
{
    const int Player = 1;
    static readonly string[] mounts = ["", "pony", "mule"];

    /// <summary>What a unit was told last.</summary>
    sealed class Known
    {
        public string mount = "";

        /// <summary>The cell that the unit was sent to; null when it was placed or stopped since.</summary>
        public (int X, int Y)? target;

        /// <summary>The number of the order that sent it there; 0 for a tap, which has no answer.</summary>
        public int order;
    }

    /// <summary>
    /// Holds only the units that should be on the map now, by id; a removed id may be added again
    /// later with a new entry.
    /// </summary>
    readonly Dictionary<int, Known> units = [];
    /// <summary>
    /// Indexed by y first and then by x.
    /// </summary>
    string[] rows = [];
    /// <summary>
    /// Never reset between rounds, so each callback has its own number. It is raised before use and
    /// starts at 1, which keeps 0 free for taps.
    /// </summary>
    int orders;

    public static IEnumerable<TheoryDataRow<int>> Seeds => Enumerable.Range(0, 8).Select(seed => new TheoryDataRow<int>(seed));

    [Theory]
    [MemberData(nameof(Seeds))]
    public void Units_end_where_the_last_order_sent_them_and_each_order_answers_once(int seed)
    {
        Rng.Seed(seed);
        rows = [.. RandomRows(Rng.Range(2, 14), Rng.Range(1, 9))];
        Open(string.Join(' ', rows));
        Do(
            """
            answers = {}
            function answer(order) return function(ok) assert(ok == true) answers[order] = (answers[order] or 0) + 1 end end
            all = {}
            """
        );
        for (int round = 0; round < 6; round++)
        {
            for (int i = Rng.Range(1, 12); i > 0; i--)
            {
                Order(Rng.Range(Player, 4));
                // In about one case of three no time passes, so the next order meets a unit whose
                // last one has hardly begun.
                if (Rng.Range(0, 3) > 0)
                    Pass(Rng.Range(0.02f, 0.9f), Rng.Range(0.01f, 0.1f));
            }
            Settle();
        }
        foreach (int id in units.Keys)
            Do($"map:RemoveObjUnit({id})");
        Pass(0.1f);
        FinishLoads();
        // Once every unit is removed and the open loads have ended, a model still in use would be
        // one that nobody gave back.
        Assert.Equal("", ModelsInUse());
    }

    static IEnumerable<string> RandomRows(int width, int height)
    {
        // The first column stays free, so each row has a walkable cell and all rows are joined;
        // any other cell is blocked with a chance of one in five.
        for (int y = 0; y < height; y++)
            yield return string.Concat(Enumerable.Range(0, width).Select(x => x > 0 && Rng.Range(0, 5) == 0 ? '#' : '.'));
    }

    (int X, int Y) AnyCell() => (Rng.Range(0, rows[0].Length), Rng.Range(0, rows.Length));

    bool IsFree(int x, int y) => y >= 0 && y < rows.Length && x >= 0 && x < rows[0].Length && rows[y][x] == '.';

    void Order(int id)
    {
        // The cell may be blocked. New units and walks get it as it is, while placing and tapping
        // are guarded by IsFree.
        var (x, y) = AnyCell();
        if (!units.TryGetValue(id, out var unit))
        {
            string mount = mounts[Rng.Range(0, 3)];
            // The hero id depends on whether the id is even, and Settle expects the model by the
            // same rule: 1 and 3 are archers, 2 is the lord.
            Do(
                $"all[{id}] = map:AddObjUnit({id}, {(id == Player ? 1 : 2)}, {x}, {y}, {Rng.Range(1, 5)}, {{ heroid = {1 + id % 2}, horseid = '{mount}' }})"
            );
            units[id] = new Known { mount = mount };
            return;
        }
        // The numbers 7 to 10, and 2, 5 and 6 when their guard fails, fall through to the default,
        // so walks are the most frequent order.
        switch (Rng.Range(0, 11))
        {
            case 0:
                Do($"map:RemoveObjUnit({id})");
                units.Remove(id);
                break;
            case 1:
                Do($"all[{id}]:StopWalking()");
                // The broken-off order is no longer required to answer, but Settle still checks
                // that it has not answered twice.
                unit.target = null;
                break;
            case 2 when IsFree(x, y):
                Do($"map:SetRolePos(all[{id}], {x}, {y})");
                unit.target = null;
                break;
            // A change of mount leaves the target alone, so a walk in progress must still reach
            // its end. An empty name means no mount.
            case 3:
                unit.mount = mounts[Rng.Range(0, 3)];
                Do($"all[{id}]:ChangeSkin {{ horseid = '{unit.mount}' }}");
                break;
            case 4:
                // Nothing is noted here, because a hidden model still counts as in use.
                Do($"all[{id}]:ShowModel({(Rng.Range(0, 2) == 0 ? "true" : "false")})");
                break;
            case 5 when id == Player && IsFree(x, y):
                Tap(x, y);
                (unit.target, unit.order) = ((x, y), 0);
                break;
            case 6 when id == Player && Unit(id).walking:
                (unit.target, unit.order) = ((x, y), ++orders);
                Do($"map:MainUnitToNode {{ gridx = {x}, gridy = {y}, callback = answer({orders}) }}");
                break;
            default:
                // one who was stopped on the way counts as being in the next cell already, and is not sent there
                if (!Unit(id).walking && (Unit(id).GridX, Unit(id).GridY) == (x, y))
                    break;
                (unit.target, unit.order) = ((x, y), ++orders);
                Do($"map:MoveUnitFunc({id}, {x}, {y}, answer({orders}))");
                break;
        }
    }

    /// <summary>Lets all walks end, and checks what must be true then.</summary>
    void Settle()
    {
        // Sixty seconds have to outlast the longest walk, since a unit that is still walking fails
        // below.
        Pass(60, 0.05f);
        FinishLoads();
        // The script returns the first order that was answered more than once, or an empty text.
        Assert.Equal("", Do("for order, times in pairs(answers) do if times > 1 then return order end end return ''"));
        foreach (var (id, known) in units)
        {
            var unit = Unit(id);
            // The cell is taken from where the unit really stands and not from its own GridX and
            // GridY.
            var cell = map.checkInMapNode(unit.Transform.LocalPosition.AsVector2());
            Assert.False(unit.walking, $"unit {id} still walks");
            Assert.True(cell is { can: true }, $"unit {id} stands on {cell}");
            if (known.target is not { } target)
                continue;
            // The order number is on both sides only so that a failure names it. The answer is due
            // even when the target can't be reached.
            if (known.order > 0)
                Assert.Equal((known.order, "1"), (known.order, Do($"return answers[{known.order}]")));
            // For a blocked or cut-off target the end cell is left open; the check above still
            // demands a walkable one.
            if (Reachable(cell.gridX, cell.gridY).Contains(target))
                Assert.Equal(target, (cell.gridX, cell.gridY));
        }
        string[] models =
        [
            .. units.Keys.Select(id => id % 2 == 0 ? "role/lord" : "role/archer"),
            .. units.Values.Where(unit => unit.mount != "").Select(unit => "horse/" + unit.mount),
        ];
        Assert.Equal(string.Join(' ', models.Order()), ModelsInUse());
    }

    /// <summary>
    /// Single throws when no unit or more than one has the id, so a leftover from a removed unit is
    /// noticed too.
    /// </summary>
    RpgRoleUnit Unit(int id) => map.RoleLayer.GameObject.GetComponentsInChildren<RpgRoleUnit>().Single(unit => unit.id == id);

    /// <summary>Returns the cells that can be walked to; no corner may be cut.</summary>
    HashSet<(int X, int Y)> Reachable(int fromX, int fromY)
    {
        HashSet<(int X, int Y)> found = [(fromX, fromY)];
        var open = new Queue<(int X, int Y)>(found);
        while (open.TryDequeue(out var cell))
            foreach (int dx in new[] { -1, 0, 1 })
            foreach (int dy in new[] { -1, 0, 1 })
            {
                var (x, y) = (cell.X + dx, cell.Y + dy);
                // A diagonal step also needs both cells beside it: from (0, 0) to (1, 1), the
                // cells (1, 0) and (0, 1) must be free. For a straight step these tests fall on
                // the current and the new cell. Add comes last and refuses known cells, so a cell
                // is queued once and the search ends.
                if (IsFree(x, y) && IsFree(x, cell.Y) && IsFree(cell.X, y) && found.Add((x, y)))
                    open.Enqueue((x, y));
            }
        return found;
    }
}
