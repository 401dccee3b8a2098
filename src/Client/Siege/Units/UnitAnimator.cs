namespace kq.siege;

/// <summary>
/// The parameters by which soldiers and buildings drive their animators. States are those of <see cref="eRoleAnimaState"/>.
/// </summary>
static class UnitAnimator
{
    /// <summary>Clears the parameters of the earlier state, which alone leads to idle, and sets those of the new state.</summary>
    /// <param name="variant">The number of the skill or of the attack; skill 0 is none.</param>
    public static void Play(Animator animator, int state, int variant)
    {
        animator.SetInt("attack", 0);
        animator.SetBool("die", state == eRoleAnimaState.DIE);
        animator.SetBool("win", state == eRoleAnimaState.WIN);
        animator.SetBool("walk", state == eRoleAnimaState.WALK);
        if (state == eRoleAnimaState.ATTACK)
        {
            animator.SetTrigger("tattack");
            animator.SetInt("attack", variant);
        }
        else if (state == eRoleAnimaState.SKILL && variant != 0)
        {
            animator.SetTrigger("tskill");
            animator.SetInt("skill", variant);
        }
    }

    public static void Stop(Animator animator, int state)
    {
        switch (state)
        {
            case eRoleAnimaState.WALK:
                animator.SetBool("walk", false);
                break;
            case eRoleAnimaState.SKILL:
                animator.SetBool("break", true);
                animator.SetInt("skill", 0);
                break;
            case eRoleAnimaState.WIN:
                animator.SetBool("win", false);
                break;
            case eRoleAnimaState.DIE:
                animator.SetBool("die", false);
                break;
        }
    }
}
