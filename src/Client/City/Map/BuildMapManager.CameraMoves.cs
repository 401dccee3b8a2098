// The camera moves that scripts ask for, and what the camera tells them of its size.
public partial class BuildMapManager
{
    /// <summary>The move time that stands for the camera's own <see cref="BuildCameraCtrl.MoveTime"/>.</summary>
    const float DefaultMoveTime = -1;

    /// <summary>Moves the view to a cell and taps it on arrival; without <paramref name="move"/> it is only tapped.</summary>
    public void CameraMove(int gid, int gridX, int gridY, bool move, float time) => CameraMoveWithCallback(gridX, gridY, move, time, null);

    /// <param name="done">The callback; called only after a move.</param>
    public void CameraMoveWithLuaCallback(int gid, int gridX, int gridY, bool move, float time, LuaFunctionRef? done) =>
        CameraMoveWithCallback(gridX, gridY, move, time, () => done.ReportEnd());

    public void StartEnterInCameraMove(bool isCameraMove, LuaFunctionRef? done) => buildCameraCtrl?.StartTween(isCameraMove, done);

    public void StartEnterInMyCityCameraMove(Vector2 pos, float moveTime, float camerafield, LuaFunctionRef? done) =>
        StartCameraMoveAndCameraField(pos, moveTime, camerafield, done);

    /// <summary>Moves the view, and then changes its size.</summary>
    public void StartCameraMoveAndCameraField(Vector2 pos, float moveTime, float camerafield, LuaFunctionRef? done) =>
        buildCameraCtrl?.MoveUnderControl(pos, moveTime, () => StartCameraField(camerafield, done));

    public void StartCameraMove(Vector2 pos, float moveTime, LuaFunctionRef? done) =>
        buildCameraCtrl?.MoveUnderControl(pos, moveTime, () => done.ReportEnd());

    public void StartCameraField(float camerafield, LuaFunctionRef? done)
    {
        buildCameraCtrl?.isCameraControling = false;
        buildCameraCtrl?.StartTween2(camerafield, done);
    }

    /// <summary>Scrolls just so far that a world point lies within the view's margins.</summary>
    public void MoveCameraIntoViewRect(float x, float y)
    {
        if (buildCameraCtrl is not { } camera)
            return;
        float marginY = minYView * camera.GetOrthSize() / camera.Start_MinField * yViewCorrect;
        int inside = camera.IsInViewRect(x, y, minXView, marginY);
        var change = new Vector2(
            (inside & BuildCameraCtrl.XInView) != 0 ? 0 : camera.GetViewXChange(x, minXView),
            (inside & BuildCameraCtrl.YInView) != 0 ? 0 : camera.GetViewYChange(y, marginY)
        );
        if (change != Vector2.Zero)
            camera.MoveToMapPoint(camera.Transform.Position.AsVector2() - change, camera.ViewCorrectTime);
    }

    public bool GetIsCameraDragging() => buildCameraCtrl != null && buildCameraCtrl.isDragging;

    public void CameraZoom(Vector3 position) => LuaManager.CallGuarded(cameraZoomCallback, position.Z);

    public void CameraZoomSize(float size) => LuaManager.CallGuarded(cameraZoomSizeCallback, size);

    public void SetUIScale(float scale) => LuaManager.CallGuarded(cameraUIScaleCallback, scale);

    void CameraMoveWithCallback(int gridX, int gridY, bool move, float time, Callback? completion)
    {
        if (buildCameraCtrl is not { } camera)
            return;
        if (!move && !IsPlacing)
        {
            OnPointerClick(Vector3.Zero, null, gridX, gridY);
            camera.ResetStatus();
            return;
        }
        camera.MoveToMapPointWithCallback(Grid.CentreOf(gridX, gridY), time == DefaultMoveTime ? camera.MoveTime : time, Arrive);

        void Arrive()
        {
            OnPointerClick(Vector3.Zero, null, gridX, gridY);
            completion?.Invoke();
        }
    }
}
