namespace Engine;

/// <summary>A file of assets. The opener unloads it; read it from the main thread only. Answers to requests come in a later frame.</summary>
public sealed class Bundle : EngineObject
{
    internal Bundle() { }
    /// <summary>Null and one log line when the file is missing or damaged.</summary>
    public static Bundle? Open(string file) => throw new NotImplementedException();
    public static AsyncOp<Bundle> OpenAsync(string file) => throw new NotImplementedException();
    /// <summary>
    /// Turns the name of a bundle into the opened one that references are taken from; set by the asset service. It is told who asks:
    /// two roots may hold bundles of one name.
    /// </summary>
    public static Func<Bundle, string, Bundle?>? Resolver { get; set; }

    public IReadOnlyList<string> AssetNames => throw new NotImplementedException();
    /// <summary>Bundles that this one refers to, in order of first use.</summary>
    public IReadOnlyList<string> Dependencies => throw new NotImplementedException();
    /// <summary>Names are found without regard to case; the kind follows from T.</summary>
    public T? Load<T>(string asset) where T : EngineObject => throw new NotImplementedException();
    /// <summary>The same with a kind known at run time only; <see cref="EngineObject"/> takes any.</summary>
    public EngineObject? Load(string asset, Type kind) => throw new NotImplementedException();
    public AsyncOp<T> LoadAsync<T>(string asset) where T : EngineObject => throw new NotImplementedException();
    public AsyncOp<EngineObject> LoadAsync(string asset, Type kind) => throw new NotImplementedException();
    public T[] LoadAll<T>() where T : EngineObject => throw new NotImplementedException();
    public EngineObject[] LoadAll(Type kind) => throw new NotImplementedException();
    public bool Contains(string asset) => throw new NotImplementedException();
    /// <summary>Assets already read stay usable unless <paramref name="withAssets"/> is set.</summary>
    public void Unload(bool withAssets = false) => throw new NotImplementedException();
}

/// <summary>Raw bytes, also read as UTF-8 text.</summary>
public sealed class TextAsset(string name, byte[] bytes) : EngineObject
{
    public byte[] Bytes { get; } = bytes;
    public string Text => throw new NotImplementedException(name);
}

/// <summary>The list of all bundles of a root, with direct dependencies in order. The only asset of the root's own bundle.</summary>
public sealed class BundleManifest : EngineObject
{
    internal BundleManifest() { }
    public IReadOnlyCollection<string> Bundles => throw new NotImplementedException();
    public string[] DependenciesOf(string bundle) => throw new NotImplementedException();
    public string HashOf(string bundle) => throw new NotImplementedException();
}

public static class Assets
{
    /// <summary>Asks for a collection in the background of everything nobody refers to.</summary>
    public static void UnloadUnused() => throw new NotImplementedException();
    /// <summary>What ships inside the program: texts, empty scenes, an animator, a material.</summary>
    public static T? BuiltIn<T>(string name) where T : EngineObject => throw new NotImplementedException();
    /// <summary>Adds the embedded files of an assembly, whose names start with the prefix, to the built-in ones.</summary>
    public static void AddBuiltIn(System.Reflection.Assembly assembly, string prefix) => throw new NotImplementedException();
}
