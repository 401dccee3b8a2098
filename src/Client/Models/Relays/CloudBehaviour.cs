/// <summary>Chains the states of the cloud curtain: leaving one sets the flag of the next.</summary>
public class CloudBehaviour : StateInfoRelay
{
    /// <summary>The name of the animator state that this behaviour sits on.</summary>
    [Authored]
    public string action = "";

    public override void OnStateExit(Animator animator, AnimatorStateInfo state, int layer)
    {
        base.OnStateExit(animator, state, layer);
        string? next = action switch
        {
            "close" => "idle1",
            "idle1" => "open",
            "open" => "idle2",
            _ => null,
        };
        if (next != null)
            animator.SetBool(next, true);
    }
}
