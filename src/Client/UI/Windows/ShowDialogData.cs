/// <summary>A request to open a dialog. Most fields only travel with the dialog, for the scripts to read.</summary>
[LuaVisible("ShowDialogData")]
public class ShowDialogData
{
    [LuaVisible]
    public enum LayerType
    {
        NORMAL,
        LOWEST,
        CHILD,
        SIBLING,
        TOPMOST,
    }

    /// <summary>Where scripts want the dialog.</summary>
    [LuaVisible]
    public class LayerInfo
    {
        public LayerType tp;
        public string? target;
        public Vector3 pos;
        public bool showPrevOnHide;
        public bool keepMain;
    }

    /// <summary>The argument of the script's "OnCreate".</summary>
    public object? data;
    public object?[]? dataList;
    public Vector3 pos;
    public bool hide = true;
    public LayerInfo? layerInfo;
    public bool isHideCamera = true;
    public bool delayDestroy;

    /// <summary>Whether closing the dialog broadcasts "PANELCLOSEFINISH".</summary>
    public bool spCloseEvent;

    /// <summary>Whether the dialog gets its backdrop and its opening motion.</summary>
    public bool ShowCommonEffect = true;

    /// <summary>Called after "OnCreate".</summary>
    public LuaFunctionRef? loadCallback;

    /// <summary>Whether the loading panel covers the opening.</summary>
    public bool showCommonLoading;
    public int loadingtype;
    public int loadingdupid;

    public ShowDialogData() { }

    public ShowDialogData(LayerInfo layerInfo, object?[] dataList)
    {
        this.layerInfo = layerInfo;
        this.dataList = dataList;
    }

    public ShowDialogData(float x, float y, float z, object?[] dataList)
    {
        pos = new(x, y, z);
        this.dataList = dataList;
    }

    public ShowDialogData(object?[] dataList)
    {
        this.dataList = dataList;
        data = dataList.FirstOrDefault();
    }
}
