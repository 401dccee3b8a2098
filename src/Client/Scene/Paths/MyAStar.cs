/// <summary>
/// A square grid over the ground of a battle scene, centred on the world's origin: it offers roles places to stand, counts who stands
/// where, and answers one path request a step. A path is a stack of texts "x|y", the first step on top. The walk is greedy, and
/// occupied cells do not block it.
/// </summary>
public partial class MyAStar : Component
{
    const int CellsAScaleUnit = 60;
    const float HalfSideAScaleUnit = 6;
    const float RequestPause = 0.01f;
    const int SideCost = 10;
    const int CornerCost = 14;
    const float FarthestBox = 3;

    public static MyAStar? instance;

    /// <summary>The template of a marker; its first child carries the <see cref="Reference"/>.</summary>
    [Authored]
    public GameObject reference;

    /// <summary>The side of a cell.</summary>
    [Authored]
    public float BOSDIS = 0.2f;

    /// <summary>The object that is moved along the path by <see cref="ShowResult"/>.</summary>
    [Authored]
    public Transform? start;

    readonly Queue<pathinfo> waitlist = [];

    /// <summary>The cells that the last search has touched; only they are reset.</summary>
    readonly List<Grid1> gs = [];
    Transform? plane;
    Vector3 origin;
    Grid1[,] grids = new Grid1[0, 0];
    Grid1? _start;
    Grid1? end;
    Stack<string> parentList = [];
    List<Reference> zdbox = [];

    /// <summary>The marker objects, by x and y.</summary>
    public GameObject[,] objs { get; private set; } = new GameObject[0, 0];

    public bool ready { get; private set; }

    /// <summary>The number of cells along x.</summary>
    public int row => grids.GetLength(0);

    /// <summary>The number of cells along z.</summary>
    public int colomn => grids.GetLength(1);

    /// <summary>Queues a path request. The callback runs in a later step, with the path or null.</summary>
    public void pushwaitinfo(Vector3 from, tempbox end, Action<Stack<string>?> call) => waitlist.Enqueue(new(call, from, end));

    /// <summary>
    /// Returns the places around a role, nearest first. The cells under the role count as occupied from now on: see <see cref="zd"/>.
    /// </summary>
    public List<tempbox> showdis(Vector3 position)
    {
        zdbox = [];
        var boxes = new List<tempbox>();
        foreach (var cell in Window(position, -4, 6))
        {
            float distance = Vector3.Distance(PositionOf(cell), position);
            if (distance <= 2 * BOSDIS)
            {
                cell.re.Obstacle++;
                zdbox.Add(cell.re);
            }
            else if (distance <= FarthestBox && cell.type != GridType.End)
                boxes.Add(new tempbox(cell, PositionOf(cell), distance));
        }
        return [.. boxes.OrderBy(box => box.dis)];
    }

    /// <summary>The markers whose counts the last <see cref="showdis"/> raised; the role lowers them when it leaves.</summary>
    public List<Reference> zd => zdbox;

    /// <summary>Returns a cell. Outside the grid, returns null and logs an error.</summary>
    public Grid1? getGrid(int x, int y)
    {
        if (Inside(x, y))
            return grids[x, y];
        LoggerHelper.Error($"no find xy {x} {y}");
        return null;
    }

    public GridType getGridType(int x, int y) => grids[x, y].type;

    public void SetGridType(int x, int y, GridType type) => grids[x, y].type = type;

    public Reference getBox(int x, int y) => grids[x, y].re;

    /// <summary>The first marker within one cell of the position, or null.</summary>
    public Reference? findbox(Vector3 position) =>
        Window(position, -3, 4).FirstOrDefault(cell => Vector3.Distance(PositionOf(cell), position) <= BOSDIS)?.re;

    /// <summary>Returns a path to a place; null when there is no cell at the position, or the start is the target.</summary>
    public Stack<string>? getpath(Vector3 from, tempbox box)
    {
        _start?.type = GridType.Normal;
        end?.type = GridType.Normal;
        _start = findbox(from)?.cell;
        end = _start == null ? null : box.grid;
        end?.type = GridType.End;
        _start?.type = GridType.Start;
        return check();
    }

    /// <summary>
    /// Returns the greedy path for the last start and target: each step goes to the cheapest neighbour that was not reached before.
    /// </summary>
    public Stack<string>? check() => Search(greedy: true);

    /// <summary>For debugging: searches the last request in full, around occupied cells.</summary>
    [Callable]
    public IEnumerator Count()
    {
        yield return Wait.Seconds(0.1f);
        Search(greedy: false);
    }

    /// <summary>For debugging: colours the markers of the last path one by one, from red to green.</summary>
    [Callable]
    public IEnumerator ShowResult()
    {
        yield return Wait.Seconds(0.3f);
        float incrementPer = 1f / parentList.Count;
        for (float alpha = incrementPer; parentList.TryPop(out string? step); alpha += incrementPer)
        {
            int[] xy = Array.ConvertAll(step.Split('|'), int.Parse);
            var cell = grids[xy[0], xy[1]];
            cell.re.GetComponent<Renderer>()?.Material?.Color = new Color(1 - alpha, alpha, 0, 1);
            start?.Position = PositionOf(cell);
            yield return Wait.Seconds(0.3f);
        }
    }

    /// <summary>Builds the grid, sized by the scale of the scene's "Plane" object.</summary>
    public void Init()
    {
        if (plane == null || reference == null)
        {
            LoggerHelper.Error("MyAStar needs an object \"Plane\" and the template of a marker");
            return;
        }
        var scale = plane.LocalScale;
        origin = new Vector3(scale.X, 0, scale.Z) * -HalfSideAScaleUnit;
        grids = new Grid1[(int)(scale.X * CellsAScaleUnit), (int)(scale.Z * CellsAScaleUnit)];
        objs = new GameObject[row, colomn];
        var maps = new GameObject("maps").Transform;
        for (int x = 0; x < row; x++)
        for (int y = 0; y < colomn; y++)
            grids[x, y] = MakeCell(x, y, maps);
        ready = true;
    }

    protected override void OnCreated()
    {
        instance = this;
        plane = GameObject.Find("Plane")?.Transform;
    }

    protected override void OnStart()
    {
        plane ??= GameObject.Find("Plane")?.Transform;
        Init();
        StartTask(AnswerRequests());
    }

    protected override void OnDestroyed()
    {
        if (instance == this)
            instance = null;
    }

    Grid1 MakeCell(int x, int y, Transform parent)
    {
        var copy = GameObject.Instantiate(reference).Transform;
        copy.SetParent(parent, false);
        objs[x, y] = copy.GameObject;
        var marker = copy.GetChild(0).GameObject.GetComponent<Reference>()!;
        marker.x = x;
        marker.y = y;
        marker.cell = new Grid1(x, y, marker);
        copy.Position = PositionOf(marker.cell);
        copy.Rotation = Quaternion.Identity;
        copy.LocalScale = new Vector3(BOSDIS);
        return marker.cell;
    }

    IEnumerator AnswerRequests()
    {
        while (true)
        {
            try
            {
                if (waitlist.TryDequeue(out var request))
                    request.call(getpath(request.start, request.end));
            }
            catch (Exception e)
            {
                LoggerHelper.Error("path request error:" + e);
            }
            yield return Wait.Seconds(RequestPause);
        }
    }

    bool Inside(int x, int y) => (uint)x < row && (uint)y < colomn;

    Vector3 PositionOf(Grid1 cell) => origin + new Vector3(cell.x, 0, cell.y) * BOSDIS;

    /// <summary>The cells at these offsets from the position's own, on both axes.</summary>
    IEnumerable<Grid1> Window(Vector3 position, int first, int last)
    {
        var index = (position - origin) / BOSDIS;
        for (int x = (int)index.X + first; x <= (int)index.X + last; x++)
        for (int y = (int)index.Z + first; y <= (int)index.Z + last; y++)
            if (getGrid(x, y) is { } cell)
                yield return cell;
    }

    /// <param name="greedy">Forgets the open cells at each step, and walks through occupied ones.</param>
    Stack<string>? Search(bool greedy)
    {
        gs.ForEach(cell => cell.clean());
        gs.Clear();
        parentList = [];
        if (_start == null)
            return null;
        _start.inOpen = true;
        gs.Add(_start);
        List<Grid1> openList = [_start];
        while (openList.MinBy(cell => cell.f) is { } current)
        {
            if (current.type == GridType.End)
                return GenerateResult(current);
            if (greedy)
                openList.Clear();
            openList.Remove(current);
            current.inClose = true;
            foreach (var next in Neighbours(current))
                if (!next.inClose && (greedy || next.type != GridType.Obstacle))
                    Reach(next, current, openList);
        }
        Log.Info("Can not Find");
        return null;
    }

    IEnumerable<Grid1> Neighbours(Grid1 cell)
    {
        for (int x = cell.x - 1; x <= cell.x + 1; x++)
        for (int y = cell.y - 1; y <= cell.y + 1; y++)
            if (Inside(x, y) && grids[x, y] != cell)
                yield return grids[x, y];
    }

    void Reach(Grid1 next, Grid1 from, List<Grid1> openList)
    {
        int cost = from.g + (next.x == from.x || next.y == from.y ? SideCost : CornerCost);
        if (next.g == 0 || cost < next.g)
        {
            next.g = cost;
            next.parent = from;
        }
        next.h = Manhattan(next.x, next.y);
        next.f = next.g + next.h;
        if (next.inOpen)
            return;
        next.inOpen = true;
        openList.Add(next);
        gs.Add(next);
    }

    int Manhattan(int x, int y) => Math.Max(Math.Abs(end!.x - x), Math.Abs(end.y - y)) * SideCost;

    Stack<string> GenerateResult(Grid1 target)
    {
        for (var cell = target; cell.parent != null; cell = cell.parent)
            parentList.Push($"{cell.x}|{cell.y}");
        return parentList;
    }

    readonly record struct pathinfo(Action<Stack<string>?> call, Vector3 start, tempbox end);
}
