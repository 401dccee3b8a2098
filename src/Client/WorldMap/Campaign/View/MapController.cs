/// <summary>
/// The scripts' access to the campaign map: its layers, its scroll view, and the player's figure. Without a scroll view, the methods that
/// concern the view do nothing.
/// </summary>
[LuaVisible]
public partial class MapController : Component
{
    /// <summary>The camera of the campaign map that has started last.</summary>
    public static Camera? camera;

    [Authored]
    public GameObject? ImageRoot;

    [Authored]
    public GameObject? AreanRoot;

    [Authored]
    public GameObject? CloudRoot;

    [Authored]
    public GameObject? ColliderRoot;

    [Authored]
    public GameObject? EffectRoot;

    /// <summary>Holds the figure, and lies exactly over the background.</summary>
    [Authored]
    public GameObject? RpgRoot;

    /// <summary>The background, whose size is the map's.</summary>
    [Authored]
    public RawImage? Background;

    [Authored]
    public BigmapScrollRect? bigmapScroll;

    /// <summary>The size of the small map, in its own units.</summary>
    [Authored]
    public int smallHeight;

    [Authored]
    public int smallWidth;

    readonly MapWalker walker = new();
    LuaFunctionRef? barValueChangeCallback;
    LuaFunctionRef? tweenCallback;
    LuaFunctionRef? onTopFunc;
    LuaFunctionRef? onBottomFunc;
    LuaFunctionRef? onLeftFunc;
    LuaFunctionRef? onRightFunc;
    int maskid;

    public Camera? Cam => Scroll?.Cam;
    public float smallWidthRatio => Scroll?.smallWidthRatio ?? 0;
    public float smallHeightRatio => Scroll?.smallHeightRatio ?? 0;

    BigmapScrollRect? Scroll => bigmapScroll != null ? bigmapScroll : null;

    BigmapScrollRect RequiredScroll => Scroll ?? throw new InvalidOperationException($"{Name} has no bigmapScroll");

    public void hide() => Scroll?.OwnCamera?.CullingMask = 0;

    public void show() => Scroll?.OwnCamera?.CullingMask = maskid;

    /// <summary>Loads the walking model "slg/" + name. The scale comes from the map's record, not from the parameter.</summary>
    public void LoadRole(string name, float scale) => walker.Load(name, RpgRoot, idle: false);

    public void LoadIdleRole(string name, float scale) => walker.Load(name, RpgRoot, idle: true);

    /// <param name="dir">1 is up, then counter-clockwise to 8.</param>
    public void PlayRoleAnim(int dir) => walker.Show(dir, idle: false);

    public void PlayRoleIdleAnim(int dir) => walker.Show(dir, idle: true);

    public void WalkRoleToPos(float x, float y) => WalkRoleToPosByLua(x, y, true, null);

    /// <summary>Moves the figure to a point. The callback runs on arrival, unless another walk has begun by then.</summary>
    public void WalkRoleToPosByLua(float x, float y, bool tween, LuaFunctionRef? func) =>
        walker.WalkTo(new Vector2(x, y), tween, func, Scroll);

    /// <summary>Sets the callback of each edge, which runs when the player keeps dragging against that edge.</summary>
    public void SetDirDargEndFunc(LuaFunctionRef? top, LuaFunctionRef? bottom, LuaFunctionRef? left, LuaFunctionRef? right)
    {
        onTopFunc = top;
        onBottomFunc = bottom;
        onLeftFunc = left;
        onRightFunc = right;
    }

    public void SetDirDragEndSpeed(int count) => RequiredScroll.dir_Max_Count = count;

    /// <summary>Destroys the parent's children at the end of the frame.</summary>
    public void DestoryChildren(Transform parent)
    {
        for (int i = parent.ChildCount - 1; i >= 0; i--)
            Destroy(parent.GetChild(i).GameObject);
    }

    public void ClearUI()
    {
        foreach (GameObject? root in new[] { AreanRoot, CloudRoot, ImageRoot, EffectRoot })
            if (root != null)
                DestoryChildren(root.Transform);
        Scroll?.SetZeroPos();
    }

    /// <summary>Centres a point of the world at once.</summary>
    public void toPos(Vector3 pos) => Scroll?.ToPos(pos);

    public void TweenToPos(Vector3 pos, LuaFunctionRef? func) =>
        Scroll?.TweenToPos(
            pos,
            () =>
            {
                tweenCallback.Report();
                func.Report();
            }
        );

    public void TweenToNear(float fromFov, float duration, float delay) => Scroll?.TweenNear(fromFov, duration, delay);

    /// <summary>Flies the camera from the middle of the map to the point.</summary>
    public void TweenToPosFromCenter(Vector3 pos, float fromFov, float duration, float delay, LuaFunctionRef? func)
    {
        if (Scroll is not { Cam.Transform: var eye } scroll)
            return;
        scroll.ToPos(pos);
        eye.LocalPosition = scroll.GetMapPos() with { Z = eye.LocalPosition.Z };
        // only sideways: the player may zoom meanwhile
        Tween.MoveLocalX(eye, 0, duration).Delay(delay);
        Tween
            .MoveLocalY(eye, 0, duration)
            .Delay(delay)
            .OnStep(() => Messenger.Broadcast(BigMapEventType.UPDATE))
            .OnComplete(() => func.ReportEnd());
        scroll.TweenNear(fromFov, duration, delay);
    }

    /// <summary>Sets the callback that gets the normalised position whenever the map has moved.</summary>
    public void SetBarValueChangeCallback(LuaFunctionRef? func)
    {
        barValueChangeCallback?.Dispose();
        barValueChangeCallback = func;
    }

    /// <summary>Sets the callback that runs at the end of every <see cref="TweenToPos"/>.</summary>
    public void SetTweenCompletCallback(LuaFunctionRef? func)
    {
        tweenCallback?.Dispose();
        tweenCallback = func;
    }

    public void SetDragSpeed(float speed) => Scroll?.SetDragSpeed(speed);

    public void SetZoomSpeed(float speed) => Scroll?.SetZoomSpeed(speed);

    public void SetTweenSpeed(float speed) => Scroll?.SetTweenSpeed(speed);

    public void SetScrollEnable(bool on)
    {
        if (Scroll is { } scroll)
            scroll.Horizontal = scroll.Vertical = on;
    }

    public void SetScaleEnable(bool on) => Scroll?.SetScaleEnable(on);

    public void SetdecelerationRate(float rate) => Scroll?.DecelerationRate = rate;

    public void SetMapSize(int width, int height)
    {
        Background?.Rect.SizeDelta = new Vector2(width, height);
        TellSmallSize(RequiredScroll);
        RequiredScroll.ReCalculatePivot();
        Messenger.Broadcast(BigMapEventType.SET_SIZE, width, height);
    }

    public void SetScrollInitDepth(float ratio) => Scroll?.SetScrollInitRatio(ratio);

    public void SetScrollRatioRange(float min, float max) => Scroll?.SetScrollRatioRange(min, max);

    protected override void OnStart()
    {
        if (Scroll is { } scroll)
        {
            scroll.OnValueChanged.AddListener(position => LuaManager.CallGuarded(barValueChangeCallback, position));
            scroll.onTopEndDragFuc = () => onTopFunc.Report();
            scroll.onBottomEndDragFuc = () => onBottomFunc.Report();
            scroll.onLeftEndDragFuc = () => onLeftFunc.Report();
            scroll.onRightEndDragFuc = () => onRightFunc.Report();
            TellSmallSize(scroll);
        }
        maskid = Cam?.CullingMask ?? 0;
        Messenger.AddListener(UIEventType.HIDE_CUR_SCEEN, hide);
        Messenger.AddListener(UIEventType.SHOW_CUR_SCEEN, show);
        Messenger.AddListener<Vector2>(BigMapEventType.MOVE_VIEW, MoveToSmallMapPoint);
        Messenger.AddListener<float, float>(BigMapEventType.ROLE_MOVE, WalkRoleToPos);
        camera = Cam;
        SceneCameras.Enter(SceneKind.Campaign, Cam);
    }

    protected override void OnDestroyed()
    {
        Messenger.RemoveListener(UIEventType.HIDE_CUR_SCEEN, hide);
        Messenger.RemoveListener(UIEventType.SHOW_CUR_SCEEN, show);
        Messenger.RemoveListener<Vector2>(BigMapEventType.MOVE_VIEW, MoveToSmallMapPoint);
        Messenger.RemoveListener<float, float>(BigMapEventType.ROLE_MOVE, WalkRoleToPos);
        foreach (var func in new[] { barValueChangeCallback, tweenCallback, onTopFunc, onBottomFunc, onLeftFunc, onRightFunc })
            func?.Dispose();
        walker.Dispose();
    }

    void TellSmallSize(BigmapScrollRect scroll)
    {
        scroll.smallHeight = smallHeight;
        scroll.smallWidth = smallWidth;
    }

    void MoveToSmallMapPoint(Vector2 point)
    {
        float x = smallWidthRatio > 0 ? point.X / smallWidthRatio : 0;
        float y = smallHeightRatio > 0 ? point.Y / smallHeightRatio : 0;
        Scroll?.ToContentPos(new Vector3(x, y, 0));
    }
}
