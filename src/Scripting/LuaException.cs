namespace Scripting;

/// <summary>A failure inside a script, or one of the host that passed through scripts (then <see cref="Exception.InnerException"/>).</summary>
public sealed class LuaException(string text, Exception? inner = null) : Exception(MessageOf(text), inner)
{
    /// <summary>Message and script trace.</summary>
    public string Text { get; } = text;

    public override string ToString() => InnerException == null ? Text : Text + "\ncaused by: " + InnerException;

    internal static string MessageOf(string text) =>
        text.IndexOf("\nstack traceback:", StringComparison.Ordinal) is >= 0 and var trace ? text[..trace] : text;
}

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
