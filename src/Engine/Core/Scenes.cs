namespace Engine;

/// <summary>Scenes: built-in ones, and those of opened scene bundles.</summary>
public static class Scenes
{
    /// <summary>Name of the scene loaded last that replaced the others.</summary>
    public static string Current { get; private set; } = "";
    /// <summary>Replacing destroys all objects that are not marked to survive. An unknown scene ends with an error.</summary>
    public static AsyncOp LoadAsync(string name, bool additive = false) => throw new NotImplementedException();
    public static IReadOnlyList<GameObject> Roots => [.. World.RootTransforms.Select(t => t.GameObject)];

    internal static void Reset() => Current = "";
}
