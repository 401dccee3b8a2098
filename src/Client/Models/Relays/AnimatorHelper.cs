namespace kq;

/// <summary>
/// Watches the animator beside it once a frame and calls handlers by the full-path hash of a state; also passes on two clip events. Nothing
/// here adds it, but a template may; the battle learns of states through a <see cref="StateRelay"/>.
/// </summary>
public partial class AnimatorHelper : Component
{
    public delegate void OnStateChange(Animator animator, int oldHash, int newHash);

    public Action<int>? OnShowFx;
    public Action<int>? OnShowHit;

    readonly Dictionary<int, OnStateChange> enterState = [];
    readonly Dictionary<int, OnStateChange> exitState = [];
    Animator? target;
    int prevHash;

    public void AddEnter(int hash, OnStateChange handler) => enterState[hash] = handler;

    public void AddExit(int hash, OnStateChange handler) => exitState[hash] = handler;

    [Callable]
    public void ShowFx(int val) => OnShowFx?.Invoke(val);

    [Callable]
    public void ShowHit(int val) => OnShowHit?.Invoke(val);

    bool hasChange => enterState.Count > 0 || exitState.Count > 0;

    protected override void OnCreated() => target = GetComponent<Animator>();

    protected override void OnUpdate()
    {
        if (!hasChange || target == null)
            return;
        int oldHash = prevHash;
        int newHash = target.CurrentState().FullPathHash;
        if (newHash == oldHash)
            return;
        prevHash = newHash; // set before the handlers run, or one that throws would be called in every frame
        enterState.GetValueOrDefault(newHash)?.Invoke(target, oldHash, newHash);
        exitState.GetValueOrDefault(oldHash)?.Invoke(target, oldHash, newHash);
    }
}
