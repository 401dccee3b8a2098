namespace Engine;

// Links to parent and children. Roots are the children of the world.
public partial class Transform
{
    List<Transform>? children;

    /// <summary>Where this one was found last among its siblings.</summary>
    int place;

    /// <summary>Grows with every change of parents, of the order of siblings, and of activity.</summary>
    internal static int TreeVersion { get; set; }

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
            if (place < all.Count && ReferenceEquals(all[place], this))
                return place;
            return place = all.IndexOf(this);
        }
        set
        {
            if (Siblings is not { } all || IsDead)
                return;
            int from = SiblingIndex,
                to = Math.Clamp(value, 0, all.Count - 1);
            if (from == to || from < 0)
                return;
            all.RemoveAt(from);
            all.Insert(to, this);
            place = to;
            TreeVersion++;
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
            if (!first.SequenceEqual(child.GameObject.Name) || activeOnly && !child.GameObject.ActiveSelf)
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
        Parent = parent;
        stale = false;
        Invalidate();
        TreeVersion++;
        if (parent is null)
        {
            GameObject.Placed = GameObject.InWorld;
            if (GameObject.InWorld)
                World.AddRoot(this);
        }
        else
            (parent.children ??= []).Add(this);
        OnParentChanged();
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
        TreeVersion++;
        old?.TellChildrenChanged();
    }

    /// <summary>Cuts the links of a dead tree.</summary>
    internal void Isolate()
    {
        Parent = null;
        children = null;
    }
}
