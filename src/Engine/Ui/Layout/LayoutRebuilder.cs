namespace Engine;

/// <summary>Keeps what waits for layout and runs the four passes: measure and arrange, horizontally, then vertically.</summary>
public static class LayoutRebuilder
{
    /// <summary>Queues the rectangle's layout for a rebuild before the next drawing.</summary>
    public static void MarkForRebuild(RectTransform rect)
    {
        if (RootOf(rect) is { } root)
            waiting.Add(root);
    }

    /// <summary>Rebuilds the rectangle's layout before returning.</summary>
    public static void ForceRebuildImmediate(RectTransform rect)
    {
        if (rect == null)
            return;
        waiting.Remove(rect);
        Rebuild(rect);
    }

    /// <summary>The most rounds in a row for layouts that change other layouts; the rest waits for the next frame.</summary>
    const int MaxRounds = 8;

    static readonly HashSet<RectTransform> waiting = [];
    static readonly List<RectTransform> round = [];
    static readonly Stack<LayoutPass> passes = new();

    /// <summary>The roots whose passes run now, outermost first.</summary>
    static readonly List<RectTransform> running = [];

    /// <summary>Queues a rebuild after a resize, unless the running pass of the rectangle's own group caused the resize.</summary>
    internal static void MarkResized(RectTransform rect)
    {
        if (RootOf(rect) is { } root && !running.Contains(root))
            waiting.Add(root);
    }

    internal static void RunPending()
    {
        if (waiting.Count == 0 || running.Count > 0)
            return;
        for (int i = 0; i < MaxRounds && waiting.Count > 0; i++)
        {
            round.Clear();
            round.AddRange(waiting);
            waiting.Clear();
            round.Sort(static (a, b) => DepthOf(a).CompareTo(DepthOf(b)));
            foreach (var root in round)
                if (root != null)
                    Rebuild(root);
        }
        round.Clear();
    }

    internal static void Reset()
    {
        waiting.Clear();
        round.Clear();
        running.Clear();
    }

    /// <summary>Whether an active component on the object lays out the children; a group below such an object is no layout root.</summary>
    public static bool HasGroup(Transform? t)
    {
        if (t is null)
            return false;
        var components = t.GameObject.Components;
        for (int i = 0; i < components.Length; i++)
            if (components[i] is ILayoutController and not ILayoutSelfController && components[i].IsActive)
                return true;
        return false;
    }

    /// <summary>
    /// Returns the layout root: the top of the unbroken chain of groups and fitters above the rectangle. Null when no layout applies.
    /// </summary>
    static RectTransform? RootOf(RectTransform rect)
    {
        var root = rect;
        while (root.Parent is RectTransform parent && DependsOnChildren(parent))
            root = parent;
        return !ReferenceEquals(root, rect) || HasController(rect) ? root : null;
    }

    static bool DependsOnChildren(RectTransform rect)
    {
        if (HasGroup(rect))
            return true;
        var components = rect.GameObject.Components;
        for (int i = 0; i < components.Length; i++)
            if (components[i] is ILayoutChildrenFitter && components[i].IsActive)
                return true;
        return false;
    }

    static bool HasController(RectTransform rect)
    {
        var components = rect.GameObject.Components;
        for (int i = 0; i < components.Length; i++)
            if (components[i] is ILayoutController && components[i].IsActive)
                return true;
        return false;
    }

    static int DepthOf(Transform t)
    {
        int depth = 0;
        for (var p = t.Parent; p is not null; p = p.Parent)
            depth++;
        return depth;
    }

    static void Rebuild(RectTransform root)
    {
        if (!root.GameObject.ActiveInHierarchy)
            return;
        var pass = passes.Count > 0 ? passes.Pop() : new LayoutPass();
        running.Add(root);
        try
        {
            for (int i = 0; i < MaxRounds && !pass.Run(root); i++) { }
        }
        finally
        {
            running.RemoveAt(running.Count - 1);
            passes.Push(pass);
        }
    }
}

/// <summary>The elements and controllers of one tree, parents first, and the passes over them.</summary>
sealed class LayoutPass
{
    readonly List<ILayoutElement> elements = [];
    readonly List<ILayoutController> controllers = [];

    /// <summary>Runs the passes. Returns false when an object changed its size after its group had read it: then they must run again.</summary>
    public bool Run(RectTransform root)
    {
        Collect(root);
        // children before parents: the list is in tree order, so backwards
        for (int i = elements.Count - 1; i >= 0; i--)
            Guarded(elements[i], static e => e.CalculateInputHorizontal());
        for (int i = 0; i < controllers.Count; i++)
            Guarded(controllers[i], static c => c.SetLayoutHorizontal());
        for (int i = elements.Count - 1; i >= 0; i--)
            Guarded(elements[i], static e => e.CalculateInputVertical());
        for (int i = 0; i < controllers.Count; i++)
            Guarded(controllers[i], static c => c.SetLayoutVertical());
        bool settled = !controllers.Exists(static c => c is LayoutGroup { IsSettled: false });
        elements.Clear();
        controllers.Clear();
        return settled;
    }

    static void Guarded<T>(T target, Action<T> step)
        where T : class
    {
        try
        {
            step(target);
        }
        catch (Exception e)
        {
            Failures.Report((Component)(object)target, "layout", e);
        }
    }

    /// <summary>
    /// Collects the elements and controllers of a tree. An object without any layout component ends the walk down its branch.
    /// </summary>
    void Collect(Transform node)
    {
        var components = node.GameObject.Components;
        bool any = false;
        for (int i = 0; i < components.Length; i++)
        {
            var c = components[i];
            if (c is not (ILayoutElement or ILayoutController) || !c.IsActive)
                continue;
            any = true;
            if (c is ILayoutElement element)
                elements.Add(element);
            if (c is ILayoutSelfController self)
                controllers.Add(self);
        }
        if (!any)
            return;
        for (int i = 0; i < components.Length; i++)
            if (components[i] is ILayoutController c and not ILayoutSelfController && components[i].IsActive)
                controllers.Add(c);
        for (int i = 0; i < node.ChildCount; i++)
            Collect(node.GetChild(i));
    }
}
