using System.Runtime.CompilerServices;

/// <summary>The text of a debug line: an interpolated string that is put together only while such lines are written.</summary>
[InterpolatedStringHandler]
public ref struct DebugText
{
    DefaultInterpolatedStringHandler text;
    readonly bool on;

    public DebugText(int literalLength, int formattedCount, out bool on)
    {
        this.on = on = LoggerHelper.CheckLogLv(LogLevel.DEBUG);
        if (on)
            text = new DefaultInterpolatedStringHandler(literalLength, formattedCount);
    }

    public void AppendLiteral(string value) => text.AppendLiteral(value);

    public void AppendFormatted<T>(T value) => text.AppendFormatted(value);

    public void AppendFormatted<T>(T value, string? format) => text.AppendFormatted(value, format);

    /// <summary>Returns the finished text; null while debug lines are off.</summary>
    public string? Take() => on ? text.ToStringAndClear() : null;
}
