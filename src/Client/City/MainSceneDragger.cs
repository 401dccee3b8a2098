public partial class MainSceneDragger : Component
{
    /// <summary>
    /// Set by OnStart; OnDestroyed clears it only if no later instance replaced it.
    /// </summary>
    public static MainSceneDragger? instance;
    public bool Draging
    {
        get
        {
            NotBuilt.Log();
            return false;
        }
    }
}
