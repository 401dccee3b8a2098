public abstract partial class UIBase
{
    /// <summary>Panels that are gone, and whose parts have not heard of it yet. The engine destroys them at the end of the frame.</summary>
    static readonly List<GameObject> leaving = [];

    internal static int Leaving => leaving.Count;

    /// <summary>
    /// Tells the parts of the panels that are gone to close. That is due once the dialog's "OnHide" has run, which may still ask the parts for
    /// what the player has entered; and before another panel is made, since a part that closes later would remove the listeners of the new
    /// panel's part of the same class.
    /// </summary>
    /// <param name="earlier">
    /// How many panels were leaving before; these are passed over. Their dialog's "OnHide" may be what closes this dialog, and goes on.
    /// </param>
    internal static void CloseParts(int earlier = 0)
    {
        while (leaving.Count > earlier)
        {
            var panel = leaving[^1];
            leaving.RemoveAt(leaving.Count - 1);
            if (panel == null)
                continue;
            foreach (var part in panel.GetComponentsInChildren<LuaBehaviour>(true))
                if (part.tb != null && !IsOnLoan(part))
                    part.OnHide();
        }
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
