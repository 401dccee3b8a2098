/// <summary>
/// A behaviour for a state of the loading door's animator: reports that the door has opened.
/// Nothing here uses it; kept for animator controllers, which can name it.
/// </summary>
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
