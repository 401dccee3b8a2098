/// <summary>A strip of border along one side of a hexagon, in two tones. Templates give side, centre and cell.</summary>
[Authored]
public partial class RangePoint
{
    /// <summary>The side, clockwise from 1, the upper left, to 6.</summary>
    [Authored]
    public int idx;

    [Authored]
    public Vector3 centerPos;

    /// <summary>The index of the strip's cell.</summary>
    [Authored]
    public int param;

    // "bottom" is the outer edge, on the hexagon's side; "top" the inner one
    public Vector3 leftBottomPoint;
    public Vector3 rightBottomPoint;
    public Vector3 leftTopPoint;
    public Vector3 rightTopPoint;
    public Vector3 leftMiddlePoint;
    public Vector3 rightMiddlePoint;

    /// <summary>The colour of the whole strip.</summary>
    public Color middleColor1;

    /// <summary>The colour of the strip's outer part, drawn over <see cref="middleColor1"/>.</summary>
    public Color middleColor2;

    /// <summary>
    /// For each side, the strip's six points in the order of their fields. The small differences between the halves are in the art too.
    /// </summary>
    static readonly Vector2[][] Sides =
    [
        [new(-87, 0), new(-44, 50), new(-77.81247f, 0), new(-41.5f, 43), new(-83.59409f, 0), new(-43, 47.2f)],
        [new(-44, 50), new(44, 50), new(-41.5f, 43), new(41.5f, 43), new(-43, 47.2f), new(43, 47.2f)],
        [new(44, 50), new(87, 0), new(41.5f, 43), new(79.73705f, 0), new(43, 47.2f), new(83.5931f, 0)],
        [new(44, -50), new(87, 0), new(41.7f, -43), new(79.73707f, 0), new(43, -47.2f), new(83.59306f, 0)],
        [new(-44, -50), new(44, -50), new(-41.7f, -43), new(41.7f, -43), new(-43, -47.2f), new(43, -47.2f)],
        [new(-87, 0), new(-44, -50), new(-77.8216f, 0), new(-41.7f, -43), new(-83.5941f, 0), new(-43, -47.2f)],
    ];

    /// <summary>Computes the strip's points. With an unknown side the points are kept, and moved by the centre all the same.</summary>
    internal void Build(Color inner, Color outer)
    {
        Vector2[]? side = Sides.ElementAtOrDefault(idx - 1);
        Vector3 Point(int i, Vector3 kept) => (side != null ? new Vector3(side[i], 0) : kept) + centerPos;
        leftBottomPoint = Point(0, leftBottomPoint);
        rightBottomPoint = Point(1, rightBottomPoint);
        leftTopPoint = Point(2, leftTopPoint);
        rightTopPoint = Point(3, rightTopPoint);
        leftMiddlePoint = Point(4, leftMiddlePoint);
        rightMiddlePoint = Point(5, rightMiddlePoint);
        middleColor1 = inner;
        middleColor2 = outer;
    }

    internal void AddTo(UiMesh mesh)
    {
        AddBand(mesh, rightTopPoint, leftTopPoint, middleColor1);
        AddBand(mesh, rightMiddlePoint, leftMiddlePoint, middleColor2);
    }

    void AddBand(UiMesh mesh, Vector3 right, Vector3 left, Color color) =>
        mesh.AddQuad([
            new(leftBottomPoint, color, default),
            new(rightBottomPoint, color, default),
            new(right, color, default),
            new(left, color, default),
        ]);
}
