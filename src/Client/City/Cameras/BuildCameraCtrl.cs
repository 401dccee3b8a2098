using kq.city;

/// <summary>
/// The orthographic camera of the home city: it stays inside the background, follows fingers and wheel, and makes scripted moves.
/// </summary>
[LuaVisible, Authored]
public partial class BuildCameraCtrl : PinchCamera
{
    // bits of the answer of IsInViewRect
    internal const int XInView = 1;
    internal const int YInView = 2;

    const int OnlyNeiCheng = 1;

    /// <summary>The bounds mode that has size limits of its own.</summary>
    const int OnlyMyCity = 2;

    /// <summary>The amount taken off the camera's orthographic size when the view is measured.</summary>
    const float ViewInset = 0.1f;

    public static Camera? main;

    public Camera? camera;
    public Transform[] initPosTrans = [];
    public loadmap? loadmap;
    public BuildMapManager? mapManager;

    // rectangles, each as its left-top and right-bottom corner: the background of bounds modes 0, 1 and 2, and the player's own city
    public Transform[] MapBGCorners = [];
    public Transform[] MapBGCorners_OnlyNeiCheng = [];
    public Transform[] MapBGCorners_OnlyMyCity = [];
    public Transform[] MyBGCorners = [];
    public int corners_mode;

    // where the view starts
    public float posX;
    public float posY;
    public float posZ;
    public float orSize = 5;

    // soft and hard size limits, and those of the player's own city
    public float Min_Size = 5;
    public float Max_Size = 13;
    public float Min_Size2 = 3;
    public float Max_Size2 = 15;
    public float Min_CitySize = 5;
    public float Max_CitySize = 13;
    public float Min_CitySize2 = 3;
    public float Max_CitySize2 = 15;

    // scripted moves and size tweens
    public float TweenTime = 1;
    public float Start_MaxField = 13;
    public float Start_MinField = 5;
    public float MoveTime = 0.5f;
    public float ViewCorrectTime = 0.5f;
    public float uiScaleBaseSize = 7;
    public float uiScaleParam = 1;

    /// <summary>Whether the map is moving the view, which then neither springs back nor is pushed into its bounds.</summary>
    public bool isCameraControling;
    public bool InMyCity;

    // scripts set the fields below, which have no effect
    public float Min_OffsetY = -50;
    public float Max_OffsetY2 = -10;
    public float Min_OffsetY2 = -60;
    public float CameraMaxMinSpeed = 20;
    public float Start_MaxView = -60;
    public float Start_MinView = -30;
    public float dragging_speed = 0.15f;
    public float zooming_zspeed = 0.25f;

    Vector3? initPos;
    bool isStarted;

    /// <summary>The visible rectangle, as it was last measured.</summary>
    ViewBox view;

    /// <summary>The view has changed: pieces of the background may have come into reach.</summary>
    bool isUpdateLoadMap;

    /// <summary>The spring-back ran in the last frame, so its final size is still to be announced.</summary>
    bool wasSpringingBack;
    LuaFunctionRef? OnChangeInCorners;

    public float CurrentMinSize => Limits.Min;
    public float CurrentMaxSize => Limits.Max;
    public float CurrentMinSize2 => Limits.HardMin;
    public float CurrentMaxSize2 => Limits.HardMax;

    protected override Camera? ZoomedCamera => main;

    protected override ZoomLimits Limits =>
        corners_mode == OnlyMyCity
            ? new(Min_CitySize, Max_CitySize, Min_CitySize2, Max_CitySize2)
            : new(Min_Size, Max_Size, Min_Size2, Max_Size2);

    protected override bool IsZoomStopped => mapManager != null && mapManager.stopCameraZoom;

    public void SetCornersMode(int mode) => corners_mode = mode;

    public Transform[] CurrentBGCorners() =>
        corners_mode switch
        {
            OnlyNeiCheng => MapBGCorners_OnlyNeiCheng,
            OnlyMyCity => MapBGCorners_OnlyMyCity,
            _ => MapBGCorners,
        };

    /// <summary>Sets the view's start position. A camera that has already started jumps there.</summary>
    public void InitPosition(Vector3 pos)
    {
        initPos = pos with { Z = posZ };
        if (!isStarted)
            return;
        StopGlide();
        Transform.Position = initPos.Value;
    }

    /// <summary>Returns left top, right top, left bottom and right bottom of the view, at the camera's own depth.</summary>
    public Vector3[] GetCorners(float distance)
    {
        MeasureView();
        float z = Transform.Position.Z;
        return [new(view.Left, view.Top, z), new(view.Right, view.Top, z), new(view.Left, view.Bottom, z), new(view.Right, view.Bottom, z)];
    }

    /// <summary>Whether a corner of the view lies inside the rectangle.</summary>
    public bool CheckInCorners(Transform[]? rect)
    {
        MeasureView();
        if (main == null || BoxOf(rect) is not { } box)
            return false;
        return (IsBetween(view.Left, box.Left, box.Right) || IsBetween(view.Right, box.Left, box.Right))
            && (IsBetween(view.Bottom, box.Bottom, box.Top) || IsBetween(view.Top, box.Bottom, box.Top));
    }

    /// <summary>Tells the scripts when the view has entered or left the player's own city.</summary>
    public void CheckInCorners()
    {
        if (CheckInCorners(MyBGCorners) == InMyCity)
            return;
        InMyCity = !InMyCity;
        LuaManager.CallGuarded(OnChangeInCorners, InMyCity);
    }

    public void SetOnChangeInCorners(LuaFunctionRef? callback) => Held.Replace(ref OnChangeInCorners, callback);

    /// <summary>Returns 1 when x lies in the view less these margins, 2 when y does, 3 when both do, else 0.</summary>
    public int IsInViewRect(float x, float y, float minXChange, float minYChange) =>
        (IsBetween(x, view.Left + minXChange, view.Right - minXChange) ? XInView : 0)
        | (IsBetween(y, view.Bottom + minYChange, view.Top - minYChange) ? YInView : 0);

    /// <summary>
    /// Returns the offset from x to the nearer margin of the view. Moving the camera by minus that offset puts x on the margin.
    /// </summary>
    public float GetViewXChange(float x, float minXChange)
    {
        float toLeft = view.Left + minXChange - x;
        float toRight = view.Right - minXChange - x;
        return toLeft > 0 || (toRight >= 0 && -toLeft < toRight) ? toLeft : toRight;
    }

    public float GetViewYChange(float y, float minYChange)
    {
        float toTop = view.Top - minYChange - y;
        float toBottom = view.Bottom + minYChange - y;
        return toTop < 0 || (toBottom <= 0 && toTop <= -toBottom) ? toTop : toBottom;
    }

    public float GetOrthSize() => main != null ? main.OrthographicSize : Start_MinField;

    protected override void OnStart() => StartOnce();

    protected override void OnLateUpdate()
    {
        CheckInCorners();
        if (wasSpringingBack)
            AnnounceSize();
        wasSpringingBack = IsSpringingBack;
        TakeOverFromBuildingDrag();
        if (Input.TouchCount >= 2 || Input.ScrollDelta.Y != 0)
            mapManager?.LeaveCameraToPlayer();
        if (mapManager != null && mapManager.stopCameraDrag)
            return;
        bool isZooming = StepPointers() | StepWheel();
        if (IsLeftToPlayer)
            SpringBack(isZooming);
        wasSpringingBack = IsSpringingBack;
        MeasureView();
        if (isTweening)
            StepSizeTween();
        if (isMoving)
            StepMove();
        if (IsLeftToPlayer)
            KeepInBounds();
        CheckBackground();
    }

    protected override void OnDestroyed()
    {
        moveToMapPt_OnComplete = null;
        Held.Replace(ref tweeningEndCallback, null);
        SetOnChangeInCorners(null);
        Messenger.RemoveListener<string>(SceneEventType.CITY_ZOOMING_SPEED, UpdateCameraZoomingSpeed);
    }

    bool IsLeftToPlayer => !isTweening && !isCameraControling;

    /// <summary>The bounds of the view; null when the scene names no rectangle for this mode, and the view may go anywhere.</summary>
    ViewBox? Background => BoxOf(CurrentBGCorners());

    /// <summary>
    /// Sets the camera up, once: at the start, or earlier when a script asks for a motion in the frame that loads the scene.
    /// </summary>
    void StartOnce()
    {
        if (isStarted)
            return;
        isStarted = true;
        main = GetComponent<Camera>();
        Transform.Position = initPos ?? new(posX, posY, posZ);
        main?.OrthographicSize = orSize;
        isUpdateLoadMap = true;
        CheckBackground();
        MeasureView();
        Messenger.AddListener<string>(SceneEventType.CITY_ZOOMING_SPEED, UpdateCameraZoomingSpeed);
    }

    void MeasureView()
    {
        if (main != null)
            view = ViewBox.SeenBy(main, ViewInset);
    }

    void SetSize(float size)
    {
        if (main == null)
            return;
        main.OrthographicSize = size;
        OnResized();
    }

    void OnResized()
    {
        AnnounceSize();
        isUpdateLoadMap = true;
    }

    void AnnounceSize()
    {
        if (mapManager == null)
            return;
        float size = GetOrthSize();
        mapManager.SetUIScale(uiScaleBaseSize / size * uiScaleParam);
        mapManager.CameraZoom(Transform.Position);
        mapManager.CameraZoomSize(size);
    }

    /// <summary>Pushes the view back into the background. Along an axis on which the view shows all of the background, it stays.</summary>
    void KeepInBounds()
    {
        if (main == null || Background is not { } bounds)
            return;
        MeasureView();
        var push = view.PushFrom(bounds);
        if (push == Vector2.Zero)
            return;
        Transform.Position += new Vector3(push, 0);
        view = view.Moved(push);
        isUpdateLoadMap = true;
    }

    void CheckBackground()
    {
        if (isUpdateLoadMap && loadmap != null)
            loadmap.DoCheck = true;
        isUpdateLoadMap = false;
    }

    static ViewBox? BoxOf(Transform[]? rect) =>
        rect is [{ } leftTop, { } rightBottom, ..] ? ViewBox.Between(leftTop.Position, rightBottom.Position) : null;

    static bool IsBetween(float value, float low, float high) => value > low && value < high;
}
