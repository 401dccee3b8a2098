namespace kq;

/// <summary>
/// An empty record for a hero's skill. Nothing here uses it; <see cref="kq.skill.SkillActionData"/> describes a skill in use.
/// </summary>
public class RoleSkill;
