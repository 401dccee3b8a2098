/// <summary>The light maps that a scene was baked with, and the renderers that use them.</summary>
[LuaVisible("LightMapChecker"), Authored]
public partial class LightMapChecker : Component
{
    public List<RendererInfo> m_RendererInfo = [];
    public List<Texture2D> m_Lightmaps = [];

    // for scripts
    public List<GameObject> isActiveAndEnableds = [];
    public List<Transform> NoGos = [];
    public List<Light> Lights = [];
    public List<Texture2D> lData = [];
    public List<Material> mats = [];
    public List<GameObject> matsObj = [];

    /// <summary>Appends the light maps to those that the scene has already, and assigns them to their renderers.</summary>
    public void SetLitMapData()
    {
        if (m_RendererInfo.Count == 0)
        {
            LoggerHelper.Error("no ligtmap data");
            return;
        }
        int first = LightMaps.Maps.Length;
        foreach (var info in m_RendererInfo)
        {
            info.renderer.LightmapIndex = first + info.lightmapIndex;
            info.renderer.LightmapScaleOffset = info.lightmapOffsetScale;
        }
        LightMaps.Maps = [.. LightMaps.Maps, .. m_Lightmaps];
    }

    /// <summary>Makes shadows fall on the height of this object.</summary>
    public void UpdateShadowH()
    {
        if (RenderSetting.instance is { } setting)
            setting.pos = Transform.Position.Y;
    }

    public void OnDestory() => LightMaps.Maps = [];
}
