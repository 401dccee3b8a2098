namespace Engine;

/// <summary>Raw bytes, also read as UTF-8 text.</summary>
public sealed class TextAsset : EngineObject
{
    string? text;

    public TextAsset(string name, byte[] bytes)
    {
        Name = name;
        Bytes = bytes;
    }

    public byte[] Bytes { get; }
    public string Text => text ??= new StreamReader(new MemoryStream(Bytes)).ReadToEnd();
}
