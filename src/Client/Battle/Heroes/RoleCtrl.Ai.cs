namespace kq;

// The small battle AI of heroes that are flagged as soldiers.
public partial class RoleCtrl
{
    /// <summary>The reach of its attack, in world units.</summary>
    public float CanAttackdis = 1.7f;

    /// <summary>How far it looks for a target.</summary>
    public float finddis = 30;

    /// <summary>1 fires a bullet with each attack.</summary>
    public int AttackType = 1;

    /// <summary>The AI has started.</summary>
    public bool startMoveToPos;

    public uint sid => uinfo.sid;
    public int hp => NotBuilt.Answer<int>();
}
