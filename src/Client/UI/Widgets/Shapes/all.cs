/// <summary>An image in the shape of a fan of triangles around its pivot, which takes clicks only inside that shape.</summary>
[LuaVisible("CustomImage"), Authored]
public class CustomImage : Image, IPointerClickHandler
{
    /// <summary>The corners in order, around the pivot.</summary>
    public List<Vector3> points = [];

    /// <summary>Texture coordinate of the centre.</summary>
    public Vector2 uv0;

    /// <summary>Texture coordinate of every corner.</summary>
    public Vector2 uv1 = new(0, 1);

    Action<object?[]?>? onClick;
    LuaFunctionRef? luaFunction;
    object?[]? paramsObject;

    /// <summary>The script's values among the parameters are released with them.</summary>
    bool ownsParams;

    /// <summary>Takes the corners, and a size around the pivot that holds them all.</summary>
    public void LoadPoints(List<Vector2> list)
    {
        points = list.ConvertAll(point => new Vector3(point, 0));
        Rect.SizeDelta = 2 * list.Aggregate(Vector2.Zero, (reach, point) => Vector2.Max(reach, Vector2.Abs(point)));
        MarkVerticesDirty();
    }

    [LuaHidden]
    public void AddClick(Action<object?[]?> func, object?[]? param)
    {
        onClick = func;
        SetParams(param, owned: false);
    }

    /// <summary>The function gets the table's items as its arguments.</summary>
    public void AddClickByLua(LuaFunctionRef? func, LuaTableRef? table = null)
    {
        Held.Replace(ref luaFunction, func);
        if (table is { IsSet: true })
            SetParams(table.ToArray(), owned: true);
        table?.Dispose();
    }

    public void OnPointerClick(PointerEventData e)
    {
        onClick?.Invoke(paramsObject);
        LuaManager.Instance?.CallLuaFun(luaFunction, paramsObject);
    }

    /// <summary>A point on an edge of a triangle is outside it.</summary>
    public override bool IsHitValid(Vector2 screen, Camera? camera)
    {
        if (!Rect.ScreenPointToLocal(screen, camera, out var local))
            return false;
        if (points.Count <= 1)
            return true;
        for (int i = 0; i < points.Count; i++)
            if (SurroundsOrigin(-local, points[i].AsVector2() - local, points[(i + 1) % points.Count].AsVector2() - local))
                return true;
        return false;
    }

    protected override void PopulateMesh(UiMesh mesh)
    {
        if (points.Count < 2)
            return;
        mesh.AddVertex(Vector3.Zero, Color, uv0);
        foreach (var point in points)
            mesh.AddVertex(point, Color, uv1);
        mesh.AddFan(closed: true);
    }

    protected override void OnDestroyed()
    {
        Held.Replace(ref luaFunction, null);
        SetParams(null, owned: false);
    }

    void SetParams(object?[]? values, bool owned)
    {
        if (ownsParams)
            foreach (var handle in paramsObject!.OfType<LuaRef>())
                handle.Dispose();
        paramsObject = values;
        ownsParams = owned;
    }

    static bool SurroundsOrigin(Vector2 a, Vector2 b, Vector2 c) =>
        (Cross(c, a), Cross(a, b), Cross(b, c)) is (< 0, < 0, < 0) or (> 0, > 0, > 0);

    static float Cross(Vector2 u, Vector2 v) => u.X * v.Y - u.Y * v.X;
}

/// <summary>Shows the part of its sprite that lies under a disc, a ring or a rectangle.</summary>
[LuaVisible("UICircleImage")]
public class UICircleImage : Image
{
    [LuaVisible]
    public enum MaskType
    {
        circle = 1,
        square = 2,
    }

    [Authored]
    public MaskType masktype { get; set => Change(ref field, value); } = MaskType.circle;

    /// <summary>The part of the full turn, against the clock from the right. Only exactly 1 closes the shape.</summary>
    [Authored]
    public float FillPercent { get; set => Change(ref field, value); } = 1;

    /// <summary>A disc; else a ring.</summary>
    [Authored]
    public bool Fill { get; set => Change(ref field, value); } = true;

    /// <summary>The width of the ring.</summary>
    [Authored]
    public float Thickness { get; set => Change(ref field, value); } = 5;

    /// <summary>Segments of a full turn.</summary>
    [Authored]
    public int Segements { get; set => Change(ref field, value); } = 20;

    /// <summary>The width of the rectangle.</summary>
    [Authored]
    public float wide { get; set => Change(ref field, value); } = 1;

    [Authored]
    public float high { get; set => Change(ref field, value); } = 2;

    /// <summary>The centre of the rectangle, in the element's own space.</summary>
    [Authored]
    public Vector2 centerpos { get; set => Change(ref field, value); }

    protected override void OnCreated() => LimitThickness();

    protected override void OnRectChanged()
    {
        LimitThickness();
        base.OnRectChanged();
    }

    protected override void PopulateMesh(UiMesh mesh)
    {
        var picture = new SpriteCutout(mesh, Shown, Rect.Rect, Color);
        if (masktype != MaskType.circle)
            SetSquareMesh(mesh, picture);
        else if (Fill)
            SetDiscMesh(mesh, picture);
        else
            SetRingMesh(mesh, picture);
    }

    int RimPoints => (int)MathF.Ceiling(FillPercent * Math.Max(0, Segements));
    float Radius => Math.Min(Rect.Size.X, Rect.Size.Y) / 2;

    void SetDiscMesh(UiMesh mesh, in SpriteCutout picture)
    {
        picture.AddVertex(Rect.Rect.Center);
        for (int i = 0; i < RimPoints; i++)
            picture.AddVertex(OnCircle(i, Radius));
        mesh.AddFan(closed: FillPercent == 1);
    }

    void SetRingMesh(UiMesh mesh, in SpriteCutout picture)
    {
        int points = RimPoints;
        for (int i = 0; i < points; i++)
        {
            picture.AddVertex(OnCircle(i, Radius - Thickness));
            picture.AddVertex(OnCircle(i, Radius));
        }
        int segments = FillPercent == 1 ? points : points - 1;
        for (int i = 0; i < segments; i++)
        {
            int inner = 2 * i;
            int nextInner = 2 * ((i + 1) % points);
            mesh.AddTriangle(inner + 1, inner, nextInner + 1);
            mesh.AddTriangle(inner, nextInner, nextInner + 1);
        }
    }

    void SetSquareMesh(UiMesh mesh, in SpriteCutout picture)
    {
        picture.AddVertex(centerpos);
        foreach (var corner in (ReadOnlySpan<Vector2>)[new(1, 1), new(-1, 1), new(-1, -1), new(1, -1)])
            picture.AddVertex(centerpos + corner * new Vector2(wide, high) / 2);
        mesh.AddFan(closed: true);
    }

    Vector2 OnCircle(int segment, float radius)
    {
        var (sin, cos) = MathF.SinCos(segment * MathF.Tau / Segements);
        return Rect.Rect.Center + new Vector2(cos, sin) * radius;
    }

    /// <summary>An element that has no size yet keeps its ring for later.</summary>
    void LimitThickness()
    {
        if (masktype == MaskType.circle && Rect.Size.X > 0)
            Thickness = Math.Clamp(Thickness, 0, Rect.Size.X / 2);
    }

    void Change<T>(ref T setting, T value)
    {
        setting = value;
        MarkVerticesDirty();
    }
}

/// <summary>A figure of six values: a fan around a centre whose corners follow six handles, wherever they are moved.</summary>
[Authored]
public class HexagonsImage : Graphic
{
    const int CornerCount = 6;

    /// <summary>The handles.</summary>
    public GameObject[] pos = [];

    /// <summary>Children that are moved onto the handles; their local positions are the corners.</summary>
    public GameObject[] Targetpos = [];
    public GameObject? centerpos;

    /// <summary>Takes the place of the element's own colour.</summary>
    public Color SixColor = Color.Clear;

    /// <summary>Templates fill it; it has no effect.</summary>
    public GameObject? parent;

    protected override void OnUpdate() => MarkVerticesDirty();

    protected override void PopulateMesh(UiMesh mesh)
    {
        if (centerpos == null || pos.Length < CornerCount || Targetpos.Length < CornerCount)
            return;
        mesh.AddVertex(centerpos.Transform.LocalPosition, SixColor, Vector2.Zero);
        for (int i = 0; i < CornerCount; i++)
        {
            var marker = Targetpos[i].Transform;
            marker.Position = pos[i].Transform.Position;
            marker.Rotation = pos[i].Transform.Rotation;
            mesh.AddVertex(marker.LocalPosition, SixColor, Vector2.Zero);
        }
        mesh.AddFan(closed: true);
    }
}

/// <summary>Stretches the last quad of the image beside it over the image's whole rectangle: a sprite without its empty rim.</summary>
public class PackImage : Component, IMeshModifier
{
    /// <summary>Left, bottom, right and top of the image. The shape of the sprite is never kept.</summary>
    public Vector4 GetDrawingDimensions(bool shouldPreserveAspect)
    {
        var rect = GetComponent<Image>()?.PixelAdjustedRect ?? GameObject.Rect!.Rect;
        return new Vector4(rect.X, rect.Y, rect.XMax, rect.YMax);
    }

    public void ModifyMesh(UiMesh mesh)
    {
        int index = mesh.VertexCount - 4;
        if (index < 0)
            return;
        var edges = GetDrawingDimensions(false);
        ReadOnlySpan<Vector2> corners = [new(edges.X, edges.Y), new(edges.X, edges.W), new(edges.Z, edges.W), new(edges.Z, edges.Y)];
        foreach (var corner in corners)
        {
            mesh.SetVertex(index, mesh.GetVertex(index) with { Position = new Vector3(corner, 0) });
            index++;
        }
    }

    protected override void OnEnabled() => GetComponent<Graphic>()?.MarkVerticesDirty();

    protected override void OnDisabled() => GetComponent<Graphic>()?.MarkVerticesDirty();
}

/// <summary>Draws the elbow lines of a tree from its element to others, out of copies of one piece.</summary>
[LuaVisible("UITouchLine"), Authored]
public class UITouchLine : Component
{
    /// <summary>Pieces are this much longer than their way, so that the joints close.</summary>
    const float Overlap = 5;

    /// <summary>The thickness of the lines.</summary>
    public int minLen = 10;

    /// <summary>One piece. Its pivot decides which way a vertical piece reaches from its position.</summary>
    public GameObject? lineItem;

    /// <summary>Holds the pieces and nothing else.</summary>
    public GameObject? lineParent;
    public RectTransform?[]? targets;
    public bool[]? targetGray;

    /// <summary>The pieces of a line are kept under its index; those of index 0 are made anew at each draw.</summary>
    public int[]? targetIndex;

    /// <summary>Lines go all the way to their targets instead of ending halfway.</summary>
    public bool touchTarget;

    /// <summary>Draws in every frame, for whoever lays a tree out.</summary>
    public bool test;

    /// <summary>Templates fill it; it has no effect.</summary>
    public bool hasGray;

    [Callable]
    public void Draw()
    {
        if (targets == null)
            return;
        VisibleAll();
        foreach (var target in targets)
            DrawLine(target, 0, false);
    }

    /// <summary>Targets beyond <paramref name="gray"/> are drawn normally, those beyond <paramref name="index"/> under their own number.</summary>
    public void DrawWithDiffrentStatus(RectTransform?[]? targets, bool[]? gray, int[]? index)
    {
        if (targets is not { Length: > 0 })
            return;
        this.targets = targets;
        targetGray = gray;
        targetIndex = index;
        VisibleAll();
        for (int i = 0; i < targets.Length; i++)
            DrawLine(targets[i], i < index?.Length ? index[i] : i, i < gray?.Length && gray[i]);
    }

    public void DrawLine(RectTransform? target, int index, bool gray)
    {
        if (target == null || lineItem == null || lineParent == null || GameObjectUtil.getUiCamera() == null)
            return;
        var from = Transform.Position;
        var to = target.Position;
        var middle = (from + to) / 2;
        var way = Vector3.Abs(lineParent.Transform.InverseTransformPoint(to) - lineParent.Transform.InverseTransformPoint(from));
        var halfUpright = new Vector2(minLen, way.Y / 2 + Overlap);
        if (to.X == from.X)
        {
            Put(0, from, touchTarget ? new Vector2(minLen, way.Y + Overlap) : halfUpright);
            return;
        }
        Put(0, from with { Z = middle.Z }, halfUpright);
        Put(1, middle, new Vector2(way.X + Overlap, minLen));
        if (touchTarget)
            Put(2, middle with { X = to.X }, halfUpright);

        void Put(int number, Vector3 position, Vector2 size)
        {
            var piece = GetObject(index, number);
            piece.Transform.LocalScale = Vector3.One;
            piece.Transform.Position = position;
            piece.Rect!.SizeDelta = size;
            LuaUtil.SetGray(piece, gray);
        }
    }

    /// <summary>Hides all pieces.</summary>
    public void VisibleAll()
    {
        for (int i = 0; lineParent != null && i < lineParent.Transform.ChildCount; i++)
            lineParent.Transform.GetChild(i).GameObject.SetActive(false);
    }

    public void RemoveAll()
    {
        if (lineParent == null)
            return;
        for (int i = lineParent.Transform.ChildCount - 1; i >= 0; i--)
        {
            var piece = lineParent.Transform.GetChild(i).GameObject;
            piece.Name = "removed"; // it stays a child until the frame ends, and a draw before that must not take it
            GameObjectUtil.DisposeGameObject(piece);
        }
    }

    protected override void OnUpdate()
    {
        if (test)
            Draw();
    }

    GameObject GetObject(int targetIndex, int index)
    {
        string name = $"line_{targetIndex}_{index}";
        var kept = targetIndex != 0 ? lineParent!.Transform.Find(name)?.GameObject : null;
        var piece = kept ?? GameObject.Instantiate(lineItem!, lineParent!.Transform);
        piece.Name = name;
        piece.SetActive(true);
        return piece;
    }
}
