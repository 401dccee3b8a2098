namespace Fight1Cmd;

/// <summary>When a buff can fire. The report prints these names.</summary>
public enum ETriggerPoint
{
    None,
    Attack,
    Hit,

    /// <summary>A critical hit.</summary>
    Baoji,

    /// <summary>A blocked hit.</summary>
    Gedang,
    Die,

    /// <summary>Being healed.</summary>
    Heat,
    SelfMove,
    EnemyMove,
    SkillRelease,
    Passive,
}
