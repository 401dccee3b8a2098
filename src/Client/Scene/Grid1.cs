/// <summary>
/// Carries the marker through which a cell's occupant count is reached.
/// </summary>
public class Grid1
{
    public Reference re;
}
