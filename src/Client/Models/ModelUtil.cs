using kq.res;

/// <summary>A shortcut for loading a model. Nothing here uses it; callers go to <see cref="ModelManager"/> directly.</summary>
public static class ModelUtil
{
    public static void LoadModel(string name, int layer, LoadAssetCallback cb) => ModelManager.GetInst().LoadModel(name, layer, cb, []);
}
