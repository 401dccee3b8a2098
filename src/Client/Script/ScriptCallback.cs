/// <summary>A script function that is called at most once and then released. A failure of the function is logged.</summary>
public sealed class ScriptCallback
{
    readonly LuaFunctionRef function;

    ScriptCallback(LuaFunctionRef function) => this.function = function;

    public static Action? Once(LuaFunctionRef? function) => function == null ? null : new ScriptCallback(function).Call;

    /// <summary>Releases the script function of an action that will not be called, if the action was made by <see cref="Once"/>.</summary>
    public static void Drop(Action? action) => (action?.Target as ScriptCallback)?.function.Dispose();

    void Call()
    {
        try
        {
            using (function)
                if (function.IsSet)
                    function.Invoke();
        }
        catch (Exception e)
        {
            LoggerHelper.Except(e);
        }
    }
}
