/// <summary>Decodes one record of a replay or of a check stream.</summary>
static class RecordedMessage
{
    /// <summary>Fails with an InvalidDataException for a malformed body.</summary>
    public static ProtoMessage Read(ProtoMessage empty, Stream body)
    {
        var bytes = new byte[body.Length - body.Position];
        body.ReadExactly(bytes);
        empty.Read(bytes);
        return empty;
    }
}
