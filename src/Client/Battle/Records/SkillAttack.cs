namespace kq.model;

/// <summary>
/// One attack of a skill on a target. Nothing here uses it; <see cref="kq.skill.SkillActionData"/> describes a skill action.
/// </summary>
public class SkillAttack
{
    public int skillid;
    public uint targetid;
    public uint srcid;
    public int stage;
}
