namespace Engine;

/// <summary>A node of a scene: a name, a transform and components.</summary>
public sealed partial class GameObject : SceneMember
{
    Component[] components = [];
    int count;

    /// <summary>Creates a root of the active scene, with a plain transform.</summary>
    public GameObject(string name = "GameObject")
        : this(name, new Transform(), true) { }

    internal GameObject(string name, Transform transform, bool inWorld)
    {
        Name = name;
        Transform = transform;
        transform.Attach(this);
        Placed = InWorld = ActiveInHierarchy = inWorld;
        if (inWorld)
            World.AddRoot(transform);
    }

    /// <summary>Creates an interface element: an object with a <see cref="RectTransform"/>.</summary>
    public static GameObject NewElement(string name, Transform? parent = null)
    {
        var element = new GameObject(name, new RectTransform(), true);
        if (parent != null)
            element.Transform.SetParent(parent, false);
        return element;
    }

    /// <summary>The object's transform; a <see cref="RectTransform"/> for interface elements.</summary>
    public Transform Transform { get; private set; }

    /// <summary>The transform of an interface element; null for others.</summary>
    public RectTransform? Rect => Transform as RectTransform;

    /// <summary>Render and physics layer, 0 to 31.</summary>
    public int Layer { get; set; }

    public T AddComponent<T>()
        where T : Component, new()
    {
        var c = new T();
        Add(c);
        return c;
    }

    /// <summary>
    /// Adds a component by its registered class name. Returns null and logs a warning for an unknown name. "RectTransform" turns the object
    /// into an interface element.
    /// </summary>
    public SceneMember? AddComponent(string typeName)
    {
        if (typeName is nameof(RectTransform) or $"{nameof(Engine)}.{nameof(RectTransform)}")
            return BecomeElement();
        if (ComponentRegistry.Find(typeName)?.Create?.Invoke() is Component c)
        {
            Add(c);
            return c;
        }
        Log.Warning($"'{Name}': there is no component class '{typeName}'");
        return null;
    }

    /// <summary>
    /// Adds a component of a class known only at run time. Returns null and logs a warning when the class is no registered component.
    /// </summary>
    public SceneMember? AddComponent(Type type) => AddComponent(type.FullName!);

    public T? GetComponent<T>()
        where T : class
    {
        for (int i = 0; i < count; i++)
            if (components[i] is T found && !components[i].IsDestroyRequested)
                return found;
        return IsDestroyed ? null : Transform as T;
    }

    public T? GetComponentInParent<T>()
        where T : class
    {
        for (var t = Transform; t is not null; t = t.Parent)
            if (t.GameObject.GetComponent<T>() is { } found)
                return found;
        return null;
    }

    public T? GetComponentInChildren<T>(bool includeInactive = false)
        where T : class
    {
        if (!includeInactive && !Shows)
            return null;
        if (GetComponent<T>() is { } own)
            return own;
        for (int i = 0; i < Transform.ChildCount; i++)
            if (Transform.GetChild(i).GameObject.GetComponentInChildren<T>(includeInactive) is { } found)
                return found;
        return null;
    }

    public T[] GetComponents<T>()
        where T : class
    {
        var list = Scratch<T>.Rent();
        Collect(list);
        return Take(list);
    }

    public T[] GetComponentsInChildren<T>(bool includeInactive = false)
        where T : class
    {
        var list = Scratch<T>.Rent();
        CollectBelow(list, includeInactive);
        return Take(list);
    }

    public void GetComponents<T>(List<T> into)
        where T : class
    {
        into.Clear();
        Collect(into);
    }

    public void GetComponentsInChildren<T>(List<T> into, bool includeInactive = false)
        where T : class
    {
        into.Clear();
        CollectBelow(into, includeInactive);
    }

    /// <summary>
    /// Finds an active object by name or path. The path is tried from the roots first, then from anywhere below them; a leading "/" makes
    /// no difference.
    /// </summary>
    public static GameObject? Find(string nameOrPath)
    {
        var path = nameOrPath.AsSpan().Trim('/');
        if (path.IsEmpty)
            return null;
        int cut = path.IndexOf('/');
        var first = cut < 0 ? path : path[..cut];
        var rest = cut < 0 ? default : path[(cut + 1)..];
        foreach (var root in World.RootTransforms)
            if (root.GameObject.Match(first, rest) is { } found)
                return found;
        foreach (var root in World.RootTransforms)
            if (root.GameObject.MatchBelow(first, rest) is { } found)
                return found;
        return null;
    }

    /// <summary>Keeps the object's whole root, with unchanged path, when scenes are replaced.</summary>
    public static void DontDestroyOnLoad(GameObject x)
    {
        if (x != null)
            x.Transform.Root.GameObject.Survives = true;
    }

    private protected override GameObject Owner => this;

    /// <summary>The file that this object was read from as a template, or that its template was read from; null for all other objects.</summary>
    internal string? Source { get; set; }

    /// <summary>The object's path from its root, and the file of the nearest template.</summary>
    internal override string Described
    {
        get
        {
            string path = Name;
            string? source = Source;
            for (var above = Transform.Parent; above is not null; above = above.Parent)
            {
                path = $"{above.Name}/{path}";
                source ??= above.GameObject.Source;
            }
            return source is null ? $"'{path}'" : $"'{path}' ({source})";
        }
    }

    /// <summary>Whether the object stays when scenes are replaced. Only the value of a root counts.</summary>
    internal bool Survives { get; private set; }

    GameObject? Match(ReadOnlySpan<char> first, ReadOnlySpan<char> rest)
    {
        if (!ActiveInHierarchy || !first.SequenceEqual(Name))
            return null;
        return Transform.Find(rest, activeOnly: true)?.GameObject;
    }

    GameObject? MatchBelow(ReadOnlySpan<char> first, ReadOnlySpan<char> rest)
    {
        if (!ActiveInHierarchy)
            return null;
        for (int i = 0; i < Transform.ChildCount; i++)
        {
            var child = Transform.GetChild(i).GameObject;
            if ((child.Match(first, rest) ?? child.MatchBelow(first, rest)) is { } found)
                return found;
        }
        return null;
    }

    void Collect<T>(List<T> into)
        where T : class
    {
        if (!IsDestroyed && Transform is T place)
            into.Add(place);
        for (int i = 0; i < count; i++)
            if (components[i] is T found && !components[i].IsDestroyRequested)
                into.Add(found);
    }

    void CollectBelow<T>(List<T> into, bool includeInactive)
        where T : class
    {
        if (!includeInactive && !Shows)
            return;
        Collect(into);
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.CollectBelow(into, includeInactive);
    }

    /// <summary>Whether searches treat the object as active. Templates are never active, so their own switch counts.</summary>
    bool Shows => ActiveInHierarchy || (!InWorld && ActiveSelf);

    static T[] Take<T>(List<T> list)
    {
        var result = list.ToArray();
        Scratch<T>.Return(list);
        return result;
    }

    /// <summary>All components in their order, those that are to be destroyed included.</summary>
    internal ReadOnlySpan<Component> Components => components.AsSpan(0, count);

    internal void Add(Component c)
    {
        c.Attach(this);
        if (IsDestroyed)
        {
            c.End();
            return;
        }
        if (c.NeedsRect)
            BecomeElement();
        if (count == components.Length)
            Array.Resize(ref components, Math.Max(2, count * 2));
        components[count++] = c;
        if (IsDestroyPending)
            c.DestroyState |= Destruction.Pending;
        c.Sync();
    }

    /// <summary>
    /// Gives the object a <see cref="RectTransform"/>, if it has none yet, in place of its plain transform: parent, children, position and
    /// what scripts hold stay.
    /// </summary>
    RectTransform BecomeElement()
    {
        if (Transform is RectTransform own)
            return own;
        var plain = Transform;
        var rect = new RectTransform();
        rect.Attach(this);
        Transform = rect;
        rect.Replace(plain);
        LuaHost.Replace(plain, rect);
        plain.End();
        foreach (var c in Components)
            c.OnTransformReplaced();
        return rect;
    }

    internal void Remove(Component c)
    {
        int i = Array.IndexOf(components, c, 0, count);
        if (i < 0)
            return;
        Array.Copy(components, i + 1, components, i, --count - i);
        components[count] = null!;
    }
}
