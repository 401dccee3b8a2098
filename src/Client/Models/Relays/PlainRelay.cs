/// <summary>A relay whose callbacks take no argument.</summary>
public abstract class PlainRelay : StateRelay
{
    /// <summary>
    /// On the idle state BindPoint fills this with ??=, so a handler set earlier stays.
    /// </summary>
    public Action? stateEnter;
    public Action? stateExit;

    public override void OnStateEnter(Animator animator, AnimatorStateInfo state, int layer) => stateEnter?.Invoke();

    public override void OnStateExit(Animator animator, AnimatorStateInfo state, int layer) => stateExit?.Invoke();

    public override void Clear(object? owner)
    {
        // Without gives null when owner is null or is the delegate's Target; otherwise the handler
        // stays.
        stateEnter = Without(stateEnter, owner);
        stateExit = Without(stateExit, owner);
    }
}
