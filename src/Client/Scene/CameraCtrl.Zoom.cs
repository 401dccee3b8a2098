// The field of view, which is set at once or zoomed to.
public partial class CameraCtrl
{
    TweenHandle? zoom;

    /// <summary>The field of view that a zoom on its way has reached; null once the zoom is over, or the view has been set.</summary>
    float? zoomed;

    /// <summary>The field of view to go back to.</summary>
    float oldfieldOFView;

    /// <summary>Zooms beside a move of the camera, and in place of any other tween.</summary>
    public void SetfieldOFView(float endFov)
    {
        bool isPlacedAnew = IsOwnMoveRunning && IsPlacedByOthers;
        bool isMove = curTween?.Moves(Transform) == true; // another tween may change the field of view
        if (isPlacedAnew || !isMove)
            StopMove();
        if (cam.FieldOfView != zoomed) // a zoom that replaces another on its way goes back to where the first began
            oldfieldOFView = cam.FieldOfView;
        zoom?.Kill();
        zoomed = cam.FieldOfView;
        latest = zoom = Tween.Value(() => cam.FieldOfView, StepZoom, endFov, 1).Ease(Ease.OutExpo).Unscaled().Owner(this).OnEnd(OnZoomEnd);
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
        zoomed = null;
        cam.FieldOfView = fov;
    }

    void StepZoom(float fov)
    {
        if (zoomed != null)
            zoomed = cam.FieldOfView = fov;
    }

    void OnZoomEnd()
    {
        zoomed = null;
        if (latest == zoom)
            tweenEnd?.Invoke();
    }
}
