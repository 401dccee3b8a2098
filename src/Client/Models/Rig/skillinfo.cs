/// <summary>
/// The effects and targets of one action of a rig in show mode. Each template is copied when it is first needed, and only once.
/// </summary>
[LuaVisible("skillinfo"), Authored]
public class skillinfo
{
    public GameObject? skill;
    public GameObject? startSkill;
    public GameObject? weaponEffect;
    public GameObject? TargetHero;
    public GameObject? TargetSoldier;
    public GameObject? area;
    public GameObject? self_area;

    /// <summary>The area between the two sides.</summary>
    public GameObject? middle_area;
    public string SkillName = "";
    public int type = SkillType.TO_HERO;
    public int localType = SkillLocType.Attack_self;
    public int attackPos = SkillAttackPos.self;
    public int startSkillPos = StartSkillPos.self;

    GameObject?[] otherWeaponEffects = [];

    public GameObject? skill_install => CopyOnce(ref field, skill);
    public GameObject? startSkill_install => CopyOnce(ref field, startSkill);
    public GameObject? weaponEffect_install => CopyOnce(ref field, weaponEffect);
    public GameObject? leftWeaponEffect_install => CopyOnce(ref field, weaponEffect);
    public GameObject? rightWeaponEffect_install => CopyOnce(ref field, weaponEffect);

    /// <summary>Where the skill's effect goes; null stands for the model itself.</summary>
    public GameObject? SkillTarget =>
        localType switch
        {
            SkillLocType.Attack_pos or SkillLocType.Attack_pos_by_world => TargetHero,
            SkillLocType.Attack_area => area,
            SkillLocType.Self_area => self_area,
            _ => null,
        };

    public GameObject? TargetHit =>
        type switch
        {
            SkillType.TO_HERO => TargetHero,
            SkillType.TO_SOLDIER => TargetSoldier,
            _ => null,
        };

    /// <summary>The number of further weapon points that get an effect.</summary>
    public int otherWeaponCount
    {
        get => otherWeaponEffects.Length;
        set => otherWeaponEffects = new GameObject?[value];
    }

    public GameObject? otherWeaponEffect(int index) =>
        index >= 0 && index < otherWeaponCount ? CopyOnce(ref otherWeaponEffects[index], weaponEffect) : null;

    internal GameObject? ApproachTarget =>
        attackPos switch
        {
            SkillAttackPos.middle => middle_area,
            SkillAttackPos.targetPos => TargetHit,
            _ => null,
        };

    /// <summary>True when the skill's effect starts at its target but does not follow it.</summary>
    internal bool StaysInWorld => localType is SkillLocType.Attack_self_by_world or SkillLocType.Attack_pos_by_world;

    static GameObject? CopyOnce(ref GameObject? copy, GameObject? template)
    {
        if (copy == null && template != null)
            copy = GameObject.Instantiate(template);
        return copy;
    }
}
