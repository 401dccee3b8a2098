using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Reads object trees from XML. A fault is logged with file name and line, and the faulty part is left out.</summary>
public static class Templates
{
    static readonly ConditionalWeakTable<GameObject, object?> placeholders = [];

    /// <summary>
    /// Reads a template, which stays outside every scene, for <see cref="GameObject.Instantiate(GameObject, Transform?, bool)"/>. Returns
    /// null when not even the first object could be read.
    /// </summary>
    /// <param name="assets">Resolves references such as "@atlasnew/tongyong:btn_red" to an asset of the wanted type.</param>
    public static GameObject? Read(string name, byte[] xml, Func<string, Type, EngineObject?>? assets = null)
    {
        var file = new SourceFile(name);
        return XmlNode.Read(file, xml) is { } root ? Build(file, root, assets) : null;
    }

    /// <summary>Whether the asset is the empty object that a bundle returns for an unreadable template.</summary>
    public static bool IsPlaceholder(EngineObject asset) => asset is GameObject template && placeholders.TryGetValue(template, out _);

    internal static GameObject NewPlaceholder()
    {
        var empty = GameObject.NewTemplate("");
        placeholders.Add(empty, null);
        return empty;
    }

    internal static GameObject? Build(SourceFile file, XmlNode root, Func<string, Type, EngineObject?>? assets)
    {
        var made = new TreeBuilder(file, assets).Build(root);
        if (made.Count != 1 && !root.IsCut)
            file.Fault(root.Line, $"a template has one object at its root, this one has {made.Count}");
        if (made.FirstOrDefault() is not { } template)
            return null;
        template.Source = file.Name;
        return template;
    }
}

/// <summary>The objects of a scene, made anew each time it is entered.</summary>
internal sealed class SceneAsset(SourceFile file, XmlNode root, Func<string, Type, EngineObject?>? assets) : EngineObject
{
    /// <summary>Builds and returns the scene's root objects, still outside the world.</summary>
    public List<GameObject> Build() => new TreeBuilder(file, assets).Build(root);
}
