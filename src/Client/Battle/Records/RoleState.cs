namespace kq.model;

public enum RoleState
{
    ALIVE,
    DIE,

    /// <summary>Knocked off the field.</summary>
    FLY,
}
