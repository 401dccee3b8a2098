/// <summary>The grid of a battle scene: paths for its roles, and the cells where they may stand.</summary>
public class MyAStar : Component
{
    /// <summary>That of the current scene, if it has one.</summary>
    public static MyAStar? instance;

    /// <summary>The marker objects by cell; their positions are the cells' middles.</summary>
    public GameObject[,] objs;

    /// <summary>The cells that the last <see cref="showdis"/> has marked as occupied.</summary>
    public List<Reference> zd => NotBuilt.Answer<List<Reference>>() ?? [];

    /// <summary>Marks the cells under the position as occupied, and returns the stand cells around it, nearest first.</summary>
    public List<tempbox> showdis(Vector3 pos) => NotBuilt.Answer<List<tempbox>>() ?? [];

    /// <param name="call">Gets the cells as "x|y", the first on top; null when there is no path.</param>
    public void pushwaitinfo(Vector3 start, tempbox end, Action<Stack<string>?> call) => NotBuilt.Log();
}
