namespace kq.model;

public class SkillAttack
{
    public int skillid;
    public uint targetid;
    public uint srcid;
    public int stage;
}
