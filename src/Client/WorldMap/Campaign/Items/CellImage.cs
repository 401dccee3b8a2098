using Common;

/// <summary>A territory of the campaign map: hexagons of one colour with a border, which can vanish or change colour one by one.</summary>
public partial class CellImage : Graphic, IPointerClickHandler
{
    const int HexCorners = 6;
    static readonly Vector2 uv0 = new(0, 1);

    /// <summary>The corners that are drawn: six per cell, cell after cell.</summary>
    [Authored]
    public List<Vector3> points = [];

    [Authored]
    public List<RangePoint> rangePoints = [];

    /// <summary>The corners from which <see cref="LoadAllIdxPoints"/> fills <see cref="points"/>.</summary>
    [Authored]
    public List<cPoint> cellPoints = [];

    [Authored]
    public int TriangleCount;
    public Action<CellImage>? onClick;

    /// <summary>How many of the points each cell has.</summary>
    readonly List<int> recordIdxList = [];
    readonly SortedDictionary<int, List<RangePoint>> rpIdxDic = [];
    bool isInitPoints;
    bool isInitRanges;

    /// <summary>The colour change that is under way: the points before the index UpTo have the new colour.</summary>
    (Color From, Color To, int UpTo)? change;

    /// <summary>Whether the next mesh is measured for <see cref="size"/>.</summary>
    bool isChange;

    /// <summary>The measured size of the mesh, applied in the next update: a rectangle may not change while its mesh is built.</summary>
    Vector2? size;

    TaskHandle? vanishing;

    public int PointCount => points.Count;

    internal bool IsVanishing => vanishing is { Running: true };

    /// <summary>Builds the border, once.</summary>
    public void DrawRange(Color inner, Color outer)
    {
        if (isInitRanges || rangePoints.Count == 0)
            return;
        isInitRanges = true;
        rpIdxDic.Clear();
        foreach (RangePoint strip in rangePoints)
            AddStrip(strip, inner, outer);
        Redraw();
    }

    /// <summary>Builds the cells, once.</summary>
    public void LoadAllIdxPoints()
    {
        if (isInitPoints)
            return;
        isInitPoints = true;
        change = null;
        if (cellPoints.Count > 0)
        {
            points = cellPoints.ConvertAll(corner => corner.pos);
            recordIdxList.Clear();
            for (int i = 0; i < cellPoints.Count; i++)
            {
                if (i == 0 || cellPoints[i].param != cellPoints[i - 1].param)
                    recordIdxList.Add(0);
                recordIdxList[^1]++;
            }
        }
        if (rpIdxDic.Count > 0)
            rangePoints = [.. rpIdxDic.Values.SelectMany(strips => strips)];
        Redraw();
    }

    /// <summary>Gives all cells this colour now. A change of colour that is under way ends, or it would paint over them.</summary>
    public void Fill(Color color)
    {
        if (change != null)
            StopEffects();
        Color = color;
    }

    /// <summary>Lets a cell vanish each interval, for good; the border goes with the last cell.</summary>
    public void PointEffect(float interval, Action<int>? onStep, Action? onComplete)
    {
        LoadAllIdxPoints();
        StopEffects();
        if (IsActive)
            vanishing = StartTask(Vanish(interval, onStep, onComplete));
    }

    /// <summary>Gives one more cell the new colour each interval.</summary>
    public void PlayChangeColorEffect(float interval, Color from, Color to)
    {
        LoadAllIdxPoints();
        StopEffects();
        change = (from, to, 0);
        if (IsActive)
            StartTask(Recolor(interval, from, to));
        else
            EndColorChange();
    }

    public void Redraw()
    {
        isChange = true;
        MarkVerticesDirty();
    }

    public void OnPointerClick(PointerEventData e)
    {
        onClick?.Invoke(this);
        LoggerHelper.Debug("点到了 ： " + Name);
    }

    protected override void OnStart() => RaycastTarget = false;

    protected override void OnUpdate()
    {
        if (size is { } measured)
            Rect.SizeDelta = measured;
        size = null;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        StopEffects();
    }

    protected override void PopulateMesh(UiMesh mesh)
    {
        if (points.Count < 2)
            return;
        Vector3 reach = Vector3.Zero;
        for (int i = 0; i < points.Count; i++)
        {
            mesh.AddVertex(points[i], ColorAt(i), uv0);
            reach = Vector3.Max(reach, Vector3.Abs(points[i]));
        }
        for (int first = 0; first + HexCorners <= points.Count; first += HexCorners)
        for (int corner = 1; corner < HexCorners - 1; corner++)
            mesh.AddTriangle(first, first + corner, first + corner + 1);
        foreach (RangePoint strip in rangePoints)
            strip.AddTo(mesh);
        if (isChange)
            size = 2 * new Vector2(reach.X, reach.Y);
        isChange = false;
    }

    Color ColorAt(int point) =>
        change is not var (from, to, upTo) ? Color
        : point < upTo ? to
        : from;

    void AddStrip(RangePoint strip, Color inner, Color outer)
    {
        strip.Build(inner, outer);
        if (!rpIdxDic.TryGetValue(strip.param, out var strips))
            rpIdxDic[strip.param] = strips = [];
        strips.Add(strip);
    }

    IEnumerator Vanish(float interval, Action<int>? onStep, Action? onComplete)
    {
        for (int step = 0; recordIdxList.Count > 0; step++)
        {
            yield return Wait.Seconds(interval);
            if (recordIdxList.Count == 0)
                yield break;
            points.RemoveRange(0, Math.Min(recordIdxList[0], points.Count));
            recordIdxList.RemoveAt(0);
            bool wasLast = recordIdxList.Count == 0;
            if (wasLast)
                rangePoints.Clear();
            Redraw();
            onStep?.Invoke(step);
            if (wasLast)
                onComplete?.Invoke();
        }
    }

    IEnumerator Recolor(float interval, Color from, Color to)
    {
        for (int cell = 0, upTo = 0; cell < recordIdxList.Count; cell++)
        {
            upTo += recordIdxList[cell];
            yield return Wait.Seconds(interval);
            change = (from, to, upTo);
            Redraw();
        }
        yield return Wait.Seconds(interval);
        EndColorChange();
    }

    /// <summary>Stops all effects. A change of colour that is cut off jumps to its end, or the territory would keep two colours.</summary>
    void StopEffects()
    {
        StopAllTasks();
        EndColorChange();
    }

    void EndColorChange()
    {
        if (change is not { } ended)
            return;
        change = null;
        Color = ended.To;
        Redraw();
    }
}
