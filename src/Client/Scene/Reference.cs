/// <summary>The marker of a cell.</summary>
public class Reference : Component
{
    public float toindex;

    /// <summary>How many roles stand on the cell.</summary>
    public int Obstacle { get; set; }

    public Color BoxColor
    {
        set { }
    }
}
