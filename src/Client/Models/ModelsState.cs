/// <summary>The static state of models, effects and model pictures, which a restart resets.</summary>
public static class ModelsState
{
    /// <summary>
    /// Resets the state. Must run while the asset loader is still there, because the pool gives its bundles back to the loader.
    /// </summary>
    public static void Reset()
    {
        uiext.UIEffectLayer.Reset();
        kq.ui.ext.ModelImageManager.Reset();
        EffectManager.GetInst().clearAllEffectPool();
        ModelManager.GetInst().Reset();
    }
}
