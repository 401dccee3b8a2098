namespace Engine;

/// <summary>Scenes: built-in ones, and those of opened scene bundles.</summary>
public static class Scenes
{
    static readonly Dictionary<string, Func<GameObject?>> offered = new()
    {
        ["maindummy"] = Empty, ["battle0"] = Empty, ["battle1"] = Empty,
    };

    /// <summary>Name of the scene loaded last that replaced the others.</summary>
    public static string Current { get; private set; } = "";

    /// <summary>Replacing destroys all objects that are not marked to survive. An unknown scene ends with an error.</summary>
    public static AsyncOp LoadAsync(string name, bool additive = false)
    {
        var op = new AsyncOp();
        if (Assets.LoadScene(name) is { } file) file.Completed += () => op.Deliver(TryLoad(name, additive, () => file.Result?.Build()));
        else MainThread.Post(() => op.Deliver(TryLoad(name, additive, () => ReadOffered(name))));
        return op;
    }

    public static IReadOnlyList<GameObject> Roots => World.RootTransforms.ConvertAll(static t => t.GameObject);

    /// <summary>
    /// Makes a scene known. It is read anew for each load, as a template whose children become the scene's roots; null when it cannot
    /// be read.
    /// </summary>
    internal static void Offer(string name, Func<GameObject?> read) => offered[name] = read;
    internal static void Withdraw(string name) => offered.Remove(name);

    internal static void Reset() => Current = "";

    static GameObject Empty() => GameObject.NewTemplate("");

    static List<GameObject>? ReadOffered(string name)
    {
        if (!offered.TryGetValue(name, out var read)) throw new InvalidDataException("there is none of that name");
        if (read() is not { } scene) return null;
        var roots = Enumerable.Range(0, scene.Transform.ChildCount).Select(i => scene.Transform.GetChild(i).GameObject).ToList();
        foreach (var root in roots) root.Transform.Hang(null);
        return roots;
    }

    /// <summary>What went wrong, or null.</summary>
    static string? TryLoad(string name, bool additive, Func<List<GameObject>?> read)
    {
        try
        {
            if (read() is not { } roots) return Fail($"scene '{name}' cannot be read");
            if (!additive)
            {
                foreach (var root in Roots)
                    if (!root.Survives) EngineObject.DestroyImmediate(root);
                Current = name;
            }
            GameObject.EnterWorld([.. roots]);
            return null;
        }
        catch (Exception e) { return Fail($"scene '{name}': {e.Message}"); }
    }

    static string Fail(string why)
    {
        Log.Error(why);
        return why;
    }
}
