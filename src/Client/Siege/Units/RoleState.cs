/// <summary>The life state of a siege soldier. Scripts set it.</summary>
[LuaVisible]
public enum RoleState
{
    ALIVE = 0,
    DIE = 1,
    FLY = 2,
}
