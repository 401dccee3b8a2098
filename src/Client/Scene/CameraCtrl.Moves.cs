public partial class CameraCtrl
{
    /// <summary>
    /// With <see cref="offsetY"/> and <see cref="offsetZ"/>, how far the battle camera stands from the point it looks at.
    /// </summary>
    const float offsetX = 5;
    const float offsetY = 2;
    const float offsetZ = 2;

    /// <summary>When the camera is placed, so many moves are ended, each begun by the end callback of the one before.</summary>
    const int LONGEST_CHAIN = 20;

    /// <summary>The camera's current tween; only one runs at a time, with a zoom beside it if it moves the camera.</summary>
    TweenHandle? curTween;
    TweenHandle? zoom;

    /// <summary>The last tween by which the controller itself brings the camera to its place, and where its last step has put the camera.</summary>
    TweenHandle? ownMove;
    Vector3 reached;

    /// <summary>
    /// Whether a zoom was ordered during the current move, which then ends as soon as a script places the camera, and without a word.
    /// </summary>
    bool givesWay;

    /// <summary>
    /// Whether the camera has got no other order since the last zoom. Of a move and a zoom side by side only the later one tells of its end:
    /// scripts begin the next stage then, and would begin it twice.
    /// </summary>
    bool isZoomLast;
    Action? tweenEnd;

    /// <summary>Where the last move along a battlefield ends.</summary>
    Vector3 battleSceneCenterPos;

    /// <summary>Whether the close-up of a skill is running.</summary>
    bool isCameraBig;
    float oldfieldOFView;

    /// <summary>Whether the field of view has left its usual value, or is being tweened away from it.</summary>
    bool setfov;

    /// <summary>The field of view that a zoom on its way has reached; null when the last zoom has ended.</summary>
    float? zoomed;

    // placing at once

    public void SetPos(float x) => center = new Vector3(x, 0.87f, 0);

    /// <summary>Places the camera in front of the part of the battlefield around x.</summary>
    public void SetCameraPos(float x, float _rotateY)
    {
        StopMove();
        isZoomLast = false;
        TakeCamera();
        center = new Vector3(x, 2.87f, -2);
        SetCameraPosLocal(new(x - offsetX, pose.Y + offsetY, pose.Z - offsetZ), new(rotateX, _rotateY, 0));
    }

    public void SetBossBattleCameraPos(Vector3 pos, Quaternion rotate)
    {
        StopTween();
        TakeCamera();
        Transform.LocalPosition = pos;
        Transform.LocalRotation = rotate;
        SetView(55);
    }

    /// <summary>
    /// Places the camera and ends no move, since scripts call this in each step of a tween of their own. Only a move with a zoom beside it ends:
    /// scripts zoom and place the camera in one go.
    /// </summary>
    public void SetCameraPosLocal(Vector3 pos, Vector3 rot)
    {
        if (givesWay && curTween is not { IsStepping: true })
            StopMove();
        closeUp?.IsPlaced = true;
        Transform.LocalPosition = pos;
        Transform.LocalEulerAngles = rot;
    }

    public void SetCameraLookAt(float posX, float posY, float posZ, float toX, float toY, float toZ)
    {
        StopMove();
        isZoomLast = false;
        TakeCamera();
        Transform.LocalPosition = new Vector3(posX, posY, posZ);
        Transform.LookAt(new Vector3(toX, toY, toZ));
    }

    public void Reset(float posX, float posY, float posZ, float rotateX, float rotateY, float fov, int dragable)
    {
        TakeCamera();
        DropClip();
        if (animator != null)
            animator.Enabled = true;
        pose = new Vector3(posX, posY, posZ);
        this.rotateX = rotateX;
        SetView(fov);
        SetCameraPosLocal(pose, new(rotateX, rotateY, 0));
        dragging = false;
        this.dragable = dragable == 1;
    }

    public void SetBasePos(float x, float y, float z)
    {
        rootMove?.GiveWay();
        if (CameraRoot != null)
            CameraRoot.LocalPosition = new Vector3(x, y, z);
    }

    /// <summary>Stores the position for later moves; the camera does not move now.</summary>
    public void MoveTo(float x, float z) => pose = new Vector3(x, pose.Y, z);

    /// <summary>
    /// Called first by whoever places the camera: ends what moves it, which would carry it away again. A tween that places the camera in its
    /// own steps goes on.
    /// </summary>
    void TakeCamera()
    {
        EndMoves(closeUps: true, tweens: tween => !tween.IsStepping);
        closeUp?.IsPlaced = true;
    }

    /// <summary>
    /// Completes what moves the camera. Scripts hear of the end; the moves that they begin then belong to the order before, and end likewise.
    /// </summary>
    /// <param name="tweens">Which tweens end.</param>
    void EndMoves(bool closeUps, Predicate<TweenHandle> tweens)
    {
        for (int ended = 0; ended < LONGEST_CHAIN; ended++)
        {
            if (clip != null)
                CutClip();
            else if (closeUps && closeUp is { IsOnItsWay: true })
                closeUp.Finish();
            else if (curTween is { IsAlive: true } && tweens(curTween))
                curTween.Complete();
            else
                return;
        }
        // a chain without an end, such as a clip that always begins anew
        DropClip();
        if (closeUps)
            closeUp?.Drop();
        if (curTween != null && tweens(curTween))
            StopMove();
    }

    // tweens

    /// <summary>
    /// Replaces the current tween, which stops where it is. Whether the new tween runs on real or game time is left as it is.
    /// </summary>
    public void SetTween(TweenHandle? t)
    {
        if (t?.Moves(Transform) == true)
            EndMoves(closeUps: true, tweens: _ => false);
        else
            zoom?.Kill();
        StopMove();
        isZoomLast = false;
        curTween = t?.Owner(this).OnEnd(OnTweenEnd);
        curTween?.Play();
    }

    /// <summary>Sets the callback for the end of every tween, until another callback is set.</summary>
    public void SetTweenEnd(Action? act) => tweenEnd = act;

    public bool isTweenMoveing() => curTween is { IsPlaying: true } || zoom is { IsPlaying: true };

    public void StopTween() => SetTween(null);

    /// <summary>Stops the current tween where it is, and leaves a zoom alone.</summary>
    void StopMove()
    {
        curTween?.Kill();
        curTween = null;
        isCameraBig = givesWay = false;
    }

    /// <summary>
    /// Ends a move of the controller's own, whose place the camera first reaches, since nobody else would bring it there. When somebody has
    /// placed the camera meanwhile, it stays. Returns whether scripts wait for the end.
    /// </summary>
    bool EndOwnMove()
    {
        if (!IsOwnMoveRunning)
            return false;
        if (!IsPlacedByOthers)
            ownMove!.Complete(callbacks: false);
        bool isAwaited = !givesWay;
        StopMove();
        return isAwaited;
    }

    bool IsOwnMoveRunning => curTween is { IsAlive: true } && ReferenceEquals(curTween, ownMove);

    /// <summary>Whether somebody has placed the camera since the last step of the controller's own move. A close-up goes its way beside it.</summary>
    bool IsPlacedByOthers => Transform.LocalPosition != reached && closeUp is not { IsOnItsWay: true };

    /// <summary>Moves the camera along to the battle's next stage, and turns it straight ahead in the second half of the move.</summary>
    public void cameraPosTween(float x)
    {
        EndMoves(closeUps: true, tweens: _ => false);
        var from = Transform.LocalPosition;
        var to = new Vector3(offsetX + x, from.Y - offsetY, from.Z + offsetZ);
        var steps = Tween.Sequence();
        steps.Append(Tween.MoveLocal(Transform, to, 3).Ease(Ease.Linear));
        steps.Insert(1.5f, Tween.RotateLocal(Transform, new(battleRotation.X, 0, 0), 1.5f).Ease(Ease.Linear));
        Move(steps.Handle);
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
        Move(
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
        EndMoves(closeUps: true, tweens: _ => false);
        SwingBack(); // else the close-up would end in a shake's swing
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
        Move(Tween.Sequence().Append(move.Handle).Join(turn.Handle).Handle);
        isCameraBig = true;
    }

    /// <summary>Allows the next close-up of a skill.</summary>
    [LuaHidden]
    public void cameraRestoreComplete() => isCameraBig = false;

    // field of view

    /// <summary>Zooms beside a move of the camera, and in place of any other tween.</summary>
    public void SetfieldOFView(float endFov)
    {
        if (IsOwnMoveRunning && IsPlacedByOthers)
            StopMove();
        if (cam.FieldOfView != zoomed) // a zoom that replaces another on its way goes back to where the first began
            oldfieldOFView = cam.FieldOfView;
        zoom?.Kill();
        if (curTween?.Moves(Transform) != true)
            StopMove(); // it may change the field of view
        setfov = true;
        zoomed = cam.FieldOfView;
        zoom = Tween
            .Value(
                () => cam.FieldOfView,
                fov =>
                {
                    if (setfov)
                        zoomed = cam.FieldOfView = fov;
                },
                endFov,
                1
            )
            .Ease(Ease.OutExpo)
            .Unscaled()
            .Owner(this)
            .OnEnd(OnZoomEnd);
        givesWay = curTween != null;
        isZoomLast = true;
    }

    /// <summary>
    /// Restores the field of view from before <see cref="SetfieldOFView"/> at once, even when that tween has not ended. Without any zoom before,
    /// the view stays.
    /// </summary>
    public void ReverfieldOFView()
    {
        if (oldfieldOFView > 0)
            SetView(oldfieldOFView);
    }

    /// <summary>Sets the view of a scene at once, and ends the current tween.</summary>
    public void SetBaseFieldOfView(float _fov)
    {
        EndOwnMove();
        StopTween();
        oldfieldOFView = _fov;
        SetView(_fov);
    }

    public void test() => SetfieldOFView(10);

    /// <summary>Sets the field of view for good; a zoom on its way changes it no more.</summary>
    void SetView(float fov)
    {
        setfov = false;
        zoomed = null;
        cam.FieldOfView = fov;
    }

    /// <summary>Plays a tween of the controller's own, in real time.</summary>
    void Move(TweenHandle own)
    {
        SetTween(own.Unscaled().OnStep(() => reached = Transform.LocalPosition));
        ownMove = own;
        reached = Transform.LocalPosition;
    }

    void BattlePause()
    {
        curTween?.Pause();
        zoom?.Pause();
    }

    void BattleContinue()
    {
        curTween?.Play();
        zoom?.Play();
    }

    void OnZoomEnd()
    {
        zoomed = null;
        if (isZoomLast)
            tweenEnd?.Invoke();
    }

    void OnTweenEnd()
    {
        if (curTween is { IsPlaying: true })
            return; // a tween of earlier, which a script has played again
        bool isLast = !givesWay;
        curTween = null;
        isCameraBig = givesWay = false;
        if (isLast)
            tweenEnd?.Invoke();
    }
}
