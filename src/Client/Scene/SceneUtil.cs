/// <summary>Scene objects that outlive their scene, and layers of object trees.</summary>
public static class SceneUtil
{
    public static void AddToNoDestroy(GameObject obj) => NoDestroyRoot.Add(obj);

    public static void ClearNoDestroy() => NoDestroyRoot.Clear();

    public static void ChangeLayers(GameObject? go, int layer)
    {
        if (go != null)
            Layers.SetTree(go, layer);
    }

    /// <summary>
    /// Replaces the shader of each renderer's shared material, in the object's tree, with the client's shader of that name.
    /// </summary>
    public static void replaceShader(GameObject obj)
    {
        foreach (var renderer in obj.GetComponentsInChildren<Renderer>(true))
        {
            if (renderer.SharedMaterial is not { Shader: { } shader } material)
                continue;
            if (Shader.Find(shader.Name) is { } own)
                material.Shader = own;
            else
                Log.Info("failed to find shader");
        }
    }

    /// <summary>
    /// Loads a scene in the place of the others, and then runs Lua's garbage collector. The collector sees only a few bytes for each object
    /// of the old scenes, however much the object holds, and would not run by itself.
    /// </summary>
    internal static AsyncOp Change(string scene)
    {
        var change = Scenes.LoadAsync(scene);
        change.Completed += () => LuaManager.Instance?.LuaGC();
        return change;
    }
}
