/// <summary>Gives a line of the battle window its colour. Scripts send the numbers; the names are part of stored keys.</summary>
public enum EDebugInfoLevel
{
    Default,
    Server,
    Error,
    Max,
}
