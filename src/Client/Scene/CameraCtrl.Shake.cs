public partial class CameraCtrl
{
    const int SHAKE_INTERVAL = 70;
    const float LONGEST_SHAKE = 3;

    /// <summary>The number of shake requests that have not been removed.</summary>
    int shakeMaskNum;
    float startShakeTm;

    /// <summary>The camera's rotation before and after the shake's last swing of one degree; null when no swing is to be undone.</summary>
    (Quaternion before, Quaternion after)? swing;
    CurveMove? scaleUp;
    CurveMove? rootMove;

    /// <summary>Shakes the camera until <see cref="removeShakeCamera"/> has been called as often, for three seconds at most.</summary>
    public void shakeCamera()
    {
        if (scaleUp is { Running: true })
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
        DropClip();
        scaleUp ??= new(this, "CameraScaleUp", place => Transform.LocalPosition = place);
        var from = Transform.LocalPosition;
        scaleUp.Begin(from, Vector3.Lerp(toPos, from, 0.7f), scaleUp.Running ? scaleUp.Rest : from, duration, func);
    }

    /// <summary>Moves the root to a place in the world, its offset added, and leaves it there.</summary>
    public void SetCameraRootAnim(Vector3 toPos, float duration, LuaFunctionRef? func)
    {
        if (CameraRoot == null)
        {
            func?.Dispose();
            return;
        }
        rootMove ??= new(this, "CameraRootScaleUp", place => CameraRoot.Position = place);
        rootMove.Begin(CameraRoot.Position, toPos + PosOffset, toPos + PosOffset, duration, func);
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
    sealed class CurveMove(CameraCtrl owner, string curveName, Action<Vector3> put)
    {
        TweenHandle? tween;
        LuaFunctionRef? func;

        /// <summary>Whether the end callback is running.</summary>
        bool ending;

        public bool Running => ending || tween is { IsAlive: true };

        /// <summary>The position that is set when the move has ended.</summary>
        public Vector3 Rest { get; private set; }

        public void Begin(Vector3 from, Vector3 to, Vector3 rest, float seconds, LuaFunctionRef? whenOver)
        {
            tween?.Kill();
            func?.Dispose();
            Rest = rest;
            func = whenOver;
            var curve = kq.res.AssetLoader2.Instance?.getCurve(curveName) ?? Curve.Linear();
            tween = Tween
                .Value(() => 0f, part => put(Vector3.Lerp(from, to, Math.Clamp(curve.Evaluate(part), 0, 1))), 1, seconds)
                .Ease(Ease.Linear)
                .Owner(owner)
                .OnComplete(End);
        }

        void End()
        {
            var ended = tween;
            var whenOver = func;
            func = null; // the call may begin the next move
            ending = true;
            try
            {
                whenOver?.Call();
            }
            finally
            {
                ending = false;
                whenOver?.Dispose();
                if (tween == ended)
                    put(Rest);
            }
        }
    }
}
