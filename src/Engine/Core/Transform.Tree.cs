namespace Engine;

// Links to parent and children. Roots are the children of the world.
public partial class Transform
{
    List<Transform>? children;

    /// <summary>Where this one was found last among its siblings.</summary>
    int place;

    /// <summary>Grows when parents or the order of siblings change at or below this one, or what a canvas draws there.</summary>
    internal int TreeVersion { get; private set; }

    /// <summary>The latest <see cref="TreeVersion"/> of all.</summary>
    internal static int LatestTreeVersion { get; private set; }

    public Transform? Parent { get; private set; }

    public Transform Root
    {
        get
        {
            var t = this;
            while (t.Parent is { } above)
                t = above;
            return t;
        }
    }

    public int ChildCount => children?.Count ?? 0;

    public Transform GetChild(int index) => (children ?? throw new ArgumentOutOfRangeException(nameof(index)))[index];

    /// <summary>Drawing order in a canvas, order of walks everywhere.</summary>
    public int SiblingIndex
    {
        get
        {
            if (Siblings is not { } all)
                return 0;
            // siblings that leave move it forward, seldom far
            for (int i = Math.Min(place, all.Count - 1); i >= 0; i--)
                if (ReferenceEquals(all[i], this))
                    return place = i;
            return place = all.IndexOf(this);
        }
        set
        {
            if (Siblings is not { } all || IsDead)
                return;
            int from = SiblingIndex;
            int to = Math.Clamp(value, 0, all.Count - 1);
            if (from == to || from < 0)
                return;
            all.RemoveAt(from);
            all.Insert(to, this);
            place = to;
            Parent?.MarkTreeChanged();
            Parent?.TellChildrenChanged();
        }
    }

    public void SetAsFirstSibling() => SiblingIndex = 0;

    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    /// <summary>A relative path; inactive children are found too.</summary>
    public Transform? Find(string path) => IsDead ? null : Find(path.AsSpan(), activeOnly: false);

    internal Transform? Find(ReadOnlySpan<char> path, bool activeOnly)
    {
        if (path.IsEmpty)
            return this;
        int cut = path.IndexOf('/');
        var first = cut < 0 ? path : path[..cut];
        var rest = cut < 0 ? default : path[(cut + 1)..];
        for (int i = 0; i < ChildCount; i++)
        {
            var child = children![i];
            if (!first.SequenceEqual(child.GameObject.Name) || (activeOnly && !child.GameObject.ActiveSelf))
                continue;
            if (child.Find(rest, activeOnly) is { } found)
                return found;
        }
        return null;
    }

    /// <summary>Also of itself.</summary>
    public bool IsChildOf(Transform other)
    {
        for (var t = this; t is not null; t = t.Parent)
            if (ReferenceEquals(t, other))
                return true;
        return false;
    }

    public void SetParent(Transform? parent, bool keepWorld)
    {
        if (IsDead || GameObject.IsDying)
            return;
        if (parent == null)
            parent = null; // a dead one is none
        if (ReferenceEquals(parent, Parent))
            return;
        if (parent is not null && parent.IsChildOf(this))
        {
            Log.Warning($"'{Name}' cannot hang below itself");
            return;
        }
        var (position, rotation, scale) = keepWorld ? (Position, Rotation, LossyScale) : default;
        var old = Parent;
        Hang(parent);
        if (keepWorld)
            PlaceInWorld(position, rotation, scale);
        GameObject.Refresh();
        old?.TellChildrenChanged();
        parent?.TellChildrenChanged();
        GameObject.TellBelow(Callback.ParentChanged);
    }

    public void DetachChildren()
    {
        while (ChildCount > 0)
            children![0].SetParent(null, true);
    }

    List<Transform>? Siblings =>
        Parent is { } p ? p.children
        : GameObject.InWorld ? World.RootTransforms
        : null;

    /// <summary>Changes the links and tells nobody.</summary>
    internal void Hang(Transform? parent)
    {
        Siblings?.RemoveAt(SiblingIndex);
        Parent?.MarkTreeChanged();
        Parent = parent;
        stale = false;
        Invalidate();
        MarkTreeChanged();
        if (parent is null)
        {
            GameObject.Placed = GameObject.InWorld;
            if (GameObject.InWorld)
                World.AddRoot(this);
        }
        else
            (parent.children ??= []).Add(this);
        place = (Siblings?.Count ?? 0) - 1;
        OnParentChanged();
    }

    internal void MarkTreeChanged()
    {
        LatestTreeVersion++;
        for (var t = this; t is not null; t = t.Parent)
            t.TreeVersion = LatestTreeVersion;
    }

    void PlaceInWorld(Vector3 position, Quaternion rotation, Vector3 scale)
    {
        Position = position;
        Rotation = rotation;
        var above = Parent?.LossyScale ?? Vector3.One;
        LocalScale = new(Relative(scale.X, above.X), Relative(scale.Y, above.Y), Relative(scale.Z, above.Z));
        static float Relative(float own, float above) => above == 0 ? own : own / above;
    }

    /// <summary>The parent, or the parent's rectangle, is another one.</summary>
    private protected virtual void OnParentChanged() { }

    private protected List<Transform>? Children => children;

    internal void TellChildrenChanged() => GameObject.Tell(Callback.ChildrenChanged);

    internal void LeaveParent()
    {
        var old = Parent;
        int index = SiblingIndex;
        if (index >= 0)
            Siblings?.RemoveAt(index);
        Parent = null;
        old?.MarkTreeChanged();
        old?.TellChildrenChanged();
    }

    /// <summary>Cuts the links of a dead tree.</summary>
    internal void Isolate()
    {
        Parent = null;
        children = null;
    }
}
