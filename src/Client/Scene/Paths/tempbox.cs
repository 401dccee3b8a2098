/// <summary>A cell where a role could stand.</summary>
public sealed class tempbox(Grid1 grid, Vector3 pos, float dis)
{
    public readonly Grid1 grid = grid;
    public Vector3 pos = pos;

    /// <summary>The distance from the position that this place was found for.</summary>
    public float dis = dis;

    /// <summary>Whether a role has taken this place.</summary>
    public bool use;
}
