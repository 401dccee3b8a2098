using System.Reflection;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// The libraries without which nothing can be shown, not even an error. Each check returns null, or why its library cannot be used.
/// </summary>
static class NativeLibraries
{
    public static string? CheckWindow() => Check("window library", "SDL3", typeof(SDL.SDL3).Assembly);

    public static string? CheckText() => Check("text and picture library", "libSkiaSharp", typeof(SkiaSharp.SKData).Assembly);

    /// <summary>
    /// The runtime needs OpenSSL for checksums and secure connections, and ends the program on the spot when it finds none.
    /// </summary>
    public static string? CheckSecurity() =>
        !OperatingSystem.IsLinux() || CanLoad("libssl.so.3") || CanLoad("libssl.so.1.1")
            ? null
            : "The library libssl.so.3 is missing (Debian: libssl3).";

    /// <summary>Names what the X window system needs and this computer lacks; empty where nothing is missing.</summary>
    public static string NameMissingForX11()
    {
        string[] missing = OperatingSystem.IsLinux() ? [.. new[] { "libX11.so.6", "libXext.so.6" }.Where(file => !CanLoad(file))] : [];
        return missing.Length == 0 ? "" : $". Missing: {string.Join(", ", missing)} (Debian: libx11-6, libxext6)";
    }

    static bool CanLoad(string file) => NativeLibrary.TryLoad(file, out _);

    internal static string? Check(string purpose, string name, Assembly binding)
    {
        try
        {
            NativeLibrary.Load(name, binding, null);
            return null;
        }
        catch (Exception e) when (e is DllNotFoundException or BadImageFormatException)
        {
            return $"The {purpose} {name} is missing or cannot be loaded. {FindCause(e.Message, name)}".TrimEnd();
        }
    }

    /// <summary>
    /// Picks the cause out of a load error. After its general advice the runtime lists each file that it has tried. Only a line that says
    /// more than "no such file" of the library itself helps: the file is damaged, or needs another library that is missing.
    /// </summary>
    static string? FindCause(string message, string name) =>
        message
            .Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)
            .Skip(1)
            .FirstOrDefault(line => !line.Contains(name) || !line.Contains("No such file"));
}
