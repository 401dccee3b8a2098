/// <summary>Stands on a state of the loading door's animator: the door has opened.</summary>
public class OpenDoorBehaviour : StateBehaviour
{
    public Action? stateEnter;
    public Action? stateExit;

    public override void OnStateExit(Animator animator, AnimatorStateInfo state, int layer)
    {
        stateExit?.Invoke();
        animator.SetBool("open", false);
    }
}
