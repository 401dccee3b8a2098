/*
 * Describes the computer, its system, the program and the network for the rest of the engine. Most
 * facts are worked out once, when the class is initialised, and then kept; the graphics texts are
 * asked of the current device at each call and are empty while there is none. The network kind is
 * found at the first read and renewed by a system event, and the unique id lives in Prefs. The
 * private finders fall back to a substitute value when the system gives no answer.
 */
using System.Net.NetworkInformation;
using System.Reflection;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// FindNetwork answers only None or Local; Carrier has to come through the setter of
/// Device.Network.
/// </summary>
public enum NetworkKind
{
    None,
    Carrier,
    Local,
}

/// <summary>Facts about this computer, and small services of its system.</summary>
public static partial class Device
{
    /// <summary>
    /// Must stay above PackageId and Version: static initialisers run in textual order, and both
    /// read it.
    /// </summary>
    static readonly Assembly program = Assembly.GetEntryAssembly() ?? typeof(Device).Assembly;
    /// <summary>
    /// Null until the first read or set of Network.
    /// </summary>
    static NetworkKind? network;

    /// <summary>A random id, made once for each user of the computer and then kept.</summary>
    public static string UniqueId
    {
        get
        {
            if (!Prefs.Has("device.id"))
                Prefs.SetString("device.id", Guid.NewGuid().ToString("N"));
            return Prefs.GetString("device.id");
        }
    }

    public static string Model { get; } = FirstLine("/sys/class/dmi/id/product_name") ?? "PC";
    public static string Name { get; } = Environment.MachineName;
    public static string OperatingSystem { get; } = RuntimeInformation.OSDescription;
    public static string Processor { get; } = FindProcessor();
    /// <summary>
    /// Shifting by 20 bits turns bytes into mebibytes: 8,589,934,592 bytes give 8192.
    /// </summary>
    public static int MemoryMb { get; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);
    public static string GraphicsName => GraphicsDevice.Current?.RendererName ?? "";
    public static string GraphicsVendor => GraphicsDevice.Current?.Vendor ?? "";
    public static int GraphicsId => 0;
    public static string GraphicsVersion => GraphicsDevice.Current?.Version ?? "";
    public static string PackageId { get; } = program.GetName().Name ?? "";

    /// <summary>The program's version, without the build suffix.</summary>
    public static string Version { get; } =
        (program.GetCustomAttribute<AssemblyInformationalVersionAttribute>()?.InformationalVersion ?? "0").Split('+')[0];

    /// <summary>The English name of the system's language.</summary>
    public static string Language { get; } = FindLanguage();

    /// <summary>
    /// The kind of network connection, cheap enough to ask every frame. Walks set it, so that they do not depend on the computer's
    /// connection.
    /// </summary>
    public static NetworkKind Network
    {
        get
        {
            // A value set before the first read returns here, so no handler is attached that could
            // overwrite it.
            if (network is { } known)
                return known;
            network = FindNetwork();
            NetworkChange.NetworkAddressChanged += (_, _) => network = FindNetwork();
            return network.Value;
        }
        set => network = value;
    }

    static NetworkKind FindNetwork()
    {
        try
        {
            return NetworkInterface.GetIsNetworkAvailable() ? NetworkKind.Local : NetworkKind.None;
        }
        catch (NetworkInformationException)
        {
            return NetworkKind.Local; // the state is unknown, so connecting is worth a try
        }
    }

    static string FindProcessor()
    {
        try
        {
            // Reading stops at the first match; "model name : Abc 5" gives "Abc 5".
            foreach (string line in File.ReadLines("/proc/cpuinfo"))
                if (line.StartsWith("model name"))
                    return line[(line.IndexOf(':') + 1)..].Trim();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
        // Reached when the file cannot be read or has no such line.
        return Environment.GetEnvironmentVariable("PROCESSOR_IDENTIFIER") ?? RuntimeInformation.ProcessArchitecture.ToString();
    }

    static string? FirstLine(string file)
    {
        try
        {
            // A blank first line counts as null too, so that the caller's ?? takes effect.
            return File.ReadLines(file).FirstOrDefault()?.Trim() is { Length: > 0 } line ? line : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    static unsafe string FindLanguage()
    {
        using var locales = SDL_GetPreferredLocales();
        // No locale at all means Chinese, while a known but unlisted language ends as English
        // below.
        if (locales == null || locales.Count == 0)
            return "Chinese";
        string language = Marshal.PtrToStringUTF8((nint)locales[0].language) ?? "";
        // The country may be missing; "zh" without one gives "Chinese".
        string country = Marshal.PtrToStringUTF8((nint)locales[0].country) ?? "";
        return language switch
        {
            "zh" => country is "TW" or "HK" or "MO" ? "ChineseTraditional" : "Chinese",
            "ja" => "Japanese",
            "ko" => "Korean",
            "vi" => "Vietnamese",
            "th" => "Thai",
            "ru" => "Russian",
            "de" => "German",
            "fr" => "French",
            "es" => "Spanish",
            "pt" => "Portuguese",
            "it" => "Italian",
            _ => "English",
        };
    }
}
