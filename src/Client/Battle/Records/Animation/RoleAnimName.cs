namespace kq;

/// <summary>
/// The full name of the idle state, for <see cref="RoleAnimHash"/>. Nothing here uses it; <see cref="RoleCtrl"/> sets the animator's
/// parameters by name.
/// </summary>
public static class RoleAnimName
{
    public const string IDLE = "Base Layer.idle";
}
