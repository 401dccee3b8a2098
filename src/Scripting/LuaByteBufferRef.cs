namespace Scripting;

/// <summary>A body of bytes on its way to or from scripts, where it is a string.</summary>
public sealed class LuaByteBufferRef(byte[] buffer, int length)
{
    public LuaByteBufferRef(byte[] buffer) : this(buffer, buffer.Length) { }

    /// <summary>May be longer than the body.</summary>
    public byte[] Buffer { get; } = buffer;
    public int Length { get; } = length;
    public ReadOnlySpan<byte> Span => Buffer.AsSpan(0, Length);
}
