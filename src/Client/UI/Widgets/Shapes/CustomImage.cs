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

    /// <summary>Whether the script's values among the parameters are disposed when the parameters are replaced.</summary>
    bool ownsParams;

    /// <summary>Sets the corners, and resizes the element around its pivot so that it holds them all.</summary>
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

    /// <summary>Sets a script's click callback, which gets the table's items as its arguments.</summary>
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

    /// <summary>Returns whether the point lies in a triangle of the fan. A point on an edge of a triangle is outside it.</summary>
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
