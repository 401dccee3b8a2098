namespace ProtoCmd;

/// <summary>The registry of all message classes, by category and number.</summary>
public static class CommandFactory
{
    /// <summary>The class of a pair; null when there is none.</summary>
    public static Type? getType(uint byCmd, uint byParam) => throw new NotImplementedException();
}
