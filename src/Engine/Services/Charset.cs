using System.Text;

namespace Engine;

/// <summary>Text encodings by the names that web servers use, the Chinese ones included.</summary>
public static class Charset
{
    static Charset() => Encoding.RegisterProvider(CodePagesEncodingProvider.Instance);

    /// <summary>Throws ArgumentException for an unknown name.</summary>
    public static Encoding Find(string name) => Encoding.GetEncoding(name);

    /// <summary>Decodes a text. A byte order mark counts first, then the name; texts without a known name are UTF-8.</summary>
    public static string Decode(byte[] bytes, string? name)
    {
        var encoding = Encoding.UTF8;
        try
        {
            if (!string.IsNullOrEmpty(name))
                encoding = Find(name.Trim('"', ' '));
        }
        catch (ArgumentException) { }
        return new StreamReader(new MemoryStream(bytes), encoding).ReadToEnd();
    }
}
