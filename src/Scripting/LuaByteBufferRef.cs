namespace Scripting;

/// <summary>A body of bytes on its way to or from scripts, which see it as a string.</summary>
public sealed class LuaByteBufferRef(byte[] buffer)
{
    public byte[] Buffer { get; } = buffer;
    public int Length => Buffer.Length;
}
