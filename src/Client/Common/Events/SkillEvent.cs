/// <summary>Names of events about skills.</summary>
public static class SkillEvent
{
    public const string SEND_ATTACK = "skill.send.attack";
    public const string START_TIME_END = "skill.starttm.end";
    public const string RESULT_CALL_NPC = "skill.result.call.npc";
    public const string SKILL_RESULT = "skill.result";
    public const string SKILL_ACTION = "skill.action";

    /// <summary>
    /// A hit moment of an animation. Carries the action's number, whether the moments are counted, and the moment's index.
    /// </summary>
    public const string TO_SKILL_DATA = "to.skill.data";
}
