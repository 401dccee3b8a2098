/// <summary>The script host.</summary>
public partial class LuaManager : Component
{
    /// <summary>Null before the host exists and after it has closed.</summary>
    public static LuaManager? Instance { get; private set; }

    /// <summary>Calls a script function by its dotted name; a missing one does nothing, a failing one is logged.</summary>
    public void CallFunVoid(string funcName, params object?[] args) => NotBuilt.Log();

    /// <summary>All results; null when the function is missing or returns none. Failures reach the caller.</summary>
    public object?[]? CallFunction(string funcName, params object?[] args) { NotBuilt.Log(); return null; }
}
