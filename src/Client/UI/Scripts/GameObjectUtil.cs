/// <summary>Helpers for object trees, for the host and the scripts.</summary>
[LuaVisible("GameObjectUtil")]
public static class GameObjectUtil
{
    const string CLIP = "_CLIP_ON";

    /// <summary>The flag is "1" in developer display mode, in which clicks are timed.</summary>
    public static string testFlag = "2";
    public static Camera? uiCamera;

    public static Camera? getUiCamera()
    {
        if (uiCamera == null)
            uiCamera = GameObject.Find("CameraUI")?.GetComponent<Camera>();
        return uiCamera;
    }

    public static void AddToNoDestroy(GameObject obj) => NoDestroyRoot.Add(obj);

    public static void ChangeObjLayer(Transform parent, int layername) => Layers.SetTree(parent.GameObject, layername);

    public static void ChangeObjSorting(GameObject go, int sort, int layer)
    {
        foreach (var renderer in go.GetComponentsInChildren<Renderer>(true))
        {
            renderer.SortingOrder = sort;
            renderer.SortingLayer = layer;
        }
    }

    /// <summary>
    /// Raises sorting orders below 100 by <paramref name="sort"/> and sets the others to that value. Returns the highest former order, at
    /// least 1.
    /// </summary>
    public static int ChangeObjSorting2(GameObject go, int sort, int layer)
    {
        int highest = 1;
        foreach (var renderer in go.GetComponentsInChildren<Renderer>(true))
        {
            int order = renderer.SortingOrder;
            highest = Math.Max(highest, order);
            renderer.SortingOrder = order < 100 ? order + sort : sort;
            renderer.SortingLayer = layer;
        }
        return highest;
    }

    /// <summary>Returns a pooled copy to its pool, and destroys any other object.</summary>
    public static void DisposeGameObject(GameObject? go)
    {
        if (go == null)
            return;
        if (go.GetComponent<PoolGameObject>() is { } pooled)
            pooled.Dispose();
        else
            EngineObject.Destroy(go);
    }

    public static SceneMember? GetOrAddComponent(Type tp, GameObject go, bool delExists)
    {
        var found = go.GetComponent(tp);
        // the transform lives and dies with its object
        if (found is Transform || (found != null && !delExists))
            return found;
        EngineObject.Destroy(found);
        return go.AddComponent(tp);
    }

    /// <summary>Adds the developer tools' list of loaded bundles to the asset service's object.</summary>
    public static void AddResProfiler() => kq.res.AssetLoader2.Instance?.GameObject.AddComponent("ResProfiler");

    /// <summary>Clips effects to the object's rectangle, through their shared materials.</summary>
    public static void SetUIEffectClip(GameObject go)
    {
        if (go.Rect is not { } rect || getUiCamera() is not { } camera)
            return;
        var min = camera.WorldToViewport(rect.TransformPoint(new Vector3(rect.Rect.Position, 0)));
        var max = camera.WorldToViewport(rect.TransformPoint(new Vector3(rect.Rect.XMax, rect.Rect.YMax, 0)));
        var clip = new Vector4(2 * min.X - 1, 2 * min.Y - 1, 2 * max.X - 1, 2 * max.Y - 1);
        foreach (var renderer in go.GetComponentsInChildren<Renderer>(true))
        {
            if (renderer.SharedMaterial == null)
                renderer.Material = renderer.DefaultMaterial.Clone();
            var material = renderer.SharedMaterial!;
            material.SetKeyword(CLIP, true);
            material.SetVector("_ClipRect", clip);
        }
    }

    public static void CancelEffectClip(GameObject go)
    {
        foreach (var renderer in go.GetComponentsInChildren<Renderer>(true))
            renderer.SharedMaterial?.SetKeyword(CLIP, false);
    }

    public static void TestFuncTime(string msg) => LoggerHelper.CreateTestLog(msg);

    public static void F2Log(string msg) => LoggerHelper.writef2Log(msg);

    public static string GetObjALLPath(Transform trans)
    {
        string path = trans.GameObject.Name;
        for (var parent = trans.Parent; parent != null; parent = parent.Parent)
            path = parent.GameObject.Name + "/" + path;
        return path;
    }
}
