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

    /// <summary>
    /// Closes the panel's parts now. They are destroyed at the end of the frame, when the next opening may have begun: their "OnClose" would
    /// remove the listeners of the new parts.
    /// </summary>
    protected override void OnDelteUI()
    {
        foreach (var part in NowUIPanel!.GetComponentsInChildren<LuaBehaviour>(true))
            if (part.tb != null && !IsOnLoan(part))
                part.OnHide();
    }

    /// <summary>
    /// Whether the part belongs to a copy that a script has taken from the pool. The dialog's "OnHide" may still give it back, to be used again.
    /// </summary>
    static bool IsOnLoan(LuaBehaviour part)
    {
        for (var t = part.Transform; t is not null; t = t.Parent)
            if (t.GameObject.GetComponent<PoolGameObject>() is { user: null })
                return true;
        return false;
    }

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
