/// <summary>Searches for named points below a model. Where a name occurs twice, models rely on the order of each search.</summary>
static class RigSearch
{
    /// <summary>Finds an object by its whole name, ignoring case. What lies below a child is searched before the child itself.</summary>
    public static GameObject? Find(string name, Transform root)
    {
        foreach (var child in Children(root))
        {
            if (Find(name, child) is { } below)
                return below;
            if (child.Name.Equals(name, StringComparison.OrdinalIgnoreCase))
                return child.GameObject;
        }
        return null;
    }

    /// <summary>Returns the objects whose names contain the pattern; of several below one joint, only the first.</summary>
    public static List<GameObject> FindAllContaining(string pattern, Transform root)
    {
        var found = new List<GameObject>();
        foreach (var child in Children(root))
        {
            if (FindContaining(pattern, child) is { } below)
                found.Add(below);
            else if (Contains(child, pattern))
                found.Add(child.GameObject);
            else
                found.AddRange(FindAllContaining(pattern, child).Select(match => FindContaining(pattern, match.Transform) ?? match));
        }
        return found;
    }

    /// <summary>Finds an object by its exact name below the model's first child, searching from the last child to the first.</summary>
    public static Transform? FindInSkeleton(Transform model, string name) =>
        model.ChildCount > 0 ? FindFromLast(model.GetChild(0), name) : null;

    public static IEnumerable<Transform> Children(Transform parent) => Enumerable.Range(0, parent.ChildCount).Select(parent.GetChild);

    static Transform? FindFromLast(Transform parent, string name)
    {
        foreach (var child in Children(parent).Reverse())
            if ((child.Name == name ? child : FindFromLast(child, name)) is { } found)
                return found;
        return null;
    }

    /// <summary>Searches like <see cref="Find"/>, but a direct child also matches when its name only contains the pattern.</summary>
    static GameObject? FindContaining(string pattern, Transform root)
    {
        foreach (var child in Children(root))
        {
            if (Find(pattern, child) is { } below)
                return below;
            if (Contains(child, pattern))
                return child.GameObject;
        }
        return null;
    }

    static bool Contains(Transform joint, string pattern) => joint.Name.Contains(pattern, StringComparison.OrdinalIgnoreCase);
}
