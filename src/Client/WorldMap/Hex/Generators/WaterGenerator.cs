using NetTopologySuite.Geometries;
using NetTopologySuite.Geometries.Utilities;
using NetTopologySuite.Triangulate.Polygon;

/// <summary>
/// Builds one body of water from the pieces of its shore: the surface inside the rounded outline, and a strip along it. Nothing here uses
/// it but <see cref="WaterManager"/>, which has no user itself; the map's view draws water as ground sprites.
/// </summary>
public sealed class WaterGenerator(Material? mat, Material? matEdge)
{
    /// <summary>The inner radius of a cell.</summary>
    const float r0 = 110.85126f;
    const float SectorDegrees = 30;
    const int StepsASector = 4;
    const float StripHeight = 10;
    const int StripQueue = 2999;

    readonly List<EdgeInfo> aInfos = [];
    readonly List<Point> holes = [];
    readonly List<Coordinate> outline = [];
    readonly MeshLists lists = new();

    enum Piece
    {
        Convex,
        Concave,
        Corner,
    }

    /// <summary>The bounds of the shore strip that was generated last.</summary>
    public Bounds bounds { get; private set; }

    /// <summary>Starts a new body.</summary>
    public void Init()
    {
        aInfos.Clear();
        holes.Clear();
    }

    /// <summary>
    /// Adds an arc of shore from sector <paramref name="nDir"/>; a sector is a twelfth of a turn. <paramref name="nFrag"/> is the length in
    /// sectors: a positive one bends around the cell, any other around the land beside it.
    /// </summary>
    public void AddBow(Coord cell, int nDir, int nFrag) =>
        aInfos.Add(new(nFrag >= 1 ? Piece.Convex : Piece.Concave, nDir, Math.Abs(nFrag), cell));

    /// <summary>Adds a sharp corner without a strip.</summary>
    public void AddHex(Coord cell, int nDir) => aInfos.Add(new(Piece.Corner, nDir, 2, cell));

    /// <summary>Leaves a hole: the part of the outlined area that contains this cell gets no water surface.</summary>
    public void AddHole(int x, int y) => holes.Add(new Point(SLGUtil.gridToReal(x, y).X, SLGUtil.gridToReal(x, y).Z));

    public GameObject Generate()
    {
        CloseEdge();
        var strip = lists.MoveInto(new Mesh());
        bounds = strip.Bounds;
        Triangulate();
        var body = new GameObject("waterroot") { Layer = Layers.SlgMapObj };
        MeshLists.Show("water", body.Transform, lists.MoveInto(new Mesh()), mat);
        MeshLists.Show("edge", body.Transform, strip, matEdge).Transform.LocalPosition = new Vector3(0, StripHeight, 0);
        matEdge?.RenderQueue = StripQueue;
        return body;
    }

    static Vector3 Heading(float degrees) => new(MathF.Sin(float.DegreesToRadians(degrees)), 0, MathF.Cos(float.DegreesToRadians(degrees)));

    /// <summary>Fills <see cref="outline"/>, and puts the shore strip into the mesh lists.</summary>
    void CloseEdge()
    {
        outline.Clear();
        for (int i = 0; i < aInfos.Count; i++)
        {
            var piece = aInfos[i];
            bool afterCorner = aInfos[(i + aInfos.Count - 1) % aInfos.Count].nType == Piece.Corner;
            bool beforeCorner = aInfos[(i + 1) % aInfos.Count].nType == Piece.Corner;
            if (piece.nType != Piece.Corner)
                AddArc(piece, afterCorner, beforeCorner);
            else if (afterCorner)
                AddToOutline(SLGUtil.gridToReal(piece.pCenter.x, piece.pCenter.y) + Heading(piece.nStartDir * 60) * SLGUtil.gridRadius);
        }
        int first = -lists.VertexCount;
        if (first < 0 && aInfos[0].nType != Piece.Corner && aInfos[^1].nType != Piece.Corner)
            lists.AddTriangles([-2, -1, first, -1, first + 1, first]);
    }

    void AddArc(EdgeInfo piece, bool afterCorner, bool beforeCorner)
    {
        bool convex = piece.nType == Piece.Convex;
        var around = convex ? piece.pCenter : piece.pCenter.NeerCoord(piece.nStartDir / 2);
        int sector = convex ? piece.nStartDir : (piece.nStartDir + (piece.nStartDir % 2 == 1 ? 6 : 8)) % 12;
        int sign = convex ? 1 : -1;
        var centre = SLGUtil.gridToReal(around.x, around.y);
        float halfWidth = sign * 0.2f * r0;
        int points = StepsASector * piece.nFrag + (beforeCorner ? 1 : 0);
        for (int step = 0; step < points; step++)
        {
            var heading = Heading((sector + sign * step / (float)StepsASector) * SectorDegrees);
            AddToOutline(centre + heading * r0);
            if (step > 0 || (!afterCorner && lists.VertexCount > 0))
                lists.AddTriangles([-2, -1, 0, -1, 1, 0]);
            // the texture runs there and back along each sector; u is 1 on the water's side
            float v = 1 - Math.Abs(step % StepsASector - 2) / 2f;
            lists.AddVertex(centre + heading * (r0 - halfWidth), new(1, v));
            lists.AddVertex(centre + heading * (r0 + halfWidth), new(0, v));
        }
    }

    void AddToOutline(Vector3 point) => outline.Add(new Coordinate(point.X, point.Z));

    /// <summary>Puts the water's surface into the mesh lists.</summary>
    void Triangulate()
    {
        if (outline.Count < 3)
            return;
        // a shore that was cut short may cross itself
        var area = GeometryFixer.Fix(new Polygon(new LinearRing([.. outline, outline[0]])));
        foreach (var part in PolygonExtracter.GetPolygons(area).Where(part => !holes.Exists(part.Contains)))
        {
            var triangles = ConstrainedDelaunayTriangulator.Triangulate(part);
            for (int i = 0; i < triangles.NumGeometries; i++)
            {
                var corners = triangles.GetGeometryN(i).Coordinates;
                lists.AddTriangles(NetTopologySuite.Algorithm.Orientation.IsCCW(corners) ? [2, 1, 0] : [0, 1, 2]);
                foreach (var corner in corners.AsSpan(0, 3))
                    lists.AddVertex(new((float)corner.X, 0, (float)corner.Y), new Vector2((float)corner.X, (float)corner.Y) * 0.1f);
            }
        }
    }

    readonly record struct EdgeInfo(Piece nType, int nStartDir, int nFrag, Coord pCenter);
}
