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
