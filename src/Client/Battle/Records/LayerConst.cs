namespace kq.model;

/// <summary>The render layers by the game's names.</summary>
public static class LayerConst
{
    public const int DEFAULT = 0;
    public const int UI = 5;

    /// <summary>The layer of refined skills and of the copies in cinematics.</summary>
    public const int fitskill = 8;

    /// <summary>The layer of the units and effects of the main skill that plays.</summary>
    public const int skillcam = 9;
    public const int SLGMap = 10;
    public const int SLGMapObj = 11;
    public const int SLGEvent = 12;
    public const int UIEffect = 16;
    public const int UIEmbededEffect = 17;
    public const int SLG_3D = 22;
}
