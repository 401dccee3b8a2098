/// <summary>A cell where a role could stand.</summary>
public sealed class tempbox(Grid1 grid, Vector3 pos, float dis)
{
    public readonly Grid1 grid = grid;
    public Vector3 pos = pos;

    /// <summary>From the position that it was found for.</summary>
    public float dis = dis;

    /// <summary>A role has taken it.</summary>
    public bool use;
}
