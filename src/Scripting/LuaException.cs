namespace Scripting;

/// <summary>
/// An error in a script, or a host exception that passed through scripts and is then the <see cref="Exception.InnerException"/>.
/// </summary>
public sealed class LuaException(string text, Exception? inner = null) : Exception(MessageOf(text), inner)
{
    /// <summary>The error message with the script's stack trace.</summary>
    public string Text { get; } = text;

    /// <summary>The script's stack trace, then the host's: that of the cause, if there is one.</summary>
    public override string? StackTrace => Text[Message.Length..] + "\n" + (InnerException?.StackTrace ?? base.StackTrace);

    public override string ToString() => InnerException == null ? Text : Text + "\ncaused by: " + InnerException;

    internal static string MessageOf(string text) =>
        text.IndexOf("\nstack traceback:", StringComparison.Ordinal) is >= 0 and var trace ? text[..trace] : text;
}
