namespace Engine;

/// <summary>Sits on a state of a graph; each animator has copies of its own, which stay as long as its controller.</summary>
public abstract class StateBehaviour
{
    public virtual void OnStateEnter(Animator animator, AnimatorStateInfo state, int layer) { }

    public virtual void OnStateExit(Animator animator, AnimatorStateInfo state, int layer) { }

    /// <summary>The graph itself was left: the animator was switched off or got another one.</summary>
    public virtual void OnMachineExit(Animator animator) { }
}
