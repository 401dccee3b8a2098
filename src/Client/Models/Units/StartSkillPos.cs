/// <summary>The point of a model at which a skill starts.</summary>
[LuaVisible("StartSkillPos")]
public static class StartSkillPos
{
    public const int leftWeapon = 0;
    public const int rightWeapon = 1;
    public const int top = 2;
    public const int bottom = 3;
    public const int self = 4;
    public const int leftWeapon_effect = 5;
    public const int rightWeapon_effect = 6;
    public const int otherWeapon = 7;
    public const int otherWeapon_effect = 8;
}
