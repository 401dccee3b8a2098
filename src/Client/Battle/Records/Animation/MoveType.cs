namespace kq;

public static class MoveType
{
    public const int NONE = 0;
    public const int NORMAL = 1;

    /// <summary>Knocked back.</summary>
    public const int JITUI = 2;

    /// <summary>Knocked up.</summary>
    public const int JIFEI = 3;
}
