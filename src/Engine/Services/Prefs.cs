using System.Text.Encodings.Web;
using System.Text.Json;

namespace Engine;

/// <summary>Small values that outlive the program, in one file; written a moment after a change, and when the program ends.</summary>
public static class Prefs
{
    const int WriteDelayMs = 500;
    static readonly JsonSerializerOptions format = new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
    static readonly Lock gate = new();
    static readonly Lock writing = new();
    static SortedDictionary<string, string>? values;
    static string file = "";
    static bool changed;

    public static bool Has(string key)
    {
        lock (gate)
            return Values.ContainsKey(key);
    }

    public static int GetInt(string key, int fallback = 0)
    {
        lock (gate)
            return Values.TryGetValue(key, out string? text) && int.TryParse(text, out int value) ? value : fallback;
    }

    public static void SetInt(string key, int value) => SetString(key, value.ToString());

    public static string GetString(string key, string fallback = "")
    {
        lock (gate)
            return Values.GetValueOrDefault(key, fallback);
    }

    public static void SetString(string key, string value)
    {
        lock (gate)
        {
            if (Values.TryGetValue(key, out string? old) && old == value)
                return;
            Values[key] = value;
            WriteSoon();
        }
    }

    public static void Delete(string key)
    {
        lock (gate)
            if (Values.Remove(key))
                WriteSoon();
    }

    /// <summary>Returns when all changes so far are on the disk. Other threads go on reading and setting meanwhile.</summary>
    public static void Save()
    {
        string target;
        SortedDictionary<string, string>? copy;
        lock (gate)
        {
            target = file;
            copy = changed ? new(values!, StringComparer.Ordinal) : null;
            changed = false;
            writing.Enter(); // taken while the gate is still locked, so that no older copy is written over a newer one
        }
        try
        {
            if (copy != null)
                Write(target, copy);
        }
        finally
        {
            writing.Exit();
        }
    }

    static SortedDictionary<string, string> Values
    {
        get
        {
            string now = Folders.Persistent + "/prefs.json";
            if (values != null && now == file)
                return values;
            Save();
            return values = Read(file = now);
        }
    }

    static SortedDictionary<string, string> Read(string file)
    {
        var read = new SortedDictionary<string, string>(StringComparer.Ordinal);
        if (!File.Exists(file))
            return read;
        try
        {
            // people edit this file: a number without quotes is meant as that number
            foreach (var (key, value) in JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(File.ReadAllText(file)) ?? [])
                if (value.ValueKind != JsonValueKind.Null)
                    read[key] = value.ValueKind == JsonValueKind.String ? value.GetString()! : value.GetRawText();
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException or InvalidOperationException)
        {
            read.Clear();
            Log.Error($"Preferences cannot be read from {file}, they begin anew: {e.Message}");
        }
        return read;
    }

    /// <summary>Writes the file whole or not at all, whatever happens meanwhile.</summary>
    static void Write(string file, SortedDictionary<string, string> values)
    {
        string part = file + ".new";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllText(part, JsonSerializer.Serialize(values, format));
            Disk.Flush(part);
            File.Move(part, file, true);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Preferences cannot be written to {file}: {e.Message}");
        }
    }

    static void WriteSoon()
    {
        if (changed)
            return;
        changed = true;
        Task.Delay(WriteDelayMs).ContinueWith(_ => Save());
    }
}
