namespace Fight1Cmd;

/// <summary>What a buff does when it fires.</summary>
public enum ETriggerType
{
    None,
    Damage,

    /// <summary>The buff heals.</summary>
    Heat,

    /// <summary>The buff gives another buff.</summary>
    Buff,
}
