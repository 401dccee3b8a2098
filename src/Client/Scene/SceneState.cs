/// <summary>
/// Resets the static state of scenes and cameras for a restart. The cameras themselves belong to the first scene and stay.
/// </summary>
static class SceneState
{
    public static void Reset()
    {
        CameraCtrl.isshakeCamera = false;
        rpg.RpgSceenController.Reset();
        CreateRoleUtil.Reset();
    }
}
