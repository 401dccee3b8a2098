/// <summary>Tells the camera controller that its clip has ended.</summary>
public class CameraBehaviour : StateBehaviour
{
    public Action? stateExit;

    /// <summary>The clip has ended here: the camera must not be blended back to where it was before.</summary>
    public override void OnStateFading(Animator animator, AnimatorStateInfo state, int layer) => OnStateExit(animator, state, layer);

    public override void OnStateExit(Animator animator, AnimatorStateInfo state, int layer)
    {
        LoggerHelper.Debug($"OnStateExit:{state.NameHash}");
        animator.Show(this, state.NormalizedTime);
        stateExit?.Invoke();
    }

    public override void OnMachineExit(Animator animator)
    {
        LoggerHelper.Debug($"OnStateMachineExit:{animator.Name}");
        if (stateExit != null)
            animator.Show(this); // the camera was hidden on its way
        stateExit?.Invoke();
    }
}
