/// <summary>The static state of this folder.</summary>
public static class ModelsState
{
    /// <summary>Runs while the asset service is still there: the pool gives its bundles back to it.</summary>
    public static void Reset()
    {
        uiext.UIEffectLayer.Reset();
        kq.ui.ext.ModelImageManager.Reset();
        EffectManager.GetInst().clearAllEffectPool();
        ModelManager.GetInst().Reset();
    }
}
