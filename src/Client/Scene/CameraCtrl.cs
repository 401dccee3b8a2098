using kq.evt;
using kq.model;

/// <summary>
/// The camera of the 3D scenes: presets, moves, shakes and clips. The parent of its object, the root, carries offsets of its own. The
/// camera's tweens run on real time, one at a time; shakes and moves along curves on the game's clock.
/// </summary>
[LuaVisible("CameraCtrl")]
public partial class CameraCtrl : Component
{
    /// <summary>The controller that started last; <see cref="main"/> is its camera.</summary>
    public static CameraCtrl? Instance { get; private set; }
    public static Camera? main;
    public static bool isshakeCamera;

    /// <summary>Middle of the scene, as the last preset or battle had it.</summary>
    public Vector3 center = new(0, 0.87f, 0);
    public float maxFov = 80;
    public float minFov = 50;

    /// <summary>Pitch, as it was last set.</summary>
    public float rotateX = 30;
    public int _battleType;
    public bool debug;
    public bool dragging;
    public bool dragable = true;
    public Transform? CameraRoot;
    public Vector3 PosOffset;
    public Vector3 RotateOffset;

    /// <summary>The position that presets store. The camera only goes there with a later move.</summary>
    Vector3 pose;
    Vector3 battleRotation = new(41.46f, 0, 0);
    Vector3 battlePose = new(-22.68f, 9.3f, -10.1f);
    Camera cam;
    Animator? animator;
    CameraEffect? cameraEffect;

    public Transform Trans => Transform;

    /// <summary>
    /// Shows the camera, which a cinematic may have hidden, and subscribes again: a restart empties the event bus and the timers. What the
    /// former run has begun ends in silence.
    /// </summary>
    [Callable, LuaHidden]
    public void OnRestart()
    {
        tweenEnd = null;
        StopTween();
        DropClip();
        closeUp?.Drop();
        rootMove?.Drop();
        SetCameraEnable(true);
        cameraEventLister();
    }

    /// <summary>Subscribes to the battle events, once however often it is called, and ends a running shake.</summary>
    public void cameraEventLister()
    {
        removeShakeCamera(true);
        Messenger.AddListener<SceneInfo>(UILayerEvent.ENTER_DUP, OnEnterDup);
        Messenger.AddListener(BattleEventType.BATTLE_PAUSE, BattlePause);
        Messenger.AddListener(BattleEventType.BATTLE_CONTINUE, BattleContinue);
    }

    public void SetBackColor(float r, float g, float b, float a) => cam.Background = new Color(r, g, b, a);

    public void SetCameraEnable(bool bIs) => GameObject.SetActive(bIs);

    /// <summary>Whether the pointer is over the interface.</summary>
    public bool CheckGuiRaycastObjects() => EventSystem.Current?.IsPointerOver() ?? false;

    // the camera's root (its parent object)

    public void SetPosOffset(Vector3 _pos)
    {
        rootMove?.GiveWay();
        PosOffset = _pos;
        if (CameraRoot != null)
            CameraRoot.LocalPosition = _pos;
    }

    public void SetRotateOffset(Vector3 _rotate)
    {
        RotateOffset = _rotate;
        if (CameraRoot != null)
            CameraRoot.LocalEulerAngles = _rotate;
    }

    public void ResetOffset()
    {
        SetPosOffset(PosOffset);
        SetRotateOffset(RotateOffset);
    }

    public void ResetOffsetZero()
    {
        SetPosOffset(default);
        SetRotateOffset(default);
    }

    protected override void OnStart()
    {
        cameraEventLister();
        main = cam = GetComponent<Camera>()!;
        CameraRoot = Transform.Parent;
        animator = GetComponent<Animator>();
        cameraEffect = GetComponent<CameraEffect>();
        Instance = EffectUtil.cameraCtrl = this;
    }

    protected override void OnDestroyed()
    {
        Messenger.RemoveListener<SceneInfo>(UILayerEvent.ENTER_DUP, OnEnterDup);
        Messenger.RemoveListener(BattleEventType.BATTLE_PAUSE, BattlePause);
        Messenger.RemoveListener(BattleEventType.BATTLE_CONTINUE, BattleContinue);
        removeShakeCamera(true);
    }

    /// <summary>Takes the camera's battle position and rotation from the map's row, if there is one.</summary>
    void OnEnterDup(SceneInfo info)
    {
        if (ConfigAsset.Instance.GetById<MapConfig>(info.sceneId) is not { } map)
            return;
        battleRotation = new Vector3(map.RotateX, map.RotateY, 0);
        battlePose = new Vector3(map.PosX, map.PosY, map.PosZ);
    }
}
