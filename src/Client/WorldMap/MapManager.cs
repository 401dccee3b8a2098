public partial class MapManager : Component
{
    /// <summary>
    /// Null until something assigns it, so check it before use.
    /// </summary>
    public static MapManager? instance;
    public bool mapMoveing
    {
        get
        {
            NotBuilt.Log();
            return false;
        }
    }
}
