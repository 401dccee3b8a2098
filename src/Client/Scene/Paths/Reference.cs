/// <summary>The marker of a cell of <see cref="MyAStar"/>: it counts the roles that stand there.</summary>
[Authored]
public partial class Reference : Component
{
    public int x;
    public int y;
    public int ObstacleNum;
    public float dis;

    /// <summary>For debugging: the cell's position in a role's list of places to stand.</summary>
    public float toindex;
    public WorldText? text;
    public MeshRenderer? co;
    public bool init;

    internal Grid1? cell;

    /// <summary>The number of roles on the cell. Setting the number also takes a start or end mark off the cell.</summary>
    public int Obstacle
    {
        get => ObstacleNum;
        set
        {
            ObstacleNum = value;
            cell?.type = value >= 1 ? GridType.Obstacle : GridType.Normal;
        }
    }

    /// <summary>Ignores the colour: markers show none.</summary>
    public Color BoxColor
    {
        set { }
    }

    public void showdis(float value) => dis = value;
}
