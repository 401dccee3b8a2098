public partial class BattleSceneController : Component
{
    public static BattleSceneController? instance;

    /// <summary>
    /// Only logs through NotBuilt; the argument has no effect.
    /// </summary>
    public void openShan(int c) => NotBuilt.Log();
}
