using Engine;
using Scripting;

namespace ContentBuilder;

/// <summary>
/// Reads the built content with the client's own readers and gathers every complaint: unknown components and fields, broken
/// references, damaged assets, scripts that do not compile, and names that the client asks for and nobody made.
/// </summary>
public static class Check
{
    public static List<string> Run(string content, string built)
    {
        var faults = new List<string>();
        void Hear(string text, string stack, LogType type)
        {
            lock (faults)
                faults.Add(text);
        }
        World.Reset();
        Log.Message += Hear;
        try
        {
            foreach (string root in new[] { "ui", "res" })
                ReadAll(Path.Combine(built, root));
        }
        finally
        {
            Log.Message -= Hear;
        }
        Compile(Path.Combine(built, "lua"), faults);
        Missing(content, built, faults);
        return faults;
    }

    static void ReadAll(string root)
    {
        var open = new Dictionary<string, Bundle?>();
        Bundle? Find(string name) => open.TryGetValue(name, out var b) ? b : open[name] = Bundle.Open(Path.Combine(root, name));
        Bundle.Resolver = (_, name) => Find(name);
        foreach (string file in Files.Below(root, "*.vaskel"))
        {
            Find(Path.GetRelativePath(root, file).Replace('\\', '/'))?.LoadAll(typeof(EngineObject));
        }
        foreach (var bundle in open.Values)
            bundle?.Unload(true);
        Bundle.Resolver = null;
    }

    static void Compile(string scripts, List<string> faults)
    {
        using var host = new LuaHost();
        foreach (string file in Files.Below(scripts, "*.lua"))
            if (
                host.Run($"local f, e = loadstring([==[{File.ReadAllText(file)}\n]==], '@{Path.GetRelativePath(scripts, file)}') return e")
                is [string fault, ..]
            )
                faults.Add(fault);
    }

    static void Missing(string content, string built, List<string> faults)
    {
        foreach (string line in File.ReadLines(Path.Combine(content, "asked.txt")))
        {
            if (line.StartsWith("//") || line.Trim() == "")
                continue;
            string[] w = line.Split(' ');
            bool there =
                w[0] == "lua"
                    ? File.Exists(Path.Combine(built, "lua", w[1] + ".lua"))
                    : Has(Path.Combine(built, w[0], w[1] + ".vaskel"), w[2]);
            if (!there)
                faults.Add($"the client asks for {string.Join(' ', w[1..])}, which is missing");
        }
    }

    static bool Has(string file, string asset)
    {
        if (!File.Exists(file))
            return false;
        var bundle = Bundle.Open(file);
        bool has = bundle?.Contains(asset) == true;
        bundle?.Unload(true);
        return has;
    }
}
