using kq.res;

public class ModelManager
{
    static readonly ModelManager m_inst = new();

    public static ModelManager GetInst() => m_inst;

    /// <summary>The bundle's model of the same name, for the callback.</summary>
    public void LoadModel(string bundleName, int layer, LoadAssetCallback? loadOverCallback, object?[]? param)
    {
        NotBuilt.Log();
        loadOverCallback?.Invoke(null, param);
    }
}
