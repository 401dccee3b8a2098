public abstract partial class UIBase
{
    /// <summary>Panels that are gone, and whose parts have not heard of it yet. The engine destroys them at the end of the frame.</summary>
    static readonly List<(GameObject Panel, UIBase Window)> leaving = [];

    /// <summary>
    /// Whether the dialog's "OnHide" is due or runs. It may ask the panel's parts for what the player has entered, also after it has closed or
    /// opened other dialogs.
    /// </summary>
    internal bool holdsParts;

    /// <summary>Tells the parts of the panels that are gone to close, except where the dialog's "OnHide" may still ask them.</summary>
    internal static void CloseParts()
    {
        while (leaving.FindLastIndex(l => l.Panel == null || !l.Window.holdsParts) is >= 0 and var last)
        {
            var panel = leaving[last].Panel;
            leaving.RemoveAt(last);
            CloseParts(panel);
        }
    }

    /// <summary>
    /// Tells all parts of that class to close whose panels are gone. To be called before a new one wakes: a part that closes later would remove the
    /// listeners of the new one.
    /// </summary>
    internal static void ClosePartsOf(string luaFile)
    {
        for (int i = leaving.Count - 1; i >= 0 && i < leaving.Count; i--)
            CloseParts(leaving[i].Panel, luaFile);
    }

    static void CloseParts(GameObject panel, string? luaFile = null)
    {
        if (panel == null)
            return;
        foreach (var part in panel.GetComponentsInChildren<LuaBehaviour>(true))
            if (part.tb != null && (luaFile == null || part.luaFile == luaFile) && !IsOnLoan(part))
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
}
