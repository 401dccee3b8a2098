namespace kq.game;

/// <summary>Adds to a path finder's grid what changes while the map is shown.</summary>
public interface IPathFinderHelper
{
    int getWalkLevel(int x, int y);

    /// <summary>Returns a node to be used instead of the finder's own, or null.</summary>
    Node? getNode(int x, int y);
}
