public partial class TabButton : Component;

public partial class TabContainer : Component
{
    public Dictionary<string, TabButton> tabButtons
    {
        get
        {
            NotBuilt.Log();
            // A new dictionary on each read, so entries added to it are lost.
            return [];
        }
    }
}
