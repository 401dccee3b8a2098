using kq.res;

/// <summary>A shortcut to the model service.</summary>
public static class ModelUtil
{
    public static void LoadModel(string name, int layer, LoadAssetCallback cb) => ModelManager.GetInst().LoadModel(name, layer, cb, []);
}
