using kq.city;

// Taps and drags, the selection, and the camera moves that scripts ask for.
public partial class BuildMapManager
{
    /// <summary>The pointer drags a building: the camera's whole frame step waits.</summary>
    public bool stopCameraDrag;
    public bool stopCameraZoom;

    /// <summary>From the base cell of the selected building to the cell where it was grabbed.</summary>
    public Vector2 selectOffset;
    public int lastClickGridX = NoCell;
    public int lastClickGridY = NoCell;
    public int lastAvailableGridX = NoCell;
    public int lastAvailableGridY = NoCell;
    public int lastClickGridSearchNum = -1;
    public int selectBuildingGID;
    public int selectBuildingId;

    /// <summary>Where the selected building stood when it was selected.</summary>
    public Vector2 selectOriVector;
    public int selectTreeId;
    public Vector3 lastScreenPos;

    public int GetSelectGid() => selectBuildingGID;

    void IMapPointerReceiver.OnPointerClick(Vector3 position, List<HitResult> hits) => OnPointerClick(position, hits, NoCell, NoCell);

    public void OnPointerDown(Vector3 position, List<HitResult>? hits, int defaultX, int defaultY) => NotBuilt.Log();

    public void OnPointerUp(Vector3 position, List<HitResult>? hits, int defaultX, int defaultY) => NotBuilt.Log();

    public void OnPointerClick(Vector3 position, List<HitResult>? hits, int defaultX, int defaultY) => NotBuilt.Log();

    public void OnPointerDragBegin(Vector3 position) => NotBuilt.Log();

    public void OnPointerDrag(Vector3 position) => NotBuilt.Log();

    public void OnPointerDragEnd(Vector3 position) => NotBuilt.Log();

    public bool isDraggingSelect(int x, int y) => NotBuilt.Answer<bool>();

    public void SetActive_SelectRoot(bool active) => NotBuilt.Log();

    public void setClickGameobjectName(string name) => NotBuilt.Log();

    public void CameraMove(int gid, int gridX, int gridY, bool move, float time) => NotBuilt.Log();

    public void CameraMoveWithLuaCallback(int gid, int gridX, int gridY, bool move, float time, LuaFunctionRef? done) => NotBuilt.Log();

    public void StartEnterInCameraMove(bool isCameraMove, LuaFunctionRef? done) => NotBuilt.Log();

    public void StartEnterInMyCityCameraMove(Vector2 pos, float moveTime, float camerafield, LuaFunctionRef? done) => NotBuilt.Log();

    public void StartCameraMoveAndCameraField(Vector2 pos, float moveTime, float camerafield, LuaFunctionRef? done) => NotBuilt.Log();

    public void StartCameraMove(Vector2 pos, float moveTime, LuaFunctionRef? done) => NotBuilt.Log();

    public void StartCameraField(float camerafield, LuaFunctionRef? done) => NotBuilt.Log();

    public void MoveCameraIntoViewRect(float x, float y) => NotBuilt.Log();

    public bool GetIsCameraDragging() => NotBuilt.Answer<bool>();

    public void CameraZoom(Vector3 position) => NotBuilt.Log();

    public void CameraZoomSize(float size) => NotBuilt.Log();

    public void SetUIScale(float scale) => NotBuilt.Log();
}
