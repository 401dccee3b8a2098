namespace kq;

/// <summary>The animation states that a unit can be asked to play.</summary>
public static class eRoleAnimaState
{
    public const int IDLE = 1;
    public const int HURT = 2;
    public const int WALK = 3;
    public const int SKILL = 4;
    public const int STUN = 5;
    public const int WIN = 6;
    public const int DIE = 7;
    public const int LOSE = 7;
    public const int ATTACK = 8;
    public const int JUMP = 9;
}
