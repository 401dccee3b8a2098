namespace Engine;

public enum NetworkKind { None, Carrier, Local }

/// <summary>Facts about this computer, and small services of its system.</summary>
public static class Device
{
    public static string UniqueId => throw new NotImplementedException();
    public static string Model => throw new NotImplementedException();
    public static string Name => throw new NotImplementedException();
    public static string OperatingSystem => throw new NotImplementedException();
    public static string Processor => throw new NotImplementedException();
    public static int MemoryMb => throw new NotImplementedException();
    public static string GraphicsName => throw new NotImplementedException();
    public static string GraphicsVendor => throw new NotImplementedException();
    public static int GraphicsId => throw new NotImplementedException();
    public static string GraphicsVersion => throw new NotImplementedException();
    public static string PackageId => throw new NotImplementedException();
    public static string Version => throw new NotImplementedException();
    public static string Language => throw new NotImplementedException();
    public static NetworkKind Network => throw new NotImplementedException();
    public static string Clipboard { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }
    public static bool OpenUrl(string url) => throw new NotImplementedException();
    /// <summary>Null when cancelled or not to be had.</summary>
    public static void ChooseFile(string title, string[] patterns, Action<string?> chosen) => throw new NotImplementedException();
}
