/// <summary>
/// Tells a path search where to end and, unless greedy, which cells block it.
/// </summary>
public enum GridType
{
    Normal,
    Obstacle,
    Start,
    End,
}
