namespace Engine;

/// <summary>
/// A part of a scene object. Only the life-cycle methods that a class overrides are called; an exception in one is logged and ends that
/// call only.
/// </summary>
public abstract partial class Component : SceneMember
{
    bool enabled = true;

    public GameObject GameObject { get; private set; } = null!;
    public Transform Transform => GameObject.Transform;
    public sealed override string Name
    {
        get => GameObject is null ? "" : GameObject.Name;
        set
        {
            if (GameObject is not null)
                GameObject.Name = value;
        }
    }

    [Authored]
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value)
                return;
            enabled = value;
            if (GameObject is not null)
                Sync();
        }
    }

    /// <summary>Whether the component is enabled and its object is active in the hierarchy.</summary>
    public bool IsActive => enabled && GameObject is { ActiveInHierarchy: true } && !IsDestroyed;

    /// <summary>The position of the class in the update pass; equal values keep creation order.</summary>
    public virtual int UpdateOrder => 0;

    /// <summary>
    /// Whether the class works on a rectangle, as all parts of the interface do. Its object is given a <see cref="RectTransform"/> when the
    /// component is added.
    /// </summary>
    protected internal virtual bool NeedsRect => false;

    public T? GetComponent<T>()
        where T : class => GameObject.GetComponent<T>();

    public T? GetComponentInParent<T>()
        where T : class => GameObject.GetComponentInParent<T>();

    public T? GetComponentInChildren<T>(bool includeInactive = false)
        where T : class => GameObject.GetComponentInChildren<T>(includeInactive);

    public T[] GetComponents<T>()
        where T : class => GameObject.GetComponents<T>();

    public T[] GetComponentsInChildren<T>(bool includeInactive = false)
        where T : class => GameObject.GetComponentsInChildren<T>(includeInactive);

    private protected sealed override GameObject Owner => GameObject;

    internal override string Described => $"{GetType().Name} {GameObject.Described}";

    protected virtual void OnCreated() { }

    protected virtual void OnEnabled() { }

    protected virtual void OnDisabled() { }

    protected virtual void OnStart() { }

    protected virtual void OnFixedUpdate() { }

    protected virtual void OnUpdate() { }

    protected virtual void OnLateUpdate() { }

    protected virtual void OnDestroyed() { }

    protected virtual void OnRectChanged() { }

    /// <summary>Called when a child was added, removed, moved among its siblings, shown or hidden.</summary>
    protected virtual void OnChildrenChanged() { }

    /// <summary>Called when the rectangle of a child has changed its size, whatever changed it.</summary>
    protected virtual void OnChildResized() { }

    protected virtual void OnParentChanged() { }

    protected virtual void OnAnimatedProperties() { }

    protected virtual void OnPreCull() { }

    protected virtual void OnPreRender() { }

    protected virtual void OnPostRender() { }

    protected virtual void OnGUI() { }

    protected virtual void OnAppFocus(bool focused) { }

    protected virtual void OnAppPause(bool paused) { }

    /// <summary>Return false to refuse to close the window.</summary>
    protected virtual bool OnQuitRequest() => true;

    protected virtual void OnQuit() { }

    /// <summary>Called when the object has got another transform.</summary>
    internal virtual void OnTransformReplaced() { }

    /// <summary>
    /// Starts a task: the first step runs at once, then one step a frame. The task ends with its component, and by default also when the
    /// object becomes inactive.
    /// </summary>
    public TaskHandle StartTask(IEnumerator steps, TaskLife life = TaskLife.WhileActive) => Tasks.Start(this, steps, life);

    /// <summary>Starts a <see cref="CallableAttribute">callable</see> method that returns steps.</summary>
    public TaskHandle StartTask(string method)
    {
        if (ComponentRegistry.Find(GetType())?.Methods.GetValueOrDefault(method)?.Call(this, null) is IEnumerator steps)
            return StartTask(steps);
        Log.Warning($"{GetType().Name} on '{Name}' has no callable method '{method}' that returns steps");
        return new TaskHandle(this, TaskLife.WhileActive);
    }

    public void StopTask(TaskHandle? task) => task?.Stop();

    public void StopAllTasks() => Tasks.End(this);

    /// <summary>Calls a callable method after scaled seconds, also while the object is inactive.</summary>
    public void Invoke(string method, float delay) => DelayedCalls.Add(this, method, delay);

    /// <summary>Calls a callable method repeatedly, replacing a running repetition of the same method.</summary>
    public void InvokeRepeating(string method, float first, float period) => DelayedCalls.Add(this, method, first, Math.Max(0, period));

    public void CancelInvoke(string? method = null) => DelayedCalls.Cancel(this, method);
}
