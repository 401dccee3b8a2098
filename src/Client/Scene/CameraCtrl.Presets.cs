public partial class CameraCtrl
{
    const float mainFov = 40;
    const float fortressFov = 35;
    const float guildFov = 35;
    const float loginFov = 35;
    static readonly Vector3 middle = new(0, 0.87f, 0);

    /// <summary>The preset applied last.</summary>
    string _curSceneType = "MainScene";

    /// <summary>
    /// Applies the preset of the 3D main city. On the first entry a clip flies the camera in, later it glides to its place.
    /// </summary>
    public void RevertMainScene()
    {
        StopTween();
        TakeCamera();
        DropClip();
        if (animator != null)
            animator.Enabled = true;
        center = middle;
        Apply("MainScene", mainFov, 42.9f, 334.8f, new(24.13f, 50.2f, -26.3f));
        dragging = false;
        dragable = true;
        if (cameraEffect is not { initEnd: true })
            Move(Tween.MoveLocal(Transform, pose, 2).Ease(Ease.OutExpo));
    }

    public void RevertBattleScene() => Apply("BattleScene", null, battleRotation.X, battleRotation.Y, battlePose with { X = pose.X });

    public void RevertFortressScene()
    {
        center = middle;
        Apply("FortressScene", fortressFov, 41.1f, 0, new(9.82f, 29.8f, -50.67f));
    }

    public void RevertGuildScene()
    {
        center = middle;
        Apply("GuildScene", guildFov, 41.1f, 0, new(9.82f, 29.8f, -50.67f));
    }

    public void RevertGuildDivinationScene()
    {
        center = middle;
        Apply("GuildDivinationScene", guildFov, 8.6f, -90, new(4.46f, 1.66f, 0));
    }

    public void ReverLoginScene()
    {
        if (animator != null)
            animator.Enabled = true;
        cam.Background = Color.FromBytes(255, 233, 206, 5);
        Apply("LoginScene", loginFov, 5.95f, 0, new(-0.83f, 17.2f, -42.6f));
    }

    /// <summary>
    /// Applies a preset. Field of view and rotation change at once; the position is only stored. A move to the place of another scene ends.
    /// </summary>
    void Apply(string sceneType, float? fov, float pitch, float yaw, Vector3 place)
    {
        bool isEndAwaited = _curSceneType != sceneType && EndOwnMove();
        _curSceneType = sceneType;
        if (fov is { } view)
            SetView(view);
        rotateX = pitch;
        Transform.LocalEulerAngles = new Vector3(pitch, yaw, 0);
        pose = place;
        Messenger.Broadcast(SceneEventType.SCENE_CHANGE_NOTICE, sceneType);
        if (isEndAwaited)
            CallEnd(tweenEnd, "move");
    }
}
