namespace Scripting;

/// <summary>A script passed an argument that the host does not accept.</summary>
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

    /// <summary>The fault without the argument's number, for callers that have a better name for the value.</summary>
    public string Fault { get; }
    public override string Message => Describe(0);

    /// <summary>
    /// Returns the message with the argument's number as scripts count it: without the object that stands first in a method call.
    /// </summary>
    internal string Describe(int objects) => $"argument {index - objects}: {Fault}";
}
