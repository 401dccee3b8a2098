using System.Diagnostics.CodeAnalysis;

/// <summary>The check of callbacks that scripts hand over for an object.</summary>
static class MissingCallback
{
    /// <summary>
    /// Returns whether a script has handed over nil for an object's callback, mostly because its name is misspelt, and logs that with the
    /// object's path. It raises nothing: the rest of a panel's set-up goes on.
    /// </summary>
    public static bool IsMissing([NotNullWhen(false)] this LuaFunctionRef? callback, GameObject? at)
    {
        if (callback != null)
            return false;
        LoggerHelper.Error($"no function to call for {(at == null ? "nil" : GameObjectUtil.GetObjALLPath(at.Transform))}", true);
        return true;
    }
}
