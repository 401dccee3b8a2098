/// <summary>Reports the idle state, and clears the action parameters there so that no stale request is played again.</summary>
public class IdleBehaviour : PlainRelay
{
    public override void OnStateEnter(Animator animator, AnimatorStateInfo state, int layer)
    {
        animator.SetInt("skill", 0);
        animator.SetBool("doskill", false);
        animator.SetBool("hurt", false);
        animator.SetBool("stun", false);
        animator.ResetTrigger("interrupt");
        base.OnStateEnter(animator, state, layer);
    }

    public override void OnStateExit(Animator animator, AnimatorStateInfo state, int layer)
    {
        animator.ResetTrigger("interrupt");
        base.OnStateExit(animator, state, layer);
    }
}
