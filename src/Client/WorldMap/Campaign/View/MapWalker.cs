using kq.bigmap;

/// <summary>The player's figure on the campaign map: a walking and an idle model of sprites, of which one is shown at a time.</summary>
sealed class MapWalker : IDisposable
{
    const int Up = 1;
    const int Down = 5;
    const int Directions = 8;

    F2Animation? roleAnim;
    F2Animation? idleAnim;
    Transform? roleTf;
    Transform? idleTf;
    int curDir = Down;

    /// <summary>The end of the last walk, where models that arrive later appear.</summary>
    Vector3 roleToPos;
    TweenHandle? roleTweener;
    LuaFunctionRef? onRoleTweenFunc;
    bool isDisposed;

    /// <summary>
    /// Returns the direction of a walk: 1 is up, then counter-clockwise. The four straight directions take 30 degrees each, the others 60.
    /// </summary>
    public static int Direction(Vector2 from, Vector2 to)
    {
        Vector2 back = from - to;
        if (Math.Abs(back.X) < 0.001f && Math.Abs(back.Y) < 0.001f)
            return Up;
        float angle = float.RadiansToDegrees(MathF.Acos(Math.Clamp(back.X / back.Length(), -1, 1)));
        return MathF.Round(-((back.Y < 0 ? -angle : angle) + 90)) switch
        {
            > 74 or < -254 => 7,
            > 15 => 8,
            >= -15 => Up,
            >= -74 => 2,
            >= -105 => 3,
            >= -164 => 4,
            >= -195 => Down,
            _ => 6,
        };
    }

    public void Load(string name, GameObject? root, bool idle)
    {
        if (!Has(idle))
            ModelManager.GetInst().LoadModel("slg/" + name, Layers.UI, (model, _) => Arrive(model as GameObject, root, idle));
    }

    /// <summary>
    /// Shows the idle or the walking model in a direction. The clips face left; for the right, the model is turned by 180 degrees.
    /// </summary>
    public void Show(int dir, bool idle)
    {
        if (roleAnim == null || idleAnim == null)
            return;
        roleTf!.GameObject.SetActive(!idle);
        idleTf!.GameObject.SetActive(idle);
        curDir = dir;
        if (dir is < Up or > Directions)
            return;
        bool facesRight = dir > Down;
        (idle ? idleAnim : roleAnim).PlayByAniName($"move{(facesRight ? 2 * Down - dir : dir)}", loop: true);
        (idle ? idleTf : roleTf).LocalRotation = Rotations.Euler(0, facesRight ? 180 : 0, 0);
    }

    public void WalkTo(Vector2 target, bool tween, LuaFunctionRef? arrived, BigmapScrollRect? view)
    {
        onRoleTweenFunc = arrived;
        roleToPos = new Vector3(target, 0);
        if (roleTf == null)
            return;
        Vector2 start = roleTf.LocalPosition.AsVector2();
        int dir = Direction(start, target);
        roleTweener?.Kill();
        if (!tween)
        {
            curDir = dir;
            Stand();
            return;
        }
        if (view != null)
        {
            start = EnterView(start, target, view);
            int speed = BigMapData.Instance.MapConfig.speed;
            roleTf.LocalPosition = new Vector3(start, 0);
            roleTweener = Tween
                .MoveLocal(roleTf, roleToPos, speed > 0 ? Vector2.Distance(start, target) / speed : 1)
                .Ease(Ease.Linear)
                .OnComplete(Stand);
        }
        Show(dir, idle: false);
    }

    public void Dispose()
    {
        isDisposed = true;
        roleTweener?.Kill();
        onRoleTweenFunc?.Dispose();
        foreach (Transform? model in new[] { roleTf, idleTf })
            if (model != null)
                GameObjectUtil.DisposeGameObject(model.GameObject);
    }

    bool Has(bool idle) => (idle ? idleTf : roleTf) != null;

    void Arrive(GameObject? model, GameObject? root, bool idle)
    {
        if (model == null)
            return;
        if (isDisposed || root == null || Has(idle))
        {
            GameObjectUtil.DisposeGameObject(model);
            return;
        }
        model.Transform.SetParent(root.Transform, false);
        model.Transform.LocalPosition = roleToPos;
        model.Transform.LocalScale = new Vector3(BigMapData.Instance.MapConfig.modelsize);
        var frames = model.GetComponentInChildren<F2Animation>(includeInactive: true);
        model.SetActive(idle);
        if (idle)
        {
            idleTf = model.Transform;
            idleAnim = frames;
            idleAnim?.SetLoop(true);
        }
        else
        {
            roleTf = model.Transform;
            roleAnim = frames;
        }
        Show(curDir, idle: roleTweener is not { IsAlive: true });
    }

    void Stand()
    {
        foreach (Transform? model in new[] { roleTf, idleTf })
            if (model != null)
                model.LocalPosition = roleToPos;
        Show(curDir, idle: true);
        onRoleTweenFunc.Report();
    }

    /// <summary>
    /// Returns a walk's start. A figure that is out of sight starts at the border of the view, so that nobody waits for it, unless its own
    /// way is the shorter one.
    /// </summary>
    static Vector2 EnterView(Vector2 start, Vector2 target, BigmapScrollRect view)
    {
        if (view.SeenPart() is not var (min, max))
            return start;
        Vector2 half = (max - min) / 2;
        if (Vector2.GreaterThanOrEqualAll(start, min) && Vector2.LessThanAll(start, max))
            return start;
        return BorderPoint() is { } border && Vector2.Distance(border, target) < Vector2.Distance(start, target) ? border : start;

        Vector2? BorderPoint()
        {
            float slope = (start.Y - target.Y) / (start.X - target.X);
            float rise = slope * half.X;
            if (Math.Abs(rise) <= half.Y)
                return start.X > target.X ? new(max.X, target.Y + rise) : new(min.X, target.Y - rise);
            float run = half.Y / slope;
            if (Math.Abs(run) <= half.X)
                return start.Y > target.Y ? new(target.X + run, max.Y) : new(target.X - run, min.Y);
            return null; // the figure stands at its target
        }
    }
}
