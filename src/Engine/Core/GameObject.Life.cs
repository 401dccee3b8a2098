namespace Engine;

// Switching on and off, creation and destruction of a tree. A change is first written down for the whole tree, then each component is told;
// components compare with what they were told last, so callbacks may change everything again.
public sealed partial class GameObject
{
    bool destroying;

    /// <summary>The object's destruction has begun, and nothing can stop it.</summary>
    internal bool IsDestroying => destroying;

    public bool ActiveSelf { get; private set; } = true;
    public bool ActiveInHierarchy { get; private set; }

    /// <summary>How often the object was shown or hidden. Whoever finds another number than before may be looking at a reused copy.</summary>
    internal int Switches { get; private set; }

    /// <summary>Whether the object lies in the world; false for templates, which lie outside every scene and run nothing.</summary>
    internal bool InWorld { get; private set; }

    /// <summary>Whether a root lies in the world; its descendants follow the root.</summary>
    internal bool Placed { get; set; }

    public void SetActive(bool on)
    {
        if (ActiveSelf == on || IsDestroyed)
            return;
        ActiveSelf = on;
        Refresh();
        Transform.Parent?.TellChildrenChanged();
    }

    /// <summary>Adds templates to the world as roots. All are added before the first one gets a callback.</summary>
    internal static void EnterWorld(params ReadOnlySpan<GameObject> roots)
    {
        foreach (var root in roots)
        {
            root.Placed = true;
            World.AddRoot(root.Transform);
        }
        Refresh(roots);
    }

    /// <summary>Updates the tree's state after <see cref="ActiveSelf"/> or the parent changed, or destruction was requested.</summary>
    internal void Refresh() => Refresh(this);

    static void Refresh(params ReadOnlySpan<GameObject> changed)
    {
        var told = Scratch<Component>.Rent();
        foreach (var x in changed)
            x.Spread(told);
        for (int i = 0; i < told.Count; i++)
        {
            told[i].Sync();
            if (!told[i].GameObject.ActiveInHierarchy)
                told[i].OnHidden();
        }
        Scratch<Component>.Return(told);
    }

    void Spread(List<Component> told)
    {
        var above = Transform.Parent?.GameObject;
        bool inWorld = above?.InWorld ?? Placed;
        bool pending = IsDestroyRequested || above is { IsDestroyPending: true };
        bool active = ActiveSelf && inWorld && !destroying && (above is null || above.ActiveInHierarchy);
        if (active == ActiveInHierarchy && pending == IsDestroyPending && inWorld == InWorld)
            return;
        bool switched = active != ActiveInHierarchy;
        if (switched)
            Switches++;
        ActiveInHierarchy = active;
        InWorld = inWorld;
        SetPending(this, pending);
        SetPending(Transform, pending);
        foreach (var c in Components)
        {
            SetPending(c, pending || c.IsDestroyRequested);
            if (switched)
                told.Add(c);
        }
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.Spread(told);
    }

    static void SetPending(EngineObject x, bool pending) =>
        x.DestroyState = pending ? x.DestroyState | Destruction.Pending : x.DestroyState & ~Destruction.Pending;

    internal override void RequestDestroy()
    {
        DestroyState |= Destruction.Requested;
        Refresh();
    }

    /// <summary>
    /// Runs the disable and destroy callbacks, then cuts the whole tree off. Children that a callback moves elsewhere live on.
    /// </summary>
    internal override void DestroyNow()
    {
        if (destroying)
            return;
        destroying = true;
        RequestDestroy();
        var below = Scratch<Component>.Rent();
        do
        {
            below.Clear();
            CollectUntold(below);
            foreach (var c in below)
                if (c.Transform.IsChildOf(Transform))
                    TellDestroyed(c);
        } while (below.Count > 0);
        Scratch<Component>.Return(below);
        if (IsDestroyed)
            return;
        Transform.LeaveParent();
        CutOff();
    }

    /// <summary>
    /// Runs a component's last callbacks. Its object is marked first, so that no callback can move it out of the tree.
    /// </summary>
    static void TellDestroyed(Component c)
    {
        for (var t = c.Transform; !t.GameObject.destroying; t = t.Parent!)
            t.GameObject.destroying = true;
        c.TellDestroyed();
    }

    /// <summary>Collects the components whose OnDestroyed is still to be called.</summary>
    void CollectUntold(List<Component> into)
    {
        foreach (var c in Components)
            if (c.AwaitsOnDestroyed)
                into.Add(c);
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.CollectUntold(into);
    }

    void CutOff()
    {
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.CutOff();
        foreach (var c in Components)
            c.End();
        components = [];
        count = 0;
        ActiveSelf = false;
        Transform.Isolate();
        Transform.End();
        End();
    }
}
