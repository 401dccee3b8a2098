namespace kq.ui.ext;

public partial class UICanvas : Component
{
    /// <summary>Its canvas keeps its order when panels are ordered anew.</summary>
    public bool ignore;
    public bool overrideSorting
    {
        set => NotBuilt.Log();
    }
    public int sortingOrder
    {
        set => NotBuilt.Log();
    }
}
