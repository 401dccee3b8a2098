/// <summary>The root "nodestroy": what lies below it survives scene loads and ends with a restart.</summary>
public static class NoDestroyRoot
{
    /// <summary>Puts an object below the root; the object keeps its position in the world.</summary>
    public static void Add(GameObject obj)
    {
        var root = GameObject.Find("/nodestroy");
        if (root == null)
        {
            root = new GameObject("nodestroy");
            GameObject.DontDestroyOnLoad(root);
        }
        obj.Transform.SetParent(root.Transform, true);
    }

    public static void Clear()
    {
        var root = GameObject.Find("/nodestroy");
        if (root == null)
            return;
        root.Name = "nodestroy (ended)"; // the root lives until the end of the frame: nobody may find it and hang anything on it
        EngineObject.Destroy(root);
    }
}
