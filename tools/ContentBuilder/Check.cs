/*
 * Loads the built bundles of the ui and res folders while listening to the engine's log, so that
 * the readers' own messages become faults, and collects the names that templates bind on the way.
 * Once it has stopped listening, it compares the sources in the content folder with those names
 * and with the built files. ReadAll shares a cache of open bundles through the static
 * Bundle.Resolver, and the log event is static too, so two runs must not overlap.
 */
using Engine;

namespace ContentBuilder;

/// <summary>
/// Reads the built content with the client's own readers and gathers every complaint: unknown components and fields, broken references,
/// damaged assets, scripts that a panel lacks, mistakes in scripts that the client ignores, and names that the client asks for and nobody
/// made.
/// </summary>
public static class Check
{
    public static List<string> Run(string content, string built)
    {
        var faults = new List<string>();
        var bindings = new List<(string Script, string Name)>();
        // The type is ignored, so a mere warning or note in the log counts as a fault too.
        void Hear(string text, string stack, LogType type)
        {
            // Workers that decode sounds may log while this thread is loading.
            lock (faults)
                faults.Add(text);
        }
        World.Reset();
        Log.Message += Hear;
        try
        {
            // Bindings is a lazy query; AddRange runs it at once, while the template's bundle is
            // still loaded.
            foreach (string root in new[] { "ui", "res" })
                ReadAll(Path.Combine(built, root), template => bindings.AddRange(Bindings(template)));
        }
        finally
        {
            Log.Message -= Hear;
        }
        faults.AddRange(Scripts.Missing(content));
        faults.AddRange(Scripts.MisnamedControllers(content));
        // The lookup merges the names from all templates that use the same script.
        faults.AddRange(Scripts.ClicksOnNothing(content, bindings.ToLookup(binding => binding.Script, binding => binding.Name)));
        faults.AddRange(UnknownAssetClasses(content));
        faults.AddRange(MissingMapPictures(content, built));
        Missing(content, built, faults);
        return faults;
    }

    /// <summary>
    /// Loads everything below one root and hands each template to inspect, which must take what it
    /// needs before the bundles are unloaded.
    /// </summary>
    static void ReadAll(string root, Action<GameObject> inspect)
    {
        var open = new Dictionary<string, Bundle?>();
        // A failed open is cached as null, so a broken bundle is tried and reported once, however
        // many others refer to it.
        Bundle? Find(string name) => open.TryGetValue(name, out var b) ? b : open[name] = Bundle.Open(Path.Combine(root, name));
        Bundle.Resolver = (_, name) => Find(name);
        foreach (string file in Files.Below(root, "*.vaskel"))
        {
            // The key needs forward slashes to match the names that the resolver gets; otherwise a
            // bundle could be opened twice.
            var assets = Find(Path.GetRelativePath(root, file).Replace('\\', '/'))?.LoadAll(typeof(EngineObject)) ?? [];
            foreach (var template in assets.OfType<GameObject>())
                inspect(template);
            foreach (var sound in assets.OfType<AudioClip>()) // workers decode these, and complain when they have
                SpinWait.SpinUntil(() => sound.State != ClipState.Loading);
        }
        // Unloading waits until the whole root is read, because later bundles may depend on
        // earlier ones.
        foreach (var bundle in open.Values)
            bundle?.Unload(true);
        Bundle.Resolver = null;
    }

    /// <summary>Returns the names that a template binds into the tables of its scripts, each with its script.</summary>
    static IEnumerable<(string Script, string Name)> Bindings(GameObject template) =>
        from behaviour in template.GetComponentsInChildren<LuaBehaviour>(true)
        from name in NamesOf(behaviour.bindObjs).Append("gameObject")
        select (behaviour.luaFile, name);

    /// <summary>
    /// A group is replaced by the names inside it, at any depth; its own name is left out.
    /// </summary>
    static IEnumerable<string> NamesOf(List<BindItem> items) =>
        items.SelectMany(item => item.obj is LuaSubItem group ? NamesOf(group.bindObjs) : [item.name]);

    /// <summary>Finds assets of an unknown class, which the client would skip in silence.</summary>
    static IEnumerable<string> UnknownAssetClasses(string content) =>
        from file in Files.Below(content, "*.asset.xml")
        let root = Xml.Load(file)
        where ComponentRegistry.Find(root.Name.LocalName) == null
        select root.Fault($"there is no authored class {root.Name}").Message;

    /// <summary>Finds pictures that the legends of the maps name and nobody made: their cells would stay empty.</summary>
    static IEnumerable<string> MissingMapPictures(string content, string built) =>
        from use in CityAndWorldPictures(content).Concat(HexPictures(content))
        where !Has(Path.Combine(built, "ui", use.Bundle), use.Sprite)
        select $"{use.Place}: there is no picture {use.Sprite} in {use.Bundle}";

    /// <summary>
    /// The last slash parts bundle from sprite: picture "a/b" of a slgmap file gives "slg/a/b",
    /// thus the bundle for "slg/a" and the sprite "b".
    /// </summary>
    static IEnumerable<(string Bundle, string Sprite, string Place)> CityAndWorldPictures(string content) =>
        from kind in new[] { (Maps: "buildmap", Atlas: "buildmap"), (Maps: "slgmap", Atlas: "slg") }
        from file in Files.Below(Path.Combine(content, "ui", kind.Maps), "*.map.txt")
        from use in MapSource.PicturesOf(file, Path.Combine(content, "parts"))
        let path = kind.Atlas + "/" + (kind.Maps == "buildmap" ? BUILD.BuildMapTool.formatName(use.Picture) : use.Picture)
        select (SpritePool.GetABName(path[..path.LastIndexOf('/')]), Path.GetFileNameWithoutExtension(path), use.Place);

    static IEnumerable<(string Bundle, string Sprite, string Place)> HexPictures(string content)
    {
        // Compile is run only for the pictures that it adds to this list; its result is dropped.
        var pictures = new List<(string Picture, string Place)>();
        foreach (string file in Files.Below(content, "*.hexmap.txt"))
            HexMapSource.Compile(file, pictures);
        return pictures.Select(use => (SpritePool.GetABNameOld("slg"), use.Picture, use.Place));
    }

    static void Missing(string content, string built, List<string> faults)
    {
        foreach (string line in Files.ReadLines(Path.Combine(content, "asked.txt")))
        {
            if (line.StartsWith("//") || line.Trim() == "")
                continue;
            // A line is "lua script" or "folder bundle asset": "ui main Title" looks for Title in
            // ui/main.vaskel.
            string[] w = line.Split(' ');
            bool there =
                w[0] == "lua"
                    ? File.Exists(Path.Combine(built, "lua", w[1] + ".lua"))
                    : Has(Path.Combine(built, w[0], w[1] + ".vaskel"), w[2]);
            if (!there)
                faults.Add($"the client asks for {string.Join(' ', w[1..])}, which is missing");
        }
    }

    /// <summary>
    /// A missing file or a bundle that does not open counts as lacking the asset.
    /// </summary>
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
