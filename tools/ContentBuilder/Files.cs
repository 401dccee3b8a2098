using System.Text;

namespace ContentBuilder;

/// <summary>Files and trees of files, always in the same order.</summary>
public static class Files
{
    static readonly UTF8Encoding strict = new(false, throwOnInvalidBytes: true);

    public static IEnumerable<string> Below(string folder, string pattern = "*") =>
        Directory.Exists(folder) ? Directory.GetFiles(folder, pattern, SearchOption.AllDirectories).Order(StringComparer.Ordinal) : [];

    /// <summary>
    /// Reads a source text. Fails where it is no UTF-8: spreadsheets save tables in the computer's own encoding, and the game would show
    /// garbled texts.
    /// </summary>
    public static string ReadText(string file)
    {
        byte[] bytes = File.ReadAllBytes(file);
        if (bytes is [0xFF, 0xFE, ..] or [0xFE, 0xFF, ..]) // UTF-16 says so itself
            return File.ReadAllText(file);
        int start = bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? Encoding.UTF8.Preamble.Length : 0;
        try
        {
            return strict.GetString(bytes, start, bytes.Length - start);
        }
        catch (DecoderFallbackException e)
        {
            int line = bytes.AsSpan(0, start + e.Index).Count((byte)'\n') + 1;
            throw new SourceException($"{file}({line})", "this is no UTF-8: save the file in that encoding");
        }
    }

    public static IEnumerable<string> ReadLines(string file)
    {
        var text = new StringReader(ReadText(file));
        while (text.ReadLine() is { } line)
            yield return line;
    }

    public static void Write(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllBytes(file, bytes);
    }

    public static void Copy(string from, string to)
    {
        foreach (string file in Below(from))
            Write(Path.Combine(to, Path.GetRelativePath(from, file)), File.ReadAllBytes(file));
    }
}
