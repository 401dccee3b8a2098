namespace kq;

public static class RoleAnimName
{
    public const string IDLE = "Base Layer.idle";
}
