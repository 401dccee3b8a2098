namespace kq;

/// <summary>
/// The kinds of move of a <see cref="MoveData"/>. Nothing here uses it; the kinds in use are the constants of <see cref="RoleMoveHelper"/>.
/// </summary>
public static class MoveType
{
    public const int NONE = 0;
    public const int NORMAL = 1;

    /// <summary>Knocked back.</summary>
    public const int JITUI = 2;

    /// <summary>Knocked up.</summary>
    public const int JIFEI = 3;
}
