using System.Text.Encodings.Web;
using System.Text.Json;

namespace Engine;

/// <summary>
/// Small values that outlive the program, in one file; written a moment after a change, and when the program ends. Two programs may share
/// the file: each writes only what it has changed itself.
/// </summary>
public static class Prefs
{
    const int WriteDelayMs = 500;

    /// <summary>The pause before the next try after a failed write, as on a full disk.</summary>
    const int RetryDelayMs = 5000;
    static readonly JsonSerializerOptions format = new()
    {
        WriteIndented = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        // people edit the file, and take out its last line
        AllowTrailingCommas = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
    };

    /// <summary>Guards the values. It is held only for moments: the frame waits for it.</summary>
    static readonly Lock gate = new();

    /// <summary>Held while the file is written, and taken before the gate, never inside it.</summary>
    static readonly Lock writing = new();

    /// <summary>The values of <see cref="file"/>.</summary>
    static SortedDictionary<string, string> values = new(StringComparer.Ordinal);

    /// <summary>The keys that were set or deleted since the last write that succeeded.</summary>
    static readonly HashSet<string> unsaved = [];
    static string file = "";
    static bool scheduled;

    /// <summary>Whether the last write failed. Only the first failure in a row is logged.</summary>
    static bool failing;

    public static bool Has(string key)
    {
        using (Enter())
            return values.ContainsKey(key);
    }

    public static int GetInt(string key, int fallback = 0)
    {
        using (Enter())
            return values.TryGetValue(key, out string? text) && int.TryParse(text, out int value) ? value : fallback;
    }

    public static void SetInt(string key, int value) => SetString(key, value.ToString());

    public static string GetString(string key, string fallback = "")
    {
        using (Enter())
            return values.GetValueOrDefault(key, fallback);
    }

    public static void SetString(string key, string value)
    {
        using (Enter())
        {
            if (values.TryGetValue(key, out string? old) && old == value)
                return;
            values[key] = value;
            NoteChange(key);
        }
    }

    public static void Delete(string key)
    {
        using (Enter())
            if (values.Remove(key))
                NoteChange(key);
    }

    /// <summary>
    /// Returns when all changes so far are on the disk, or cannot be written now. Other threads go on reading and setting meanwhile.
    /// </summary>
    public static void Save()
    {
        lock (writing)
        {
            string target;
            string[] keys;
            SortedDictionary<string, string> copy;
            lock (gate)
            {
                if (unsaved.Count == 0)
                    return;
                target = file;
                keys = [.. unsaved];
                copy = new(values, StringComparer.Ordinal);
                unsaved.Clear();
            }
            if (Write(target, copy, keys))
                return;
            lock (gate)
            {
                if (target != file)
                    return;
                unsaved.UnionWith(keys);
                SaveAfter(RetryDelayMs);
            }
        }
    }

    /// <summary>Enters the gate, with the values of the folder that is in use now.</summary>
    static Lock.Scope Enter()
    {
        string now = Folders.Persistent + "/prefs.json";
        if (now != file)
        {
            Save();
            lock (gate)
                if (now != file)
                {
                    unsaved.Clear();
                    values = Read(now) ?? new(StringComparer.Ordinal);
                    file = now;
                }
        }
        return gate.EnterScope();
    }

    /// <summary>Returns null when there is no file. A file that cannot be read is set aside, and counts as none.</summary>
    static SortedDictionary<string, string>? Read(string file)
    {
        if (!File.Exists(file))
            return null;
        try
        {
            var read = new SortedDictionary<string, string>(StringComparer.Ordinal);
            // people edit this file: a number without quotes is meant as that number
            foreach (var (key, value) in JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(File.ReadAllText(file), format) ?? [])
                if (value.ValueKind != JsonValueKind.Null)
                    read[key] = value.ValueKind == JsonValueKind.String ? value.GetString()! : value.GetRawText();
            return read;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException or InvalidOperationException)
        {
            Log.Error($"Preferences cannot be read from {file}, which is kept as {SetAside(file)}: {e.Message}");
            return null;
        }
    }

    static string SetAside(string file)
    {
        string aside = file + ".damaged";
        try
        {
            File.Move(file, aside, true);
            return aside;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return file;
        }
    }

    /// <summary>
    /// Enters the changed keys in the file as it is now, whole or not at all. Without a readable file, all values are written. Returns
    /// whether that succeeded.
    /// </summary>
    static bool Write(string file, SortedDictionary<string, string> values, string[] changed)
    {
        string part = file + ".new";
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            using var fileLock = Disk.WaitForLock(file + ".lock");
            var all = Read(file) ?? values;
            foreach (string key in changed)
                if (values.TryGetValue(key, out string? value))
                    all[key] = value;
                else
                    all.Remove(key);
            File.WriteAllText(part, JsonSerializer.Serialize(all, format));
            Disk.Flush(part);
            File.Move(part, file, true);
            failing = false;
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            if (!failing)
                Log.Error($"Preferences cannot be written to {file}, which is tried again: {e.Message}");
            failing = true;
            return false;
        }
    }

    static void NoteChange(string key)
    {
        unsaved.Add(key);
        SaveAfter(WriteDelayMs);
    }

    /// <summary>Saves after a pause, unless a save is due already. Call inside the gate.</summary>
    static void SaveAfter(int milliseconds)
    {
        if (scheduled)
            return;
        scheduled = true;
        Task.Delay(milliseconds)
            .ContinueWith(_ =>
            {
                lock (gate)
                    scheduled = false;
                Save();
            });
    }
}
