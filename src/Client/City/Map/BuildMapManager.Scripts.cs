// The override table, and the script functions that get the map's reports. A report may call back into the map.
public partial class BuildMapManager
{
    BuildMapManager_LuaScript? luaScript;
    LuaFunctionRef? clickCallback;
    LuaFunctionRef? clickGameobjectCallback;
    LuaFunctionRef? upGameobjectCallback;
    LuaFunctionRef? downGameobjectCallback;
    LuaFunctionRef? dragEndCallback;
    LuaFunctionRef? canBuildCallback;
    LuaFunctionRef? pushTempCallback;
    LuaFunctionRef? dragBeginCallback;
    LuaFunctionRef? cameraZoomCallback;
    LuaFunctionRef? cameraZoomSizeCallback;
    LuaFunctionRef? cameraUIScaleCallback;
    LuaFunctionRef? titleCb;

    public void SetLuaScript(BuildMapManager_LuaScript? table) => luaScript = table;

    /// <summary>The callback gets x, y, gid, building kind and the kind of click; most kinds also the tapped cell.</summary>
    public void SetClickCallback(LuaFunctionRef? callback) => Held.Replace(ref clickCallback, callback);

    public void SetClickGameobjectCallback(LuaFunctionRef? callback) => Held.Replace(ref clickGameobjectCallback, callback);

    public void SetUpGameobjectCallback(LuaFunctionRef? callback) => Held.Replace(ref upGameobjectCallback, callback);

    public void SetDownGameobjectCallback(LuaFunctionRef? callback) => Held.Replace(ref downGameobjectCallback, callback);

    /// <summary>
    /// The callback gets base x, base y, gid and kind after a drop where the building fits; x and y are 0 for a new building.
    /// </summary>
    public void SetDragEndCallback(LuaFunctionRef? callback) => Held.Replace(ref dragEndCallback, callback);

    /// <summary>The callback gets 1 (fits) or 0 and the last base cell that fitted, for each position of a new building.</summary>
    public void SetCanBuildCallback(LuaFunctionRef? callback) => Held.Replace(ref canBuildCallback, callback);

    /// <summary>
    /// The callback gets gid, kind and new base cell of the building that a drop displaces. The old cells are free by then.
    /// </summary>
    public void SetPushTempCallback(LuaFunctionRef? callback) => Held.Replace(ref pushTempCallback, callback);

    /// <summary>The callback gets the gid and the grabbed cell.</summary>
    public void SetDragBeginCallback(LuaFunctionRef? callback) => Held.Replace(ref dragBeginCallback, callback);

    public void SetCameraZoomCallback(LuaFunctionRef? callback) => Held.Replace(ref cameraZoomCallback, callback);

    public void SetCameraZoomSizeCallback(LuaFunctionRef? callback) => Held.Replace(ref cameraZoomSizeCallback, callback);

    public void SetCameraUIScaleCallback(LuaFunctionRef? callback) => Held.Replace(ref cameraUIScaleCallback, callback);

    void ReleaseScriptFunctions()
    {
        SetClickCallback(null);
        SetClickGameobjectCallback(null);
        SetUpGameobjectCallback(null);
        SetDownGameobjectCallback(null);
        SetDragEndCallback(null);
        SetCanBuildCallback(null);
        SetPushTempCallback(null);
        SetDragBeginCallback(null);
        SetCameraZoomCallback(null);
        SetCameraZoomSizeCallback(null);
        SetCameraUIScaleCallback(null);
        Held.Replace(ref titleCb, null);
        luaScript = null;
    }
}
