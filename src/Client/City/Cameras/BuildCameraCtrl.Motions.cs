// Scripted moves and size tweens. One of each may run at a time; the one that is replaced never reports its end.
public partial class BuildCameraCtrl
{
    /// <summary>The value of <see cref="viewDurTime"/> before the first step of a size tween.</summary>
    const float NotBegun = -1;

    bool isTweening;
    float viewDurTime;
    float tween_Start_MaxField;
    float tween_Start_MinField;
    LuaFunctionRef? tweeningEndCallback;

    bool isMoving;
    float durTime;
    float moveEndTime;
    Vector3 moveStartPos;
    Vector3 moveEndPos;
    Callback? moveToMapPt_OnComplete;

    /// <summary>Whether a motion began while the pointer was down, perhaps dragging a building, and the release has not come yet.</summary>
    bool waitsForPointer;

    /// <summary>Whether a size tween or a scripted move runs. The map ignores the pointer meanwhile.</summary>
    public bool IsTweeningOrMoving => isTweening || isMoving;

    /// <summary>Starts the size tween for entering the city, from <see cref="Start_MaxField"/> to <see cref="Start_MinField"/>.</summary>
    /// <param name="isTween">False jumps to the end, which the next frame reports.</param>
    public void StartTween(bool isTween, LuaFunctionRef? callback)
    {
        BeginMotion();
        StartSizeTween(Start_MaxField, Start_MinField, callback);
        if (isTween)
            return;
        viewDurTime = TweenTime;
        main?.OrthographicSize = Start_MinField;
    }

    /// <summary>Tweens from the current size to another, over <see cref="TweenTime"/>.</summary>
    public void StartTween2(float size, LuaFunctionRef? callback)
    {
        BeginMotion();
        StartSizeTween(camera != null ? camera.OrthographicSize : GetOrthSize(), size, callback);
    }

    /// <summary>Centres a world point as far as the background allows; with time 0 at once.</summary>
    public void MoveToMapPoint(Vector2 pos, float time) => MoveToMapPointWithCallback(pos, time, null);

    public void MoveToMapPointWithLuaCallback(Vector2 pos, float time, LuaFunctionRef? callback) =>
        MoveToMapPointWithCallback(pos, time, () => callback.ReportEnd());

    [LuaHidden]
    public void MoveToMapPointWithCallback(Vector2 pos, float time, Callback? onComplete)
    {
        // the replaced move never reaches its end, where it would have cleared this flag
        if (isMoving)
            isCameraControling = false;
        StartMove(pos, time, onComplete);
    }

    /// <summary>Starts a move during which the view neither springs back nor is pushed into its bounds.</summary>
    internal void MoveUnderControl(Vector2 pos, float time, Callback onComplete)
    {
        isCameraControling = true;
        StartMove(pos, time, Arrive);

        void Arrive()
        {
            isCameraControling = false;
            onComplete();
        }
    }

    void BeginMotion()
    {
        StartOnce();
        waitsForPointer = IsPointerDown;
        if (!waitsForPointer && mapManager != null)
            mapManager.stopCameraDrag = false;
    }

    /// <summary>
    /// Unblocks the camera for a motion once the pointer is released. A building dropped where it does not fit goes on stopping the camera,
    /// and the map ignores the pointer during a motion: each would wait for the other for ever.
    /// </summary>
    void TakeOverFromBuildingDrag()
    {
        if (!waitsForPointer || IsPointerDown)
            return;
        waitsForPointer = false;
        if (IsTweeningOrMoving && mapManager != null)
            mapManager.stopCameraDrag = false;
    }

    void StartSizeTween(float from, float to, LuaFunctionRef? callback)
    {
        StopSpringBack();
        isTweening = true;
        viewDurTime = NotBegun;
        tween_Start_MaxField = from;
        tween_Start_MinField = to;
        Held.Replace(ref tweeningEndCallback, callback);
    }

    void StepSizeTween()
    {
        viewDurTime = viewDurTime < 0 ? 0 : viewDurTime + Time.Delta;
        if (viewDurTime < TweenTime)
        {
            SetSize(float.Lerp(tween_Start_MaxField, tween_Start_MinField, viewDurTime / TweenTime));
            return;
        }
        // the tween ends before any script runs, because a script may start the next tween
        var callback = tweeningEndCallback;
        tweeningEndCallback = null;
        isTweening = false;
        SetSize(tween_Start_MinField);
        callback.ReportEnd();
    }

    void StartMove(Vector2 pos, float time, Callback? onComplete)
    {
        BeginMotion();
        StopGlide();
        MeasureView();
        var shift = pos - view.Centre;
        if (Background is { } bounds)
            shift += view.Moved(shift).PushFrom(bounds);
        moveStartPos = Transform.Position;
        moveEndPos = moveStartPos + new Vector3(shift, 0);
        moveEndTime = time;
        durTime = 0;
        moveToMapPt_OnComplete = onComplete;
        isMoving = true;
        if (time == 0)
            EndMove();
    }

    void StepMove()
    {
        durTime += Time.Delta;
        isUpdateLoadMap = true;
        if (durTime > moveEndTime)
            EndMove();
        else
            Transform.Position = Vector3.Lerp(moveStartPos, moveEndPos, durTime / moveEndTime);
    }

    void EndMove()
    {
        var onComplete = moveToMapPt_OnComplete;
        moveToMapPt_OnComplete = null;
        isMoving = false;
        Transform.Position = moveEndPos;
        isUpdateLoadMap = true;
        onComplete?.Invoke();
    }
}
