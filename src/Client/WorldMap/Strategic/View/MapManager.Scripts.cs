// The script functions that the view holds. A failure in one is logged, and the view goes on.
public partial class MapManager
{
    public LuaFunctionRef? onBeginDragCall;
    public LuaFunctionRef? onEndDragCall;

    LuaFunctionRef? moveFunc;
    LuaFunctionRef? positionMoveFunc;
    LuaFunctionRef? clickFunc;
    LuaFunctionRef? tileFunc;
    LuaFunctionRef? titleFunc;
    LuaFunctionRef? mapScaleChangeFunc;
    LuaFunctionRef? slgScaleMaxOrMinTriggerFunc;
    LuaFunctionRef? slgScaleChangeTriggerFunc;
    LuaFunctionRef? lineModelShowTriggerFunc;
    bool isInTileFunction;

    /// <summary>Gets x and y when another cell comes into the centre.</summary>
    public void SetMoveCallback(LuaFunctionRef? function) => Held.Replace(ref moveFunc, function);

    /// <summary>Is called after every centring.</summary>
    public void SetPositionMoveCallback(LuaFunctionRef? function) => Held.Replace(ref positionMoveFunc, function);

    /// <summary>Gets x and y of a clicked cell.</summary>
    public void SetClickCallback(LuaFunctionRef? function) => Held.Replace(ref clickFunc, function);

    /// <summary>Gets x, y, value, the layer's sorting base, and whether the tile comes or goes. See <see cref="luaTileIndex"/>.</summary>
    public void SetLuaTileCallback(LuaFunctionRef? function) => Held.Replace(ref tileFunc, function);

    /// <summary>The function gets id, type, true and the script table of a new title; id, type and false when it goes.</summary>
    /// <param name="titleParent">Plays no part: titles hang below their objects.</param>
    public void SetTitleConfig(Transform? titleParent, LuaFunctionRef? function) => Held.Replace(ref titleFunc, function);

    /// <summary>Gets every accepted zoom, before the level and the camera follow.</summary>
    public void SetMapScaleChangeFunc(LuaFunctionRef? function) => Held.Replace(ref mapScaleChangeFunc, function);

    /// <summary>Gets whether the zoom is too far, and whether it is out of the normal range.</summary>
    public void SetScaleMaxOrMinTriggerFunc(LuaFunctionRef? function) => Held.Replace(ref slgScaleMaxOrMinTriggerFunc, function);

    /// <summary>Gets the zoom. See <see cref="slgScaleChangeTrigger"/>.</summary>
    public void SetScaleChangeTriggerFunc(LuaFunctionRef? function) => Held.Replace(ref slgScaleChangeTriggerFunc, function);

    /// <summary>Gets whether the zoom has crossed <see cref="slgLineModelTriggerValue"/> towards the map.</summary>
    public void SetLineModelShowTriggerFunc(LuaFunctionRef? function) => Held.Replace(ref lineModelShowTriggerFunc, function);

    internal void SetLuaTile(int x, int y, int value, int sortingBase, bool isPlaced)
    {
        if (tileFunc == null)
            return;
        bool wasInTileFunction = isInTileFunction; // the function may release a tile itself
        isInTileFunction = true;
        tileFunc.Report(x, y, value, sortingBase, isPlaced);
        isInTileFunction = wasInTileFunction;
    }

    /// <summary>The slot is empty during the call, so that the function can start the next move or zoom.</summary>
    static void CallOnce(ref LuaFunctionRef? slot)
    {
        var function = slot;
        slot = null;
        function.ReportEnd();
    }

    void ReleaseFunctions()
    {
        SetMoveCallback(null);
        SetLuaTileCallback(null);
        SetPositionMoveCallback(null);
        SetClickCallback(null);
        SetTitleConfig(null, null);
        SetMapScaleChangeFunc(null);
        SetScaleMaxOrMinTriggerFunc(null);
        SetScaleChangeTriggerFunc(null);
        SetLineModelShowTriggerFunc(null);
        Held.Replace(ref onBeginDragCall, null);
        Held.Replace(ref onEndDragCall, null);
    }
}
