/// <summary>
/// The input of the 3D main city: tells which building was tapped and where a building lies on the interface, and lets the tilt of the
/// device slide the camera a little. Drags move nothing.
/// </summary>
[LuaVisible("MainSceneDragger")]
public partial class MainSceneDragger : CustomDrager
{
    const string BuildingPrefix = "C_neicheng_";

    /// <summary>World units that the camera slides for a unit of gravity.</summary>
    const float TiltReach = 20;
    const float DegreesPerWheelUnit = 0.5f;

    /// <summary>Seconds that the gyroscope gets before its reading is taken as the rest position.</summary>
    const float GyroSettling = 0.5f;

    public static MainSceneDragger? instance;

    public LuaFunctionRef? onClick;

    // Scenes and scripts may set the fields below; nothing here reads them.
    [Authored]
    public float baseY;

    [Authored]
    public float maxX = -251;

    [Authored]
    public float minX = -281;

    [Authored]
    public float maxZ = 221;

    [Authored]
    public float minZ = 183;

    [Authored]
    public Transform?[] MapBGCorners = new Transform?[4];

    [Authored]
    public Transform? baseTrans;
    public Vector3 startDragPt;
    public Vector3 startCameraPos;
    public Vector3 moveVector;

    /// <summary>The most tilt that counts, on each axis.</summary>
    [Authored]
    public float offsetMax = 0.1f;

    /// <summary>The widest field of view of the wheel, unless the scene came with a wider one.</summary>
    [Authored]
    public float Max_Size = 20;

    [Authored]
    public float Min_Size = 1;

    public Camera? mainCamera;
    public Transform? cameraTrans;
    public MainCityCtrl? cameraCtrl;
    public GameObject? bgTrans;
    public Transform? neichengTrm;

    /// <summary>Whether the camera follows the tilt.</summary>
    public bool open;

    /// <summary>Whether a drag is under way. The camera does not follow the tilt meanwhile.</summary>
    public bool dragging;

    /// <summary>The gravity of the rest position.</summary>
    public Vector3 offSet;

    /// <summary>The tilt that the camera shows.</summary>
    public Vector3 nowVector;

    /// <summary>Where the camera stands without tilt.</summary>
    public Vector3 oldVector;

    /// <summary>The corners of the view at the distance of the background: top left, top right, bottom left, bottom right.</summary>
    public Vector3[] corners = new Vector3[4];

    float sceneFieldOfView;

    /// <summary>The task that waits for the gyroscope after <see cref="Open"/>, and then sets <see cref="open"/>.</summary>
    TaskHandle? opening;

    /// <summary>Finds the city and its camera; false while there is no city.</summary>
    public bool CheckMainCamera()
    {
        if (MainCityCtrl.instance is not { } city)
            return false;
        if (mainCamera == null)
        {
            mainCamera = city.GetComponent<Camera>();
            sceneFieldOfView = mainCamera?.FieldOfView ?? 0;
        }
        cameraCtrl = city;
        cameraTrans = city.Transform;
        if (neichengTrm == null)
            neichengTrm = GameObject.Find("neicheng")?.Transform;
        return true;
    }

    [LuaHidden]
    public override void OnEndDrag(EventData pos)
    {
        dragging = false;
        open = true;
    }

    [LuaHidden]
    public override void OnPointerClick(EventData pos)
    {
        if (!CheckMainCamera() || mainCamera == null || !Physics.Raycast(mainCamera.ScreenToRay(pos.pos.AsVector2()), out var hit))
            return;
        if (hit.GameObject!.Name.Split('_') is [_, _, var id, ..])
            Messenger.Broadcast(MainCityEventType.CLICK_BUILDING, id);
    }

    /// <summary>Broadcasts where the building with this id lies on the root canvas.</summary>
    public void GetCityPos(string name)
    {
        if (GameObject.Find(BuildingPrefix + name) is not { } building)
        {
            LoggerHelper.Error("找不到建筑，id is->" + name);
            return;
        }
        if (!CheckMainCamera() || mainCamera == null || TouchPos.getUIRoot() is not { } canvas)
            return;
        var onScreen = mainCamera.WorldToScreen(building.Transform.Position).AsVector2();
        canvas.GameObject.Rect!.ScreenPointToLocal(onScreen, canvas.Camera, out var onCanvas);
        Messenger.Broadcast(MainCityEventType.RETURN_POSITION, onCanvas);
    }

    /// <summary>Begins to follow the tilt from where camera and device are now. Does nothing without a gyroscope.</summary>
    public void Open()
    {
        if (!Input.Gyro.Supported || !CheckMainCamera())
            return;
        oldVector = cameraTrans!.Position;
        nowVector = Vector3.Zero;
        moveVector = Vector3.Zero;
        Input.Gyro.Enabled = true;
        StopTask(opening);
        opening = StartTask(TakeRestPosition());
    }

    /// <summary>Stops following the tilt. The camera stays where it is.</summary>
    public void Close()
    {
        StopTask(opening);
        nowVector = Vector3.Zero;
        offSet = Vector3.Zero;
        open = false;
    }

    public void updateGyro()
    {
        var tilt = Input.Gyro.Gravity - offSet;
        if (!open || tilt == nowVector || cameraTrans == null)
            return;
        nowVector = new Vector3(Math.Clamp(tilt.X, -offsetMax, offsetMax), Math.Clamp(tilt.Y, -offsetMax, offsetMax), 0);
        cameraTrans.Position = oldVector + TiltReach * nowVector;
        DrawCorners();
        CheckCamearPos();
    }

    /// <summary>Renews <see cref="corners"/>.</summary>
    public void DrawCorners()
    {
        if (bgTrans == null)
            bgTrans = GameObject.Find(BuildingPrefix + "bg");
        if (mainCamera != null && bgTrans != null)
            corners = GetCorners(Vector3.Distance(mainCamera.Transform.Position, bgTrans.Transform.Position));
    }

    /// <summary>The corners of the view at that distance, in the order of <see cref="corners"/>.</summary>
    public Vector3[] GetCorners(float distance)
    {
        if (mainCamera == null)
            return corners;
        var eye = mainCamera.Transform;
        float halfHeight = MathF.Tan(float.DegreesToRadians(mainCamera.FieldOfView / 2)) * distance;
        var up = eye.Up * halfHeight;
        var right = eye.Right * halfHeight * mainCamera.Aspect;
        var middle = eye.Position + eye.Forward * distance;
        return [middle - right + up, middle + right + up, middle - right - up, middle + right - up];
    }

    /// <summary>Moves the camera sideways so that its view is back between the city's edge markers. Always returns true.</summary>
    public bool CheckCamearPos()
    {
        if (cameraTrans == null || cameraCtrl is not { leftTopGo: { } left, rightBottomGo: { } right })
            return true;
        float beyondLeft = Math.Max(0, left.Position.X - corners[0].X);
        float beyondRight = Math.Max(0, corners[3].X - right.Position.X);
        cameraTrans.Position += new Vector3(beyondLeft - beyondRight, 0, 0);
        return true;
    }

    /// <summary>Zooms by this frame's turn of the wheel. Whoever wants the zoom calls it every frame.</summary>
    public void HandleMouseWheel()
    {
        float turn = Input.Axis("Mouse ScrollWheel");
        if (mainCamera != null && turn != 0)
            mainCamera.FieldOfView = SetCameraFov(mainCamera.FieldOfView - DegreesPerWheelUnit * turn);
    }

    /// <summary>Returns the nearest field of view that the zoom allows; the camera is not changed.</summary>
    public float SetCameraFov(float curSize) => Math.Max(Min_Size, Math.Min(curSize, Math.Max(Max_Size, sceneFieldOfView)));

    /// <summary>Releases the script function.</summary>
    public void Destroy() => Held.Replace(ref onClick, null);

    protected override void OnStart()
    {
        base.OnStart();
        instance = this;
        dragging = false;
        Messenger.AddListener<string>(MainCityEventType.GET_POSITION, GetCityPos);
    }

    protected override void OnUpdate()
    {
        updateDrag();
        if (!dragging && CheckMainCamera())
            updateGyro();
    }

    protected override void OnDestroyed()
    {
        Messenger.RemoveListener<string>(MainCityEventType.GET_POSITION, GetCityPos);
        Destroy();
        if (ReferenceEquals(instance, this))
            instance = null;
    }

    IEnumerator TakeRestPosition()
    {
        yield return Wait.Seconds(GyroSettling);
        offSet = Input.Gyro.Gravity;
        open = true;
    }
}
