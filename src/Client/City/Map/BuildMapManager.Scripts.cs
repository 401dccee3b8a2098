// The override table, and the script functions that get the map's reports.
public partial class BuildMapManager
{
    public void SetLuaScript(BuildMapManager_LuaScript? table) => NotBuilt.Log();

    public void SetClickCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetDragBeginCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetDragEndCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetCanBuildCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetClickGameobjectCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetDownGameobjectCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetUpGameobjectCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetPushTempCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetCameraZoomCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetCameraZoomSizeCallback(LuaFunctionRef? callback) => NotBuilt.Log();

    public void SetCameraUIScaleCallback(LuaFunctionRef? callback) => NotBuilt.Log();
}
