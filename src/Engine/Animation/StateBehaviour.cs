namespace Engine;

/// <summary>
/// Callbacks attached to a state of a graph. Each animator has its own instances and keeps them until its controller changes.
/// </summary>
public abstract class StateBehaviour
{
    public virtual void OnStateEnter(Animator animator, AnimatorStateInfo state, int layer) { }

    /// <summary>Called when the blending out of the state begins; not when the next state comes without blending.</summary>
    public virtual void OnStateFading(Animator animator, AnimatorStateInfo state, int layer) { }

    public virtual void OnStateExit(Animator animator, AnimatorStateInfo state, int layer) { }

    /// <summary>Called when the whole graph is left: the animator was disabled or got another controller.</summary>
    public virtual void OnMachineExit(Animator animator) { }
}
