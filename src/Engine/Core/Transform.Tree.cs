namespace Engine;

// Links to parent and children. Roots are the children of the world.
public partial class Transform
{
    List<Transform>? children;

    /// <summary>The sibling index at which this transform was last found.</summary>
    int place;

    /// <summary>Grows when parents, the order of siblings or what a canvas draws change at or below this transform.</summary>
    internal int TreeVersion { get; private set; }

    /// <summary>The highest <see cref="TreeVersion"/> of all transforms.</summary>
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

    /// <summary>The position among the siblings: the drawing order in a canvas, and the order of every traversal.</summary>
    public int SiblingIndex
    {
        get
        {
            if (Siblings is not { } all)
                return 0;
            // search down from the last known index: removing siblings lowers the index, seldom by much
            for (int i = Math.Min(place, all.Count - 1); i >= 0; i--)
                if (ReferenceEquals(all[i], this))
                    return place = i;
            return place = all.IndexOf(this);
        }
        set
        {
            if (Siblings is not { } all || IsDestroyed)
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

    /// <summary>Finds a descendant by its relative path, inactive ones included; null when there is none.</summary>
    public Transform? Find(string path) => IsDestroyed ? null : Find(path.AsSpan(), activeOnly: false);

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

    /// <summary>Whether this transform is <paramref name="other"/> or one of its descendants.</summary>
    public bool IsChildOf(Transform other)
    {
        for (var t = this; t is not null; t = t.Parent)
            if (ReferenceEquals(t, other))
                return true;
        return false;
    }

    public void SetParent(Transform? parent, bool keepWorld)
    {
        if (IsDestroyed || GameObject.IsDestroying)
            return;
        if (parent == null)
            parent = null; // a destroyed parent counts as null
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

    /// <summary>Makes every child a root. A child that is being destroyed stays until it is gone.</summary>
    public void DetachChildren()
    {
        foreach (var child in children?.ToArray() ?? [])
            child.SetParent(null, true);
    }

    List<Transform>? Siblings =>
        Parent is { } p ? p.children
        : GameObject.InWorld ? World.RootTransforms
        : null;

    /// <summary>Changes the parent, without refreshing the active state or calling the parent and children callbacks.</summary>
    internal void Hang(Transform? parent)
    {
        Siblings?.RemoveAt(SiblingIndex);
        Parent?.MarkTreeChanged();
        Parent = parent;
        ForceInvalidate();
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

    /// <summary>Called after the transform got another parent.</summary>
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

    /// <summary>Takes over the parent, the children and the position of another transform, which keeps none of them.</summary>
    internal void Replace(Transform old)
    {
        if (old.Siblings is { } siblings)
            siblings[old.SiblingIndex] = this;
        place = old.place;
        Parent = old.Parent;
        children = old.children;
        foreach (var child in children ?? [])
            child.Parent = this;
        old.Isolate();
        DestroyState = old.DestroyState;
        (localPosition, localRotation, localScale) = (old.localPosition, old.localRotation, old.localScale);
        Version = old.Version;
        ForceInvalidate();
        OnMoved(); // the anchored position follows from the local one
        MarkTreeChanged();
        for (int i = 0; i < ChildCount; i++)
            children![i].OnParentChanged();
    }

    /// <summary>Cuts the links of a destroyed tree.</summary>
    internal void Isolate()
    {
        Parent = null;
        children = null;
    }
}
