namespace kq;

/// <summary>
/// The hashes of the states of a hero's animator. Nothing here uses it; <see cref="RoleCtrl"/> sets the animator's parameters by name.
/// </summary>
public static class RoleAnimHash
{
    public static readonly int IDLE = Animator.StringToHash(RoleAnimName.IDLE);
    public static readonly int WALK = Animator.StringToHash("Base Layer.walk");
    public static readonly int DIE = Animator.StringToHash("Base Layer.die");
    public static readonly int STUN_HASH = Animator.StringToHash("Base Layer.stun");
    public static readonly int HURT_HASH = Animator.StringToHash("Base Layer.hurt");
    public static readonly int[] SKILL_HASHS = [.. Enumerable.Range(1, 5).Select(n => Animator.StringToHash("Base Layer.skill" + n))];
}
