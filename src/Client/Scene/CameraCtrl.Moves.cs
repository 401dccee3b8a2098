// The last order holds: whoever places the camera or begins to move it first ends what would carry it away again, and scripts hear of that end.
// Only a tween that is replaced or stopped ends where it is, without a word. Side by side run:
// - a tween and a later close-up, which returns to wherever the tween has brought the camera;
// - a clip and a tween that moves something else;
// - a move and a zoom. Only the later one tells of its end: scripts begin the next stage then, and would begin it twice.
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

    /// <summary>The one current tween. A new one is a script's, until the controller says more of it.</summary>
    TweenHandle? curTween
    {
        get;
        set
        {
            field = value;
            reached = null;
            isCameraBig = false;
        }
    }

    /// <summary>Where the last step of a move of the controller's own has put the camera; null while the current tween is no such move.</summary>
    Vector3? reached;

    /// <summary>Whether the current tween is the close-up of a skill.</summary>
    bool isCameraBig;

    /// <summary>The tween or zoom ordered last; null when a later order has stopped the camera.</summary>
    TweenHandle? latest;
    Action? tweenEnd;

    /// <summary>Where the last move along a battlefield ends.</summary>
    Vector3 battleSceneCenterPos;

    // placing at once

    public void SetPos(float x) => center = new Vector3(x, 0.87f, 0);

    /// <summary>Places the camera in front of the part of the battlefield around x.</summary>
    public void SetCameraPos(float x, float _rotateY)
    {
        StopMove();
        latest = null;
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
        if (IsZoomLater && curTween is not { IsStepping: true })
            StopMove();
        closeUp?.IsPlaced = true;
        Transform.LocalPosition = pos;
        Transform.LocalEulerAngles = rot;
    }

    public void SetCameraLookAt(float posX, float posY, float posZ, float toX, float toY, float toZ)
    {
        StopMove();
        latest = null;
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

    /// <summary>Called first by whoever places the camera: ends what moves it. A tween that places the camera in its own steps goes on.</summary>
    void TakeCamera()
    {
        EndMoves(tween => !tween.IsStepping);
        closeUp?.IsPlaced = true;
    }

    /// <summary>
    /// Completes a clip or close-up. Scripts hear of the end; the moves that they begin then belong to the order before, and end likewise.
    /// </summary>
    /// <param name="tweens">Which tweens are completed as well; none by default.</param>
    void EndMoves(Predicate<TweenHandle>? tweens = null)
    {
        tweens ??= _ => false;
        for (int ended = 0; ended < LONGEST_CHAIN; ended++)
        {
            if (clip != null)
                CutClip();
            else if (closeUp is { IsOnItsWay: true })
                closeUp.Finish();
            else if (curTween is { IsAlive: true } && tweens(curTween))
                curTween.Complete();
            else
                return;
        }
        // a chain without an end, such as a clip that always begins anew
        DropClip();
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
            EndMoves();
        else
            zoom?.Kill();
        StopMove();
        latest = curTween = t?.Owner(this).OnEnd(OnTweenEnd);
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
    }

    /// <summary>
    /// Whether a zoom was ordered during the current tween, which then ends as soon as a script places the camera, and without a word.
    /// </summary>
    bool IsZoomLater => curTween != null && curTween != latest;

    /// <summary>
    /// Ends a move of the controller's own, whose place the camera first reaches, since nobody else would bring it there. When somebody has
    /// placed the camera meanwhile, it stays. Returns whether scripts wait for the end.
    /// </summary>
    bool EndOwnMove()
    {
        if (!IsOwnMoveRunning)
            return false;
        if (!IsPlacedByOthers)
            curTween!.Complete(callbacks: false);
        bool isAwaited = !IsZoomLater;
        StopMove();
        return isAwaited;
    }

    bool IsOwnMoveRunning => curTween is { IsAlive: true } && reached != null;

    /// <summary>Whether somebody has placed the camera since the last step of the controller's own move. A close-up goes its way beside it.</summary>
    bool IsPlacedByOthers => Transform.LocalPosition != reached && closeUp is not { IsOnItsWay: true };

    /// <summary>Moves the camera along to the battle's next stage, and turns it straight ahead in the second half of the move.</summary>
    public void cameraPosTween(float x)
    {
        EndMoves();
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
        EndMoves();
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

    /// <summary>Plays a tween of the controller's own, in real time.</summary>
    void Move(TweenHandle own)
    {
        SetTween(own.Unscaled().OnStep(() => reached = Transform.LocalPosition));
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

    void OnTweenEnd()
    {
        if (curTween is { IsPlaying: true })
            return; // a tween of earlier, which a script has played again
        bool isAwaited = !IsZoomLater;
        curTween = null;
        if (isAwaited)
            tweenEnd?.Invoke();
    }
}
