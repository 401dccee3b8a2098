/// <summary>The window of a dialog that scripts drive.</summary>
[LuaVisible("LuaUIBase")]
public sealed class LuaUIBase : UIBase
{
    readonly string resName;
    LuaBehaviour? lb;

    /// <param name="resName">The template's path.</param>
    public LuaUIBase(string name, string resName)
    {
        this.resName = resName;
        PanelName = resName == "" ? name : resName;
    }

    public void onClose() => Hide();

    /// <summary>Puts the object's models and effects on the interface layer, one sorting order above the panel.</summary>
    public void AddObjectOrder(GameObject obj)
    {
        foreach (var renderer in obj.GetComponentsInChildren<Renderer>(true))
            renderer.SortingOrder = layer + 1;
        Layers.SetTree(obj, Layers.UI);
    }

    /// <summary>Puts an element above all others of the panel.</summary>
    public void AddTopLayerTopOrder(GameObject obj)
    {
        var canvas = obj.GetComponent<kq.ui.ext.UICanvas>();
        if (canvas == null)
        {
            canvas = kq.ui.ext.UICanvas.On(obj);
            canvas.overrideSorting = true;
        }
        canvas.sortingOrder = layer + 19;
    }

    [LuaHidden]
    public override string getResName() => resName;

    [LuaHidden]
    public override void OnMainUI(bool bo) => lb?.CallFunction("SetActive", [bo]);

    protected override void OnDelteUI() { }

    protected override void OnHide() => lb?.OnHide();

    /// <summary>Binds the panel to its script.</summary>
    protected override void OnShow()
    {
        if (NowUIPanel == null)
            return;
        lb = NowUIPanel.GetComponent<LuaBehaviour>();
        if (lb == null)
            return;
        if (lb.LacksScript)
            PanelFailure.Tell(resName);
        lb.OnShow();
        lb.closeAct = onClose;
        lb._AddObjOrder = AddObjectOrder;
        lb._AddTopLayerTopOrder = AddTopLayerTopOrder;
    }
}
