namespace Engine;

public record struct CurveKey(float Time, float Value, float InTangent, float OutTangent);
public enum CurveWrap { Hold, Loop }

/// <summary>Cubic Hermite curve over keys.</summary>
public sealed class Curve
{
    public static Curve Linear(float t0 = 0, float v0 = 0, float t1 = 1, float v1 = 1) => throw new NotImplementedException();
    public static Curve EaseInOut(float t0, float v0, float t1, float v1) => throw new NotImplementedException();

    public CurveWrap Before { get; set; }
    public CurveWrap After { get; set; }
    public int Count => throw new NotImplementedException();
    public CurveKey this[int index] { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }
    public float Duration => throw new NotImplementedException();
    /// <summary>With smooth tangents: keys on a line give a line.</summary>
    public void Add(float time, float value) => throw new NotImplementedException();
    public void Add(CurveKey key) => throw new NotImplementedException();
    public float Evaluate(float time) => throw new NotImplementedException();
}

/// <summary>A curve loaded as an asset.</summary>
public sealed class CurveData : EngineObject
{
    public Curve cure = new();
}
