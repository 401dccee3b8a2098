namespace kq;

/// <summary>What the animators of heroes and soldiers have in common.</summary>
static class AnimatorRequests
{
    static readonly string[] stateFlags = ["doskill", "die", "stun", "win", "hurt", "hitdown", "walk"];

    /// <summary>Sets the normal speed and clears the parameters of all states, which leads the animator to idle.</summary>
    public static void Clear(Animator animator)
    {
        animator.Speed = 1;
        animator.SetInt("skill", 0);
        animator.SetInt("attack", 0);
        foreach (string flag in stateFlags)
            animator.SetBool(flag, false);
    }
}
