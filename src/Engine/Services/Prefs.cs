namespace Engine;

/// <summary>Small values that outlive the program, in one file; saved at the latest when it ends.</summary>
public static class Prefs
{
    public static bool Has(string key) => throw new NotImplementedException();
    public static int GetInt(string key, int fallback = 0) => throw new NotImplementedException();
    public static void SetInt(string key, int value) => throw new NotImplementedException();
    public static string GetString(string key, string fallback = "") => throw new NotImplementedException();
    public static void SetString(string key, string value) => throw new NotImplementedException();
    public static void Delete(string key) => throw new NotImplementedException();
    public static void Save() => throw new NotImplementedException();
}

/// <summary>Where files lie. Tests and walks set folders of their own before the first use.</summary>
public static class Folders
{
    /// <summary>Writable, one for each user of the computer.</summary>
    public static string Persistent { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }
    /// <summary>The program's own.</summary>
    public static string Data { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }
    /// <summary>Files that ship with the program, read only.</summary>
    public static string Streaming { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }
    /// <summary>A plain file name made of outside text: separators and forbidden characters replaced.</summary>
    public static string CleanName(string text) => throw new NotImplementedException();
    /// <summary>The full path when it lies in the folder, else null; ".." is resolved first.</summary>
    public static string? Inside(string folder, string relative) => throw new NotImplementedException();
}
