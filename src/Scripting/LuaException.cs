namespace Scripting;

/// <summary>
/// A failure inside a script, or one of the host that passed through scripts (then <see cref="Exception.InnerException"/>).
/// </summary>
public sealed class LuaException(string text, Exception? inner = null) : Exception(MessageOf(text), inner)
{
    /// <summary>The error message with the script's stack trace.</summary>
    public string Text { get; } = text;

    public override string ToString() => InnerException == null ? Text : Text + "\ncaused by: " + InnerException;

    internal static string MessageOf(string text) =>
        text.IndexOf("\nstack traceback:", StringComparison.Ordinal) is >= 0 and var trace ? text[..trace] : text;
}
