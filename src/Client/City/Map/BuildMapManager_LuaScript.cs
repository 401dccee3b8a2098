/// <summary>Script functions that run in the place of operations of <see cref="BuildMapManager"/>.</summary>
[LuaVisible]
public class BuildMapManager_LuaScript
{
    /// <summary>
    /// Like the fields below, null until a function is assigned, so code that calls it must check
    /// first.
    /// </summary>
    public LuaFunctionRef? OnPointerDragBegin;
    public LuaFunctionRef? OnPointerDrag;
    public LuaFunctionRef? OnPointerDragEnd;
    public LuaFunctionRef? OnPointerClick;
    public LuaFunctionRef? OnPointerDown;
    public LuaFunctionRef? OnPointerUp;
    public LuaFunctionRef? OnCreateNewBuilding;
    public LuaFunctionRef? OnSelectCreatingBuilding;
    /// <summary>
    /// The function may remove the object being titled, so ObjLayerComponent.AddObj looks the
    /// object up again after CreateTitle and disposes the title if it is gone.
    /// </summary>
    public LuaFunctionRef? OnCreateTitle;
    public LuaFunctionRef? OnSetTitlePro;
    public LuaFunctionRef? OnSetTitleIcon;
    public LuaFunctionRef? OnSetOtherIcon;
    public LuaFunctionRef? OnInit_LayComponents;
    public LuaFunctionRef? OnsetLayerShow;
    public LuaFunctionRef? OnsetBuildingBottomGrids;
    /// <summary>
    /// BuildOfflineManager answers the same question from its own grids layer without consulting
    /// this function.
    /// </summary>
    public LuaFunctionRef? OnisLayerGridAvailable;
    public LuaFunctionRef? OnUpdatePartOfLayer;
    public LuaFunctionRef? OnChangePartOfLayer;
    public LuaFunctionRef? OnsetLayerGridsColor;
    public LuaFunctionRef? OnClickLayer;
}
