namespace Engine;

/// <summary>Loads scenes: built-in ones, and those of opened bundles.</summary>
public static class Scenes
{
    static readonly string[] empty = ["maindummy", "battle0", "battle1"];

    /// <summary>Name of the scene loaded last that replaced the others.</summary>
    public static string Current { get; private set; } = "";

    /// <summary>
    /// Loads a scene. Unless the load is additive, all objects that are not marked to survive are destroyed. An unknown scene ends with an
    /// error; so does one whose bundle is unloaded meanwhile, but that counts as a cancelled load and is not logged.
    /// </summary>
    public static AsyncOp LoadAsync(string name, bool additive = false)
    {
        var op = new AsyncOp();
        if (Assets.LoadScene(name) is { } file)
            file.Completed += () => op.Deliver(file.Error ?? Enter(name, file.Result, additive));
        else
            MainThread.Post(() => op.Deliver(empty.Contains(name) ? Enter(name, [], additive) : Fail($"there is no scene '{name}'")));
        return op;
    }

    /// <summary>Destroys all objects that are not marked to survive, as the next scene would.</summary>
    public static void Clear()
    {
        foreach (var root in Roots)
            if (!root.Survives)
                EngineObject.DestroyImmediate(root);
    }

    public static IReadOnlyList<GameObject> Roots => World.RootTransforms.ConvertAll(static t => t.GameObject);

    internal static void Reset() => Current = "";

    /// <summary>Builds the scene and adds it to the world. Returns the error text, or null.</summary>
    static string? Enter(string name, SceneAsset? file, bool additive)
    {
        if (file is null)
            return Fail($"scene '{name}' cannot be read");
        try
        {
            return Enter(name, file.Build(), additive);
        }
        catch (Exception e)
        {
            return Fail($"scene '{name}': {e.Message}");
        }
    }

    static string? Enter(string name, List<GameObject> roots, bool additive)
    {
        if (!additive)
        {
            Clear();
            LightMaps.Maps = [];
            Current = name;
        }
        GameObject.EnterWorld([.. roots]);
        return null;
    }

    static string Fail(string why)
    {
        Log.Error(why);
        return why;
    }
}
