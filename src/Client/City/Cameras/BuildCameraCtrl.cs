using kq.city;

/// <summary>The orthographic camera of the home city: it stays inside the background, follows fingers and wheel, and makes scripted moves.</summary>
[LuaVisible, Authored]
public partial class BuildCameraCtrl : PinchCamera
{
    /// <summary>The bounds mode that has size limits of its own.</summary>
    const int OnlyMyCity = 2;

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

    /// <summary>The map is moving the view: no spring-back, no correction into the bounds.</summary>
    public bool isCameraControling;
    public bool InMyCity;

    public float CurrentMinSize => Limits.Min;
    public float CurrentMaxSize => Limits.Max;
    public float CurrentMinSize2 => Limits.HardMin;
    public float CurrentMaxSize2 => Limits.HardMax;
    public bool IsTweeningOrMoving => NotBuilt.Answer<bool>();
    public bool isDragging => NotBuilt.Answer<bool>();

    protected override Camera? ZoomedCamera => main;

    protected override ZoomLimits Limits =>
        corners_mode == OnlyMyCity
            ? new(Min_CitySize, Max_CitySize, Min_CitySize2, Max_CitySize2)
            : new(Min_Size, Max_Size, Min_Size2, Max_Size2);

    protected override bool IsZoomStopped => mapManager != null && mapManager.stopCameraZoom;

    public void SetCornersMode(int mode) => corners_mode = mode;

    public Transform[]? CurrentBGCorners() => NotBuilt.Answer<Transform[]?>();

    public void InitPosition(Vector3 pos) => NotBuilt.Log();

    public Vector3[]? GetCorners(float distance) => NotBuilt.Answer<Vector3[]?>();

    public bool CheckInCorners(Transform[] rect) => NotBuilt.Answer<bool>();

    public void CheckInCorners() => NotBuilt.Log();

    public void SetOnChangeInCorners(LuaFunctionRef? callback) => NotBuilt.Log();

    public void StartTween(bool isTween, LuaFunctionRef? callback) => NotBuilt.Log();

    public void StartTween2(float size, LuaFunctionRef? callback) => NotBuilt.Log();

    public void MoveToMapPoint(Vector2 pos, float time) => NotBuilt.Log();

    public void MoveToMapPointWithLuaCallback(Vector2 pos, float time, LuaFunctionRef? callback) => NotBuilt.Log();

    [LuaHidden]
    public void MoveToMapPointWithCallback(Vector2 pos, float time, Callback? onComplete) => NotBuilt.Log();

    public int IsInViewRect(float x, float y, float minXChange, float minYChange) => NotBuilt.Answer<int>();

    public float GetViewXChange(float x, float minXChange) => NotBuilt.Answer<float>();

    public float GetViewYChange(float y, float minYChange) => NotBuilt.Answer<float>();

    public float GetOrthSize() => NotBuilt.Answer<float>();

    public void setCameraCanDrag(bool value) => NotBuilt.Log();

    public void ClearDrapStatus() => NotBuilt.Log();

    public void ResetStatus() => NotBuilt.Log();

    public bool CheckGuiRaycastObjects() => NotBuilt.Answer<bool>();

    public bool CheckGuiRaycastObjects(int touchIndex) => NotBuilt.Answer<bool>();

    public bool CheckGuiRaycastObjects(int[] touchIndexes) => NotBuilt.Answer<bool>();

    public bool HandleMouseWheel() => NotBuilt.Answer<bool>();

    protected override bool IsTouchBlocked(int touchIndex) => CheckGuiRaycastObjects(touchIndex);

    protected override void StepDrag() => NotBuilt.Log();

    protected override void EndDrag() => ResetStatus();
}
