/// <summary>The objects on which a service's component lies, one in each panel that has it.</summary>
sealed class ServiceRoots
{
    readonly List<Transform> roots = [];

    /// <summary>
    /// The one that started last, of those that are shown and stay: a panel often closes in the moment in which it gives its reward. Null when no
    /// panel is left.
    /// </summary>
    public Transform? Current
    {
        get
        {
            roots.RemoveAll(root => !root.IsStaying);
            return roots.FindLast(IsShown) ?? roots.LastOrDefault();
        }
    }

    public void Add(Transform root) => roots.Add(root);

    public void Clear() => roots.Clear();

    static bool IsShown(Transform root) =>
        root.GameObject.ActiveInHierarchy && root.GameObject.GetComponentInParent<CanvasFade>() is not { IsFadingOff: true };
}
