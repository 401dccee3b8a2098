namespace Engine;

/// <summary>The callbacks of a component, by their method names without "On".</summary>
[Flags]
internal enum Callback
{
    None = 0,
    Created = 1 << 0,
    Enabled = 1 << 1,
    Disabled = 1 << 2,
    Start = 1 << 3,
    FixedUpdate = 1 << 4,
    Update = 1 << 5,
    LateUpdate = 1 << 6,
    Destroyed = 1 << 7,
    RectChanged = 1 << 8,
    ChildrenChanged = 1 << 9,
    ParentChanged = 1 << 10,
    AnimatedProperties = 1 << 11,
    PreCull = 1 << 12,
    PreRender = 1 << 13,
    PostRender = 1 << 14,
    GUI = 1 << 15,
    AppFocus = 1 << 16,
    AppPause = 1 << 17,
    QuitRequest = 1 << 18,
    Quit = 1 << 19,
    ChildResized = 1 << 20,

    /// <summary>The callbacks that the world calls on every component that overrides them.</summary>
    Everywhere = FixedUpdate | Update | LateUpdate | GUI | AppFocus | AppPause | QuitRequest | Quit,
}

public abstract partial class Component
{
    Callback overridden;
    bool created;
    bool started;
    bool on;
    bool toldDestroyed;

    /// <summary>The passes whose lists hold this component.</summary>
    internal Callback Listed;

    // counts of running tasks and delayed calls; at 0, ending the component needs no search of the global lists
    internal int TaskCount;
    internal int CallCount;
    internal int Order { get; private set; }

    /// <summary>True between the component's OnEnabled and its OnDisabled.</summary>
    internal bool IsLive => on;

    internal bool Has(Callback what) => (overridden & what) != 0;

    internal bool IsCreated => created && !IsDestroyed;
    internal bool AwaitsOnDestroyed => created && !toldDestroyed;

    internal void Attach(GameObject to)
    {
        GameObject = to;
        overridden = Callbacks.Of(GetType());
        Order = UpdateOrder;
    }

    /// <summary>Calls OnCreated, OnEnabled or OnDisabled for whatever changed since the last call.</summary>
    internal void Sync()
    {
        if (IsDestroyed || toldDestroyed)
            return;
        if (!created && GameObject.ActiveInHierarchy)
        {
            created = true;
            Call(Callback.Created);
        }
        bool now = created && enabled && GameObject.ActiveInHierarchy && !toldDestroyed;
        if (now == on)
            return;
        on = now;
        if (!on)
        {
            Call(Callback.Disabled);
            return;
        }
        if (started)
            Passes.Add(this);
        else
            Passes.AwaitStart(this);
        Call(Callback.Enabled);
    }

    /// <summary>
    /// Called when the object has become inactive, also for a component that was disabled before. Ends the tasks that run only while the
    /// object is active.
    /// </summary>
    internal virtual void OnHidden() => Tasks.End(this, onlyHidden: true);

    internal void EndAll()
    {
        Tasks.End(this);
        DelayedCalls.Cancel(this);
    }

    private protected override void OnDestroyDone() => EndAll();

    internal void Start()
    {
        if (!on || started)
            return;
        started = true;
        Call(Callback.Start);
        if (on)
            Passes.Add(this);
    }

    internal void TellDestroyed()
    {
        if (!created || toldDestroyed)
            return;
        toldDestroyed = true; // set first, so that no other callback follows, whatever OnDisabled and OnDestroyed do
        if (on)
        {
            on = false;
            Call(Callback.Disabled);
        }
        Call(Callback.Destroyed);
    }

    internal override void DestroyNow()
    {
        DestroyState |= Destruction.Requested | Destruction.Pending;
        TellDestroyed();
        GameObject?.Remove(this);
        End();
    }

    /// <summary>Calls a callback without arguments, if the class overrides it. An exception is logged and ends this call only.</summary>
    internal void Call(Callback what)
    {
        if ((overridden & what) == 0)
            return;
        try
        {
            switch (what)
            {
                case Callback.Update:
                    OnUpdate();
                    break;
                case Callback.LateUpdate:
                    OnLateUpdate();
                    break;
                case Callback.FixedUpdate:
                    OnFixedUpdate();
                    break;
                case Callback.Created:
                    OnCreated();
                    break;
                case Callback.Enabled:
                    OnEnabled();
                    break;
                case Callback.Disabled:
                    OnDisabled();
                    break;
                case Callback.Start:
                    OnStart();
                    break;
                case Callback.Destroyed:
                    OnDestroyed();
                    break;
                case Callback.RectChanged:
                    OnRectChanged();
                    break;
                case Callback.ChildrenChanged:
                    OnChildrenChanged();
                    break;
                case Callback.ChildResized:
                    OnChildResized();
                    break;
                case Callback.ParentChanged:
                    OnParentChanged();
                    break;
                case Callback.AnimatedProperties:
                    OnAnimatedProperties();
                    break;
                case Callback.PreCull:
                    OnPreCull();
                    break;
                case Callback.PreRender:
                    OnPreRender();
                    break;
                case Callback.PostRender:
                    OnPostRender();
                    break;
                case Callback.GUI:
                    OnGUI();
                    break;
                case Callback.Quit:
                    OnQuit();
                    break;
            }
        }
        catch (Exception e)
        {
            Failures.Report(this, "On" + what, e);
        }
    }

    /// <summary>Calls the focus, pause or quit request callback. Returns false only when the component refuses to quit.</summary>
    internal bool Call(Callback what, bool argument)
    {
        if ((overridden & what) == 0)
            return true;
        try
        {
            if (what == Callback.QuitRequest)
                return OnQuitRequest();
            if (what == Callback.AppFocus)
                OnAppFocus(argument);
            else
                OnAppPause(argument);
        }
        catch (Exception e)
        {
            Failures.Report(this, "On" + what, e);
        }
        return true;
    }
}

/// <summary>Finds which callbacks a class overrides, and caches the result for each class.</summary>
internal static class Callbacks
{
    const System.Reflection.BindingFlags Own =
        System.Reflection.BindingFlags.Instance
        | System.Reflection.BindingFlags.NonPublic
        | System.Reflection.BindingFlags.Public
        | System.Reflection.BindingFlags.DeclaredOnly;
    static readonly Dictionary<Type, Callback> known = new() { [typeof(Component)] = Callback.None };
    static readonly Dictionary<string, Callback> names = Enum.GetValues<Callback>().ToDictionary(c => "On" + c);

    public static Callback Of(Type type)
    {
        if (known.TryGetValue(type, out var found))
            return found;
        found = Of(type.BaseType!);
        foreach (var method in type.GetMethods(Own))
            if (method.IsVirtual && names.TryGetValue(method.Name, out var callback))
                found |= callback;
        return known[type] = found;
    }
}
