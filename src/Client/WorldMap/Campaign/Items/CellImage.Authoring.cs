/// <summary>The members for tools that make the templates of territories.</summary>
public partial class CellImage
{
    public object?[]? paramsObject;

    /// <summary>Returns the object's territory, emptied; adds one if there is none.</summary>
    public static CellImage Create(GameObject holder)
    {
        CellImage cell = holder.GetComponent<CellImage>() ?? holder.AddComponent<CellImage>();
        cell.Init();
        return cell;
    }

    public void Init()
    {
        isInitPoints = isInitRanges = false;
        ClearPoints();
        ClearIdxPoints();
    }

    public void ClearPoints()
    {
        points.Clear();
        cellPoints.Clear();
        rangePoints.Clear();
    }

    public void ClearIdxPoints() => rpIdxDic.Clear();

    public void NotDraw() => ClearPoints();

    public void UpdatePointName() => Redraw();

    public void LoadPoints(List<Vector3> corners)
    {
        List<Vector3> copy = [.. corners];
        ClearPoints();
        points = copy;
        Redraw();
    }

    public void LoadIdxPoint(int cell, Vector3 point) => cellPoints.Add(new cPoint { param = cell, pos = point });

    /// <summary>Adds a strip of border, which shows from the next <see cref="LoadAllIdxPoints"/> on.</summary>
    public void LoadIdxRangePoint(int cell, int side, Vector3 centre, Color inner, Color outer) =>
        AddStrip(
            new RangePoint
            {
                param = cell,
                idx = side,
                centerPos = centre,
            },
            inner,
            outer
        );

    public void RmovePoint(int index)
    {
        if (index < 0 || index >= points.Count)
            return;
        points.RemoveAt(index);
        Redraw();
    }

    public void SetPoint(int index, Vector3 point)
    {
        if (index >= 0 && index < points.Count)
            points[index] = point;
        Redraw();
    }

    public void MoveImage(int index, Vector3 delta)
    {
        Transform.LocalPosition += delta with { Z = 0 };
        Redraw();
    }

    public void LoadParams(object?[]? values) => paramsObject = values;

    public object? GetParam(int index) => paramsObject?.ElementAtOrDefault(index);

    /// <summary>Whether the point lies inside the triangle; a point on an edge is outside.</summary>
    public static bool IsPointInTriangle(Vector2 a, Vector2 b, Vector2 c, Vector2 p) =>
        (Cross(a - p, b - p), Cross(b - p, c - p), Cross(c - p, a - p)) is (< 0, < 0, < 0) or (> 0, > 0, > 0);

    public static float Cross(Vector2 u, Vector2 v) => u.X * v.Y - u.Y * v.X;

    public void Release() => DestroyImmediate(GameObject);
}
