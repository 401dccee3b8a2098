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

    /// <summary>Sets the callback that gets x and y when another cell comes into the centre.</summary>
    public void SetMoveCallback(LuaFunctionRef? function) => Held.Replace(ref moveFunc, function);

    /// <summary>Sets the callback that runs after every centring.</summary>
    public void SetPositionMoveCallback(LuaFunctionRef? function) => Held.Replace(ref positionMoveFunc, function);

    /// <summary>Sets the callback that gets x and y of a clicked cell.</summary>
    public void SetClickCallback(LuaFunctionRef? function) => Held.Replace(ref clickFunc, function);

    /// <summary>
    /// Sets the callback that gets x, y, value, the layer's sorting base, and whether the tile is placed or released. See
    /// <see cref="luaTileIndex"/>.
    /// </summary>
    public void SetLuaTileCallback(LuaFunctionRef? function) => Held.Replace(ref tileFunc, function);

    /// <summary>
    /// Sets the callback that gets (id, type, true, script table) for a new title, and (id, type, false) for a removed one.
    /// </summary>
    /// <param name="titleParent">Ignored: titles are children of their objects.</param>
    public void SetTitleConfig(Transform? titleParent, LuaFunctionRef? function) => Held.Replace(ref titleFunc, function);

    /// <summary>Sets the callback that gets every accepted zoom, before the level and the camera follow.</summary>
    public void SetMapScaleChangeFunc(LuaFunctionRef? function) => Held.Replace(ref mapScaleChangeFunc, function);

    /// <summary>Sets the callback that gets whether the zoom is too far, and whether it is out of the normal range.</summary>
    public void SetScaleMaxOrMinTriggerFunc(LuaFunctionRef? function) => Held.Replace(ref slgScaleMaxOrMinTriggerFunc, function);

    /// <summary>Sets the callback that gets the zoom once its level is in place. See <see cref="slgScaleChangeTrigger"/>.</summary>
    public void SetScaleChangeTriggerFunc(LuaFunctionRef? function) => Held.Replace(ref slgScaleChangeTriggerFunc, function);

    /// <summary>Sets the callback that gets whether the zoom has crossed <see cref="slgLineModelTriggerValue"/> towards the map.</summary>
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

    /// <summary>
    /// Calls and releases a callback. The slot is empty during the call, so that the callback can start the next move or zoom.
    /// </summary>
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
