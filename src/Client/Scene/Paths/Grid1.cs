/// <summary>One cell of the roles' grid, with its state in the search. The cell's y runs along the world's z.</summary>
public sealed class Grid1(int x, int y, Reference re) : IComparable<Grid1>
{
    public readonly int x = x;
    public readonly int y = y;
    public readonly Reference re = re;
    public int f;
    public int g;
    public int h;
    public GridType type;
    public Grid1? parent;
    public bool inClose;
    public bool inOpen;

    public Reference go => re;

    public int CompareTo(Grid1? other) => f.CompareTo(other?.f ?? int.MinValue);

    /// <summary>Forgets the last search; the type stays.</summary>
    public void clean()
    {
        f = g = h = 0;
        parent = null;
        inClose = inOpen = false;
    }
}
