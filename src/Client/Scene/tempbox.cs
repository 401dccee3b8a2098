/// <summary>A cell where a role may stand.</summary>
public class tempbox
{
    public Vector3 pos;
    public bool use;
    public Grid1 grid;
    public float dis;
}
