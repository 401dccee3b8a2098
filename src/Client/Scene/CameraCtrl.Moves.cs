public partial class CameraCtrl
{
    /// <summary>
    /// With <see cref="offsetY"/> and <see cref="offsetZ"/>, how far the battle camera stands from the point it looks at.
    /// </summary>
    const float offsetX = 5;
    const float offsetY = 2;
    const float offsetZ = 2;

    /// <summary>The camera's current tween; only one runs at a time.</summary>
    TweenHandle? curTween;
    Action? tweenEnd;

    /// <summary>Where the last move along a battlefield ends.</summary>
    Vector3 battleSceneCenterPos;

    /// <summary>Whether the close-up of a skill is running.</summary>
    bool isCameraBig;
    float oldfieldOFView;

    /// <summary>Whether the field of view has left its usual value, or is being tweened away from it.</summary>
    bool setfov;

    // placing at once

    public void SetPos(float x) => center = new Vector3(x, 0.87f, 0);

    /// <summary>Places the camera in front of the part of the battlefield around x.</summary>
    public void SetCameraPos(float x, float _rotateY)
    {
        StopTween();
        center = new Vector3(x, 2.87f, -2);
        SetCameraPosLocal(new(x - offsetX, pose.Y + offsetY, pose.Z - offsetZ), new(rotateX, _rotateY, 0));
    }

    public void SetBossBattleCameraPos(Vector3 pos, Quaternion rotate)
    {
        StopTween();
        Transform.LocalPosition = pos;
        Transform.LocalRotation = rotate;
        cam.FieldOfView = 55;
    }

    public void SetCameraPosLocal(Vector3 pos, Vector3 rot)
    {
        Transform.LocalPosition = pos;
        Transform.LocalEulerAngles = rot;
    }

    public void SetCameraLookAt(float posX, float posY, float posZ, float toX, float toY, float toZ)
    {
        StopTween();
        Transform.LocalPosition = new Vector3(posX, posY, posZ);
        Transform.LookAt(new Vector3(toX, toY, toZ));
    }

    public void Reset(float posX, float posY, float posZ, float rotateX, float rotateY, float fov, int dragable)
    {
        DropClip();
        if (animator != null)
            animator.Enabled = true;
        pose = new Vector3(posX, posY, posZ);
        this.rotateX = rotateX;
        cam.FieldOfView = fov;
        SetCameraPosLocal(pose, new(rotateX, rotateY, 0));
        dragging = false;
        this.dragable = dragable == 1;
    }

    public void SetBasePos(float x, float y, float z)
    {
        if (CameraRoot != null)
            CameraRoot.LocalPosition = new Vector3(x, y, z);
    }

    /// <summary>Stores the position for later moves; the camera does not move now.</summary>
    public void MoveTo(float x, float z) => pose = new Vector3(x, pose.Y, z);

    // tweens

    /// <summary>
    /// Replaces the current tween, which stops where it is. Whether the new tween runs on real or game time is left as it is.
    /// </summary>
    public void SetTween(TweenHandle? t)
    {
        curTween?.Kill();
        isCameraBig = false;
        curTween = t?.Owner(this).OnComplete(OnTweenEnd);
        curTween?.Play();
    }

    /// <summary>Sets the callback for the end of every tween, until another callback is set.</summary>
    public void SetTweenEnd(Action? act) => tweenEnd = act;

    public bool isTweenMoveing() => curTween is { IsPlaying: true };

    public void StopTween() => SetTween(null);

    /// <summary>Moves the camera along to the battle's next stage, and turns it straight ahead in the second half of the move.</summary>
    public void cameraPosTween(float x)
    {
        var from = Transform.LocalPosition;
        var to = new Vector3(offsetX + x, from.Y - offsetY, from.Z + offsetZ);
        var steps = Tween.Sequence();
        steps.Append(Tween.MoveLocal(Transform, to, 3).Ease(Ease.Linear));
        steps.Insert(1.5f, Tween.RotateLocal(Transform, new(battleRotation.X, 0, 0), 1.5f).Ease(Ease.Linear));
        PlayInRealTime(steps.Handle);
        rotateX = 30;
        center = new Vector3(x + 5, 0.87f, 0);
        battleSceneCenterPos = to;
        pose.X = to.X;
    }

    /// <summary>Moves from the end of <see cref="cameraPosTween"/> nearer to the fight, and a little to the side.</summary>
    [LuaHidden]
    public void startCameraMagnify()
    {
        pose = battleSceneCenterPos;
        PlayInRealTime(
            Tween
                .Sequence()
                .Append(Tween.Move(Transform, pose + new Vector3(5, -1.86f, 1.76f), 1).Ease(Ease.OutExpo))
                .Join(Tween.Rotate(Transform, new(30, 340, 0), 1).Ease(Ease.OutExpo))
                .Handle
        );
    }

    /// <summary>Does nothing; scripts still call this method.</summary>
    public void cameraMagnify() { }

    /// <summary>Plays the close-up of a skill: moves near for a moment, to the side of the screen where the skill is.</summary>
    public void skillCameraBig(Vector3 screen)
    {
        if (isCameraBig || isTweenMoveing())
            return;
        pose = Transform.LocalPosition;
        bool right = screen.X > Screen.Width / 2;
        float pitch = Transform.LocalEulerAngles.X;
        var near = pose + new Vector3(right ? 0.5f : -0.5f, -0.5f, 0.5f);
        var move = Tween
            .Sequence()
            .Append(Tween.MoveLocal(Transform, near, 0.5f).Ease(Ease.OutExpo))
            .Wait(0.5f)
            .Append(Tween.MoveLocal(Transform, pose, 0.5f).Ease(Ease.OutExpo));
        var turn = Tween
            .Sequence()
            .Append(Tween.RotateLocal(Transform, new(pitch, right ? 0 : 359, 0), 0.5f).Ease(Ease.OutExpo))
            .Wait(0.5f)
            .Append(Tween.RotateLocal(Transform, new(pitch, 0, 0), 0.5f).Ease(Ease.OutExpo));
        PlayInRealTime(Tween.Sequence().Append(move.Handle).Join(turn.Handle).Handle);
        isCameraBig = true;
    }

    /// <summary>Allows the next close-up of a skill.</summary>
    [LuaHidden]
    public void cameraRestoreComplete() => isCameraBig = false;

    // field of view

    public void SetfieldOFView(float endFov)
    {
        setfov = true;
        oldfieldOFView = cam.FieldOfView;
        PlayInRealTime(
            Tween
                .Value(
                    () => cam.FieldOfView,
                    fov =>
                    {
                        if (setfov)
                            cam.FieldOfView = fov;
                    },
                    endFov,
                    1
                )
                .Ease(Ease.OutExpo)
        );
    }

    /// <summary>Restores the earlier field of view at once, even when the tween of <see cref="SetfieldOFView"/> has not ended.</summary>
    public void ReverfieldOFView()
    {
        setfov = false;
        cam.FieldOfView = oldfieldOFView;
    }

    public void SetBaseFieldOfView(float _fov)
    {
        StopTween();
        cam.FieldOfView = oldfieldOFView = _fov;
    }

    public void test() => SetfieldOFView(10);

    void PlayInRealTime(TweenHandle own) => SetTween(own.Unscaled());

    void BattlePause() => curTween?.Pause();

    void BattleContinue() => curTween?.Play();

    void OnTweenEnd()
    {
        curTween = null;
        isCameraBig = false;
        tweenEnd?.Invoke();
    }
}
