using System.Text.Encodings.Web;
using System.Text.Json;

namespace Engine;

/// <summary>Small values that outlive the program, in one file; written a moment after a change, and when the program ends.</summary>
public static class Prefs
{
    const int WriteDelayMs = 500;
    static readonly JsonSerializerOptions format = new() { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
    static readonly Lock gate = new();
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

    public static void Save()
    {
        lock (gate)
        {
            if (!changed)
                return;
            changed = false;
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(file)!);
                // whole or not at all, whatever happens meanwhile
                File.WriteAllText(file + ".new", JsonSerializer.Serialize(values, format));
                File.Move(file + ".new", file, true);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Error($"Preferences cannot be written to {file}: {e.Message}");
            }
        }
    }

    static SortedDictionary<string, string> Values
    {
        get
        {
            string now = Folders.Persistent + "/prefs.json";
            if (values != null && now == file)
                return values;
            if (changed)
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

    static void WriteSoon()
    {
        if (changed)
            return;
        changed = true;
        Task.Delay(WriteDelayMs).ContinueWith(_ => Save());
    }
}
