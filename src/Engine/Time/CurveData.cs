namespace Engine;

/// <summary>A curve loaded as an asset.</summary>
public sealed class CurveData : EngineObject
{
    public Curve cure = new();
}
