using kq.res;

/// <summary>Copies of interface templates for lists, pages and rewards. A template that cannot be loaded is logged as one error.</summary>
static class TemplateCopies
{
    /// <summary>Returns a new copy outside the pool; null when the template cannot be loaded.</summary>
    public static GameObject? Load(string path)
    {
        string bundle = TemplatePath.Bundle(path);
        return TryTwice(path, () => AssetLoader2.Instance!.LoadUI(bundle, TemplatePath.Last(path), typeof(GameObject)));
    }

    /// <summary>Returns this component of a new copy outside the pool; null when the template or the component is missing.</summary>
    public static T? Load<T>(string path)
        where T : Component
    {
        if (Load(path) is not { } copy)
            return null;
        if (copy.GetComponent<T>() is { } part)
            return part;
        LoggerHelper.Error($"no {typeof(T).Name} in prefab:{path}");
        EngineObject.Destroy(copy);
        return null;
    }

    /// <summary>Hands the template to the pool and returns its first copy for this user; null when there is none.</summary>
    public static GameObject? LoadPooled(string path, Component user) =>
        TryTwice(path, () => UIModelPool.GetInst().LoadUI(TemplatePath.Bundle(path), TemplatePath.Last(path), user));

    /// <summary>Binds a copy to its script when its template leaves that to the owner. Returns the behaviour that was woken.</summary>
    public static LuaBehaviour? WakeScript(GameObject copy)
    {
        if (copy.GetComponent<LuaBehaviour>() is not { instantiate: false } script)
            return null;
        script.instantiate = true;
        script.OnAwake();
        return script;
    }

    /// <summary>
    /// Loads with a second attempt. The asset service is not asked for a bundle that it lacks: it would add error lines of its own for each
    /// attempt.
    /// </summary>
    static GameObject? TryTwice(string path, Func<GameObject?> load)
    {
        var copy = AssetLoader2.Instance?.CheckInUI(TemplatePath.Bundle(path)) == true ? load() ?? load() : null;
        if (copy == null)
            LoggerHelper.Error("failed to load prefab:" + path);
        return copy;
    }
}
