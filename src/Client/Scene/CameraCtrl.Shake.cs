public partial class CameraCtrl
{
    const int SHAKE_INTERVAL = 70;
    const float LONGEST_SHAKE = 3;

    /// <summary>The number of shake requests that have not been removed.</summary>
    int shakeMaskNum;
    float startShakeTm;

    /// <summary>The camera's rotation before and after the shake's last swing of one degree; null when no swing is to be undone.</summary>
    (Quaternion before, Quaternion after)? swing;
    CurveMove? closeUp;
    CurveMove? rootMove;

    /// <summary>Shakes the camera until <see cref="removeShakeCamera"/> has been called as often, for three seconds at most.</summary>
    public void shakeCamera()
    {
        if (closeUp is { Running: true })
            return;
        shakeMaskNum++;
        if (isshakeCamera)
            return;
        isshakeCamera = true;
        startShakeTm = Time.Now;
        TimerManager2.AddTimer(0, SHAKE_INTERVAL, Shake);
    }

    public void removeShakeCamera(bool isAllEnd)
    {
        shakeMaskNum = isAllEnd ? 0 : shakeMaskNum - 1;
        if (!isshakeCamera || shakeMaskNum != 0)
            return;
        isshakeCamera = false;
        TimerManager2.DelTimer(Shake);
        SwingBack();
    }

    /// <summary>Moves part of the way towards a position, calls the callback there, and jumps back.</summary>
    public void ScaleUpCamera(Vector3 toPos, float duration, LuaFunctionRef? func)
    {
        EndClips();
        closeUp ??= new(this, "CameraScaleUp", true, () => Transform.LocalPosition, place => Transform.LocalPosition = place);
        closeUp.Begin(Vector3.Lerp(toPos, Transform.LocalPosition, 0.7f), duration, func);
    }

    /// <summary>Moves the root to a place in the world, its offset added, and leaves it there.</summary>
    public void SetCameraRootAnim(Vector3 toPos, float duration, LuaFunctionRef? func)
    {
        if (CameraRoot == null)
        {
            func?.Dispose();
            return;
        }
        rootMove ??= new(this, "CameraRootScaleUp", false, () => CameraRoot.Position, place => CameraRoot.Position = place);
        rootMove.Begin(toPos + PosOffset, duration, func);
    }

    void Shake()
    {
        if (!SwingBack())
        {
            var before = Transform.LocalRotation;
            var angles = Transform.LocalEulerAngles;
            Transform.LocalEulerAngles = new Vector3(angles.X - 1, angles.Y, 0);
            swing = (before, Transform.LocalRotation);
        }
        if (Time.Now - startShakeTm > LONGEST_SHAKE)
            removeShakeCamera(true);
    }

    /// <summary>Takes the last swing back, unless the camera was turned anew meanwhile.</summary>
    bool SwingBack()
    {
        bool hangs = swing is { } last && last.after == Transform.LocalRotation;
        if (hangs)
            Transform.LocalRotation = swing!.Value.before;
        swing = null;
        return hangs;
    }

    /// <summary>A move along a named curve, on the game clock. It goes on while the camera is hidden.</summary>
    /// <param name="returns">Whether the object goes back at the end: to where it was, or to where others have put it meanwhile.</param>
    sealed class CurveMove(CameraCtrl owner, string curveName, bool returns, Func<Vector3> get, Action<Vector3> put)
    {
        TweenHandle? tween;
        LuaFunctionRef? func;

        /// <summary>Whether the end callback is running.</summary>
        bool ending;

        /// <summary>Where the move itself has put the object last.</summary>
        Vector3 reached;

        /// <summary>Where the object is put when the move has ended.</summary>
        Vector3 rest;

        /// <summary>Set by whoever places the object. In the end callback this has the last word.</summary>
        public bool IsPlaced { get; set; }

        public bool IsOnItsWay => !ending && tween is { IsAlive: true };

        public bool Running => ending || IsOnItsWay;

        public void Begin(Vector3 to, float seconds, LuaFunctionRef? whenOver)
        {
            var from = get();
            if (!returns)
                rest = to;
            else if (!Running || (ending && IsPlaced))
                rest = from;
            else
                FollowOthers();
            Drop();
            func = whenOver;
            reached = from;
            var curve = kq.res.AssetLoader2.Instance?.getCurve(curveName) ?? Curve.Linear();
            tween = Tween
                .Value(() => 0f, part => Step(Vector3.Lerp(from, to, Math.Clamp(curve.Evaluate(part), 0, 1))), 1, seconds)
                .Ease(Ease.Linear)
                .Owner(owner)
                .OnComplete(End);
        }

        /// <summary>Ends the move now, as if its time were over.</summary>
        public void Finish() => tween?.Complete();

        /// <summary>Ends the move, and those that its end callbacks begin, because the object is placed anew.</summary>
        public void GiveWay()
        {
            IsPlaced = true;
            for (int ended = 0; ended < LONGEST_CHAIN && IsOnItsWay; ended++)
                Finish();
            if (!ending)
                Drop();
        }

        /// <summary>Ends the move where it is, without its callback.</summary>
        public void Drop()
        {
            tween?.Kill();
            func?.Dispose();
            func = null;
        }

        void Step(Vector3 place)
        {
            FollowOthers();
            put(place);
            reached = get();
        }

        void FollowOthers()
        {
            if (returns && get() != reached)
                rest = get();
        }

        void End()
        {
            var ended = tween;
            var whenOver = func;
            func = null; // the call may begin the next move
            ending = true;
            IsPlaced = false;
            try
            {
                whenOver?.Call();
            }
            finally
            {
                ending = false;
                whenOver?.Dispose();
                if (tween == ended && !IsPlaced && get() == reached)
                    put(rest);
            }
        }
    }
}
