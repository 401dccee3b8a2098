using System.Reflection;

namespace Engine;

public static class Assets
{
    static readonly Dictionary<string, Assembly> files = [];
    static readonly List<AssetEntry> entries = [];
    static AssetStore? store;

    /// <summary>The bytes of pictures that were let go since the last collection for their sake.</summary>
    static long letGo;
    static bool isCollectionAsked;

    /// <summary>Starts a background garbage collection, which frees the assets that nobody refers to.</summary>
    public static void UnloadUnused()
    {
        foreach (var bundle in Bundle.Opened)
            bundle.Store.Relax();
        // a blocking collection would cost three frames
        GC.Collect(2, GCCollectionMode.Forced, blocking: false);
    }

    /// <summary>
    /// Notes that pictures were let go, by a closed bundle or for newer ones of the web. Only a garbage collection frees their memory on the
    /// graphics card, and without pixels they are too small to bring one about. From 64 MB on, this starts one in the background, for all that
    /// the frame lets go.
    /// </summary>
    internal static void NoteLetGo(long pictureBytes)
    {
        const long MostLetGo = 64 << 20;
        letGo += pictureBytes;
        if (letGo < MostLetGo || isCollectionAsked)
            return;
        isCollectionAsked = true;
        MainThread.Post(() =>
        {
            Reset();
            GC.Collect(2, GCCollectionMode.Forced, blocking: false);
        });
    }

    internal static void Reset()
    {
        letGo = 0;
        isCollectionAsked = false;
    }

    /// <summary>Stops the asset's bundle from keeping it alive; an ordinary collection frees the asset once nobody refers to it.</summary>
    public static void Unload(EngineObject? asset)
    {
        if (asset is null)
            return;
        foreach (var bundle in Bundle.Opened)
            bundle.Store.Relax(asset);
    }

    /// <summary>Returns an asset that ships inside the program: a text, an empty scene, an animator, a material.</summary>
    public static T? BuiltIn<T>(string name)
        where T : EngineObject => Store.Get(name, typeof(T)) as T;

    /// <summary>
    /// Adds the embedded files of an assembly, whose names start with the prefix, to the built-in assets. The kind of each follows from its
    /// name: "first.scene.xml", "New Material.material.xml", "config.txt".
    /// </summary>
    public static void AddBuiltIn(Assembly assembly, string prefix)
    {
        foreach (string resource in assembly.GetManifestResourceNames())
        {
            if (!resource.StartsWith(prefix) || !files.TryAdd(resource, assembly))
                continue;
            string file = resource[prefix.Length..].TrimStart('.', '/');
            int dot = file.IndexOf('.');
            if (dot > 0)
                entries.Add(new AssetEntry(file[..dot], KindOf(file[(dot + 1)..]), resource));
        }
        store = null;
    }

    /// <summary>Loads a scene from the latest opened bundle that has it, else from the built-in assets; null when there is none.</summary>
    internal static AsyncOp<SceneAsset>? LoadScene(string name)
    {
        foreach (var bundle in Bundle.Opened)
            if (bundle.Store.Find(name, typeof(SceneAsset)) != null)
                return bundle.LoadAsync<SceneAsset>(name);
        return Store.Find(name, typeof(SceneAsset)) != null ? Store.GetAsync<SceneAsset>(name, typeof(SceneAsset)) : null;
    }

    static AssetStore Store =>
        store ??= new AssetStore("Built-in", entries, Read, name => Bundle.Opened.FirstOrDefault(b => b.Name == name));

    static byte[] Read(string resource)
    {
        using var stream = files[resource].GetManifestResourceStream(resource)!;
        var bytes = new byte[stream.Length];
        stream.ReadExactly(bytes);
        return bytes;
    }

    /// <summary>
    /// Returns the asset kind for an extension: "scene.xml" is a scene, "png" a texture, and a single unknown extension is text.
    /// </summary>
    static string KindOf(string extension) =>
        extension switch
        {
            "png" or "jpg" => "texture",
            "ttf" => "font",
            "wav" or "ogg" => "sound",
            "glb" => "model",
            "txt" or "json" or "cfg" or "lua" => "text",
            _ when extension.Contains('.') => extension[..extension.IndexOf('.')],
            _ => "text",
        };
}
