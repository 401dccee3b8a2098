/// <summary>Scene objects that outlive their scene, and layers of object trees.</summary>
public static class SceneUtil
{
    public static void AddToNoDestroy(GameObject obj) => NoDestroyRoot.Add(obj);
    public static void ClearNoDestroy() => NoDestroyRoot.Clear();
}
