namespace rpg;

/// <summary>
/// A figure on the exploration map: it follows a path cell by cell, turns to one of eight facings, reports to the scripts and owns its
/// models. Positions are those of its parent, the role layer.
/// </summary>
[LuaVisible("rpg.RpgUnitBase")]
public partial class RpgUnitBase : Component
{
    internal const float DepthIn3D = -5.5f;

    /// <summary>The step in z from row to row of a flat map: each row lies nearer to the camera than the one above it.</summary>
    const float RowDepth = -5;

    public delegate void WalkRequest(RpgUnitBase unit, Vector2 target, Vector2 current, LuaFunctionRef? callback);

    public bool isMainUnit;
    public uint id;

    /// <summary>With <see cref="GridY"/>, the unit's cell; while it walks, the one that it is heading for.</summary>
    public int GridX;
    public int GridY;

    /// <summary>The step of the path that the unit is heading for.</summary>
    public Point? point;

    /// <summary>The cell that the unit was added on.</summary>
    public RpgMapNode? nowMapNode;

    /// <summary>The walking speed in world units per second.</summary>
    public float moveSpeed = 2;
    public BindPoint? rolebind;

    /// <summary>The offset that is added to y in every frame of a walk.</summary>
    public float offsetY;

    /// <summary>The argument of <see cref="aifun"/>.</summary>
    public int aiStep = -1;
    public LuaFunctionRef? aifun;

    /// <summary>
    /// The callback for every cell of a path. Gets the id, x and y of the last and of the next cell in pixels from the top left, the angle
    /// and the speed.
    /// </summary>
    public LuaFunctionRef? movefun;

    /// <summary>The callback for every frame of a walk; gets the id.</summary>
    public LuaFunctionRef? moveUpdate;

    /// <summary>The target of the waiting walk.</summary>
    public Vector3 MoveToVector3;

    /// <summary>Starts the waiting walk at the centre of the next cell; null while none waits.</summary>
    public WalkRequest? MoveToAction;

    /// <summary>Whether <see cref="UpdateShadowH"/> has any effect.</summary>
    protected bool isShadowH;

    readonly List<GameObject> models = [];
    RpgMapNode[,]? maps;
    Vector3 targetPos;
    Vector3 moveDir;
    float curAngle;
    LuaFunctionRef? pathfined;
    LuaFunctionRef? waitingCallback;
    Renderer[]? rd;

    public bool walking { get; private set; }

    /// <summary>Sets out on a path that begins with the unit's own cell. A leg that was cut short is finished first.</summary>
    [LuaHidden]
    public void doPathing(Point path, RpgMapNode[,] maps, LuaFunctionRef? callback)
    {
        point = path;
        this.maps = maps;
        walking = true;
        Held.Replace(ref pathfined, callback);
    }

    /// <summary>Sets out on a path, for scripts: they pass the map instead of its cells.</summary>
    public void doPathing(Point path, RpgSceenController map, LuaFunctionRef? callback) => doPathing(path, map.MapNodes, callback);

    public void StopWalking()
    {
        walking = false;
        towalk(false);
    }

    public void SetTarget(Vector3 v) => targetPos = v;

    public void setPostion(float x, float y) =>
        Transform.LocalPosition = new Vector3(x, y, RpgSceenController.is3DScene ? DepthIn3D : RowDepth * (1 + GridY));

    /// <summary>Turns a little towards the facing for a step to that position.</summary>
    public void LookAtPos(Vector3 target)
    {
        curAngle = RpgFacing.AngleOf((target - Transform.LocalPosition).AsVector2());
        float share = Math.Clamp(Time.Delta * RpgSceenController.RotateSpeed, 0, 1);
        Transform.LocalRotation = Quaternion.Lerp(Transform.LocalRotation, Rotations.Euler(RpgFacing.RotationOf(curAngle)), share);
    }

    public virtual void towalk(bool bo) => rolebind?.towalk(bo);

    public virtual void toidle(bool bo) => rolebind?.idle(bo);

    public virtual void ChangeSkin(LuaTableRef datas) { }

    /// <param name="datas">A table with "step", counted from 1, and "AIfun".</param>
    public virtual void initAIdata(LuaTableRef datas)
    {
        aiStep = datas.ReadInt("step") - 1;
        Held.Replace(ref aifun, datas.ReadFunction("AIfun"));
    }

    /// <summary>Calls the AI function; false when there is none.</summary>
    public virtual bool doAI()
    {
        if (aifun is not { IsSet: true })
            return false;
        aifun.Report(aiStep);
        return true;
    }

    /// <summary>Gives the models back and releases the AI function.</summary>
    public virtual void clear()
    {
        if (rolebind != null && models.Contains(rolebind.GameObject))
            rolebind = null; // the model's next owner must not walk with this unit
        models.ForEach(GameObjectUtil.DisposeGameObject);
        models.Clear();
        Held.Replace(ref aifun, null);
    }

    public void AddModel(GameObject model) => models.Add(model);

    public void RemoveModel(GameObject model) => models.Remove(model);

    /// <summary>Does nothing; scripts still call this method.</summary>
    public void doMove(Vector3 position) { }

    /// <summary>Lets the unit's shadows fall on its own height.</summary>
    public void UpdateShadowH(bool refind)
    {
        if (!isShadowH)
            return;
        if (refind || rd == null)
            rd = GetComponentsInChildren<Renderer>(true);
        foreach (var renderer in rd)
            renderer.Material?.SetFloat("_H", Transform.Position.Y);
    }

    internal void PlaceOn(RpgMapNode node)
    {
        GridX = node.gridX;
        GridY = node.gridY;
        setPostion(node.posX, node.posY);
    }

    internal void WalkLater(Vector2 target, LuaFunctionRef? callback, WalkRequest start)
    {
        MoveToVector3 = new Vector3(target, 0);
        Held.Replace(ref waitingCallback, callback);
        MoveToAction = start;
    }

    internal void CancelWaitingWalk()
    {
        Held.Replace(ref waitingCallback, null);
        MoveToAction = null;
    }

    protected override void OnUpdate()
    {
        if (!walking)
            return;
        LuaManager.CallGuarded(moveUpdate, id);
        if (walking)
            Step();
        UpdateShadowH(false);
    }

    protected override void OnDestroyed()
    {
        clear();
        CancelWaitingWalk();
        Held.Replace(ref pathfined, null);
    }

    void Step()
    {
        var next = Transform.LocalPosition + moveDir * (Time.Delta * moveSpeed);
        LookAtPos(next);
        setPostion(next.X, next.Y + offsetY);
        var position = Transform.LocalPosition;
        bool centreIsAhead = Vector3.Dot(moveDir, targetPos - position) > 0;
        if (float.IsNaN(position.X) || centreIsAhead)
            return;
        if (MoveToAction is { } waiting)
            TakeUp(waiting);
        // also after a waiting walk has begun: with an order in every frame, the unit would otherwise never turn
        if (walking)
            TakeNextCell();
    }

    void TakeNextCell()
    {
        if (point?.ParentPoint is { } step)
            HeadFor(step);
        else
            Arrive();
    }

    void TakeUp(WalkRequest waiting)
    {
        var callback = waitingCallback;
        waitingCallback = null;
        MoveToAction = null; // before the call, which may order the next walk
        walking = false;
        waiting(this, MoveToVector3.AsVector2(), Transform.LocalPosition.AsVector2(), callback);
    }

    void HeadFor(Point step)
    {
        point = step;
        var from = maps![GridX, GridY].pos;
        var to = maps[step.X, step.Y].pos;
        ReportStep(from * RpgMapTools.PixelsPerUnit, to * RpgMapTools.PixelsPerUnit);
        if (!walking || point != step)
            return; // the script has stopped the unit or sent it elsewhere
        GridX = step.X;
        GridY = step.Y;
        targetPos = new Vector3(to, 0);
        var way = to - Transform.LocalPosition.AsVector2();
        if (from != to)
            moveDir = way == Vector2.Zero ? Vector3.Zero : new Vector3(Vector2.Normalize(way), 0);
        towalk(true);
    }

    void ReportStep(Vector2 from, Vector2 to)
    {
        if (movefun is { IsSet: true })
            movefun.Report(id, from.X, -from.Y, to.X, -to.Y, (int)curAngle + 360, moveSpeed);
    }

    void Arrive()
    {
        point = null;
        StopWalking();
        using var callback = pathfined;
        pathfined = null;
        callback.Report(true);
    }
}
