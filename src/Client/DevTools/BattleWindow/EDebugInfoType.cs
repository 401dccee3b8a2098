/// <summary>The subject of a line of the battle window. Scripts send the numbers; the names are part of stored keys.</summary>
public enum EDebugInfoType
{
    None,
    Skill,
    Buff,
    Damage,
    Heal,
    UnitState,
    FightState,
    Anger,
    Message,
    Max,
}
