namespace Fight1Cmd;

/// <summary>What a buff does when it fires.</summary>
public enum ETriggerType
{
    None,
    Damage,

    /// <summary>It heals.</summary>
    Heat,

    /// <summary>It gives another buff.</summary>
    Buff,
}
