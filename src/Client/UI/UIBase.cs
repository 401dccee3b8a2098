/// <summary>
/// Holds one shared reference to a root transform, null until assigned.
/// </summary>
public static class UIBase
{
    public static Transform? UIRoot;
}
