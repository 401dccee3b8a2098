/// <summary>One cell of the hexagonal map as the search sees it.</summary>
public class Node(int x, int y, int walkLevel, bool transparent)
{
    public const int Open = 1;
    public const int Closed = 2;

    /// <summary>
    /// The estimated cost of the whole path: <see cref="g"/> from the start, plus the estimate <see cref="h"/> to the target.
    /// </summary>
    public float f;
    public float g;
    public float h;
    public int x = x;
    public int y = y;

    /// <summary>Open or closed; valid only while <see cref="version"/> is the number of the current search.</summary>
    public int status;
    public int version;
    public Node? parent;
    public bool transparent = transparent;

    public int walkLevel { get; } = walkLevel;

    public string toString() => $"x:{x},y:{y},f:{f},g:{g},h:{h},transparent:{transparent}";
}
