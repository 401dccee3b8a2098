/// <summary>Scene objects that outlive their scene, and layers of object trees.</summary>
public static class SceneUtil
{
    public static void AddToNoDestroy(GameObject obj) => NoDestroyRoot.Add(obj);
    public static void ClearNoDestroy() => NoDestroyRoot.Clear();

    public static void ChangeLayers(GameObject? go, int layer)
    {
        if (go != null) Layers.SetTree(go, layer);
    }

    /// <summary>Gives the shared materials of all renderers below the client's own shader of the same name.</summary>
    public static void replaceShader(GameObject obj)
    {
        foreach (var renderer in obj.GetComponentsInChildren<Renderer>(true))
        {
            if (renderer.SharedMaterial is not { Shader: { } shader } material) continue;
            if (Shader.Find(shader.Name) is { } own) material.Shader = own;
            else Log.Info("failed to find shader");
        }
    }
}

[LuaVisible("LoadSceneUtil")]
public static class LoadSceneUtil
{
    public static void LoadScene(string sceneName) => Scenes.LoadAsync(sceneName);
}
