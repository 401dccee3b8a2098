/// <summary>Script values that a component keeps: the old one is released when another takes its place.</summary>
static class Held
{
    public static void Replace<T>(ref T? slot, T? value)
        where T : class
    {
        if (ReferenceEquals(slot, value))
            return;
        (slot as LuaRef)?.Dispose();
        slot = value;
    }
}
