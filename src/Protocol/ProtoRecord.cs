using System.Buffers;
using Scripting;

namespace ProtoCmd;

/// <summary>Base of every class that is sent or received: its fields, and the received fields that it does not know.</summary>
public abstract class ProtoRecord
{
    [LuaHidden]
    public ArrayBufferWriter<byte>? extensionObject { get; private set; }

    /// <summary>Returns the buffer of unknown fields as received; they are written back after the known ones.</summary>
    [LuaHidden]
    public ArrayBufferWriter<byte>? GetExtensionObject(bool createIfMissing) =>
        extensionObject ??= createIfMissing ? new ArrayBufferWriter<byte>() : null;

    /// <summary>
    /// Writes the body and returns its length. The buffer never grows: a body that does not fit, or a list with an absent
    /// element, is an <see cref="InvalidOperationException"/>.
    /// </summary>
    [LuaHidden]
    public int Write(Span<byte> buffer)
    {
        var writer = new ProtoWriter(buffer);
        writer.Fields(this);
        return writer.Length;
    }

    /// <summary>Adds the fields of a body to this object. A malformed body is an <see cref="InvalidDataException"/>.</summary>
    [LuaHidden]
    public void Read(ReadOnlySpan<byte> body)
    {
        var reader = new ProtoReader(body);
        ReadFields(ref reader);
    }

    protected internal abstract void WriteFields(ref ProtoWriter w);

    protected internal abstract void ReadFields(ref ProtoReader r);
}
