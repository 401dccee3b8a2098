namespace Scripting;

/// <summary>A script handed over something else than the host expects.</summary>
public sealed class LuaArgumentException : Exception
{
    readonly int index;

    internal LuaArgumentException(int index, string fault)
    {
        this.index = index;
        Fault = fault;
    }

    internal LuaArgumentException(int index, string expected, string got)
        : this(index, $"{expected} expected, got {got}") { }

    /// <summary>The fault without the place, for those who know a better name for the place.</summary>
    public string Fault { get; }
    public override string Message => Describe(0);

    /// <summary>Objects stand first in the argument list of their methods, but scripts do not count them.</summary>
    internal string Describe(int objects) => $"argument {index - objects}: {Fault}";
}
