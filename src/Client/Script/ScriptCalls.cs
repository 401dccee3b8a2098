using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

/// <summary>The ways in which views call the script functions that they hold. A function that is not set is not called.</summary>
static class ScriptCalls
{
    /// <summary>Calls a script's callback. A failure is logged, so that the view's next steps still run.</summary>
    public static void Report(this LuaFunctionRef? function, params object?[] arguments) => function.Answer(arguments);

    /// <summary>As <see cref="Report"/>, but returns all results; null when there are none or the function fails.</summary>
    public static object?[]? Answer(this LuaFunctionRef? function, params object?[] arguments)
    {
        try
        {
            return function?.Call(arguments);
        }
        catch (Exception e)
        {
            LuaManager.LogFailure(e);
            return null;
        }
    }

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

    /// <summary>Tells a script that what it asked for has ended, and releases the function.</summary>
    public static void ReportEnd(this LuaFunctionRef? function)
    {
        using (function)
            function.Report();
    }

    /// <summary>
    /// Calls a function that overrides an operation and returns its first result. A failure reaches the caller; the error for a wrong
    /// result names the override.
    /// </summary>
    public static T? Ask<T>(this LuaFunctionRef function, ReadOnlySpan<object?> arguments, [CallerMemberName] string name = "")
    {
        if (!function.Begin(out var call))
            return default;
        foreach (object? argument in arguments)
            call.Add(argument);
        try
        {
            return call.Run<T>();
        }
        catch (InvalidCastException e)
        {
            throw new InvalidCastException($"override {name}: {e.Message}");
        }
    }
}
