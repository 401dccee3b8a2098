/// <summary>Tells the camera controller that its clip has ended.</summary>
public class CameraBehaviour : StateBehaviour
{
    public Action? stateExit;

    public override void OnStateExit(Animator animator, AnimatorStateInfo state, int layer)
    {
        LoggerHelper.Debug($"OnStateExit:{state.NameHash}");
        stateExit?.Invoke();
    }

    public override void OnMachineExit(Animator animator)
    {
        LoggerHelper.Debug($"OnStateMachineExit:{animator.Name}");
        stateExit?.Invoke();
    }
}
