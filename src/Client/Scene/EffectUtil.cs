using kq;
using kq.BattleScene;
using kq.battlescene;

/// <summary>
/// The scripts' way to the scene camera and the two screen effects. Each of the three registers here when it starts, and the last one
/// counts; calls for a missing one do nothing.
/// </summary>
[LuaVisible("EffectUtil")]
public static class EffectUtil
{
    [LuaHidden]
    public static UICameraEffect? uiCameraEffect;

    [LuaHidden]
    public static CameraEffect? cameraEffect;

    [LuaHidden]
    public static CameraCtrl? cameraCtrl;

    public static void StartFadeIn()
    {
        Ui?.StartFadeIn();
        Effect?.StartBlur();
    }

    public static void StartFadeOut()
    {
        Ui?.StartFadeOut();
        Effect?.StopBlur();
    }

    /// <summary>Ends the entry into the main city: uncovers the screen and applies the city's camera preset.</summary>
    public static void EndEnterMain()
    {
        Ui?.StartFadeOut();
        if (Effect == null)
            cameraEffect = Camera.Main?.GetComponent<CameraEffect>();
        if (Effect is { } effect)
        {
            effect.StopBlur();
            effect.isDark = false;
        }
        Ctrl?.RevertMainScene();
        Messenger.Broadcast(UILayerEvent.HIDE_MAP_LOADING);
    }

    public static void BossBattleEnter() => Messenger.Broadcast(SceneEventType.SCENE_CHANGE_NOTICE, "bossbattle");

    public static void ResetCamera(float posX, float posY, float posZ, float rotateX, float rotateY, float fov, int dragable) =>
        Ctrl?.Reset(posX, posY, posZ, rotateX, rotateY, fov, dragable);

    public static void SetfieldOFView(float value) => Ctrl?.SetfieldOFView(value);

    public static void ReverfieldOFView(float value) => Ctrl?.ReverfieldOFView();

    public static void SetBaseFieldOfView(float value) => Ctrl?.SetBaseFieldOfView(value);

    public static CameraCtrl? GetCtrl() => Ctrl;

    public static Transform? GetCameraTrans() => Ctrl?.Transform;

    public static void SetCameraLookAt(float posX, float posY, float posZ, float toX, float toY, float toZ) =>
        Ctrl?.SetCameraLookAt(posX, posY, posZ, toX, toY, toZ);

    public static void DoCameraTween(TweenHandle? t) => Ctrl?.SetTween(t);

    public static void StartImgFade() => Ctrl?.StartImgFade();

    public static void SetCamOffsetPos(Vector3 _pos) => Ctrl?.SetPosOffset(_pos);

    public static void SetCamOffsetRotate(Vector3 _rot) => Ctrl?.SetRotateOffset(_rot);

    public static void SetCameraRootAnim(Vector3 toPos, float duration, LuaFunctionRef? func)
    {
        if (Ctrl is { } ctrl)
            ctrl.SetCameraRootAnim(toPos, duration, func);
        else
            func?.Dispose();
    }

    public static void CamRootResetOffset() => Ctrl?.ResetOffset();

    public static void CamRootResetOffsetZero() => Ctrl?.ResetOffsetZero();

    /// <summary>Replaces the object's <see cref="HomeRoleMoveCtrl"/> with a new one; the text is not used.</summary>
    public static void StartHomeRoleMove(GameObject go, string cfg)
    {
        go.GetComponent<HomeRoleMoveCtrl>()?.OnDespawn(); // else the end of a stroll under way would destroy the model
        GameObjectUtil.GetOrAddComponent(typeof(HomeRoleMoveCtrl), go, true);
    }

    /// <summary>Moves the camera to a unit that uses a skill: to one soldier of a formation, or to the head of a hero.</summary>
    public static void OnUnitSkillCamEffect(uint unitid, float duration, LuaFunctionRef? func)
    {
        var place = FightUtil.curScene is { IsActive: true } scene ? PlaceOf(scene, unitid) : default;
        if (place != Vector3.Zero)
            SetCameraRootAnim(place, duration, func);
        else
            func?.Dispose();
    }

    static Vector3 PlaceOf(IBattleScene scene, uint unitid)
    {
        if (scene.GetUnitById(unitid) is { } unit)
            return unit is SoldierUnit soldiers ? soldiers.GetRandomSoliderPos() : default;
        if (scene.GetRoleById(unitid) is { } role)
            return role.showPos("top")?.Position ?? role.Position;
        return default;
    }

    // a destroyed component counts as null
    static UICameraEffect? Ui => uiCameraEffect != null ? uiCameraEffect : null;
    static CameraEffect? Effect => cameraEffect != null ? cameraEffect : null;
    static CameraCtrl? Ctrl => cameraCtrl != null ? cameraCtrl : null;
}
