/// <summary>Replaces a script value that a component keeps, and releases the old value.</summary>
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
