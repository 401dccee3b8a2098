/*
 * Holds one cell of a path; AStarPathFinder.buildPath fills it from a node, with dir 0.
 */
namespace kq.game;

public readonly record struct WalkStep(IntPoint pt, int dir, bool transparent)
{
    public override string ToString() => $"x:{pt.x},y:{pt.y},dir:{dir},transparent:{transparent}";
}
