/// <summary>A relay whose callbacks get the animator state, with how far it has played.</summary>
public abstract class StateInfoRelay : StateRelay
{
    public Action<AnimatorStateInfo>? stateEnter;
    public Action<AnimatorStateInfo>? stateExit;

    public override void OnStateEnter(Animator animator, AnimatorStateInfo state, int layer) => stateEnter?.Invoke(state);

    public override void OnStateExit(Animator animator, AnimatorStateInfo state, int layer) => stateExit?.Invoke(state);

    public override void Clear(object? owner)
    {
        stateEnter = Without(stateEnter, owner);
        stateExit = Without(stateExit, owner);
    }
}
