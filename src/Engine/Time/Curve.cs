namespace Engine;

public record struct CurveKey(float Time, float Value, float InTangent, float OutTangent);

public enum CurveWrap
{
    Hold,
    Loop,
}

/// <summary>Cubic Hermite curve over keys.</summary>
public sealed class Curve
{
    readonly List<CurveKey> keys = [];

    /// <summary>For each key, whether its tangents follow from its neighbours.</summary>
    readonly List<bool> smooth = [];

    public static Curve Linear(float t0 = 0, float v0 = 0, float t1 = 1, float v1 = 1)
    {
        float slope = t1 == t0 ? 0 : (v1 - v0) / (t1 - t0);
        return Of(new(t0, v0, slope, slope), new(t1, v1, slope, slope));
    }

    public static Curve EaseInOut(float t0, float v0, float t1, float v1) => Of(new(t0, v0, 0, 0), new(t1, v1, 0, 0));

    public CurveWrap Before { get; set; }
    public CurveWrap After { get; set; }
    public int Count => keys.Count;

    /// <summary>The key at an index; keys are sorted by time.</summary>
    public CurveKey this[int index]
    {
        get => keys[index];
        set
        {
            keys.RemoveAt(index);
            smooth.RemoveAt(index);
            Add(value);
        }
    }

    /// <summary>Time of the last key.</summary>
    public float Duration => Count == 0 ? 0 : keys[^1].Time;

    /// <summary>Adds a key with smooth tangents: keys on a line give a line.</summary>
    public void Add(float time, float value)
    {
        Insert(new(time, value, 0, 0), true);
        SmoothTangents();
    }

    public void Add(CurveKey key)
    {
        Insert(key, false);
        SmoothTangents();
    }

    /// <summary>Returns the value at a time; 0 for a curve without keys.</summary>
    public float Evaluate(float time)
    {
        if (Count == 0)
            return 0;
        float first = keys[0].Time;
        float last = keys[^1].Time;
        if (time < first)
        {
            if (Before == CurveWrap.Hold || last == first)
                return keys[0].Value;
            time = last - (first - time) % (last - first);
        }
        else if (time > last)
        {
            if (After == CurveWrap.Hold || last == first)
                return keys[^1].Value;
            time = first + (time - first) % (last - first);
        }
        int i = 1;
        while (i < Count && keys[i].Time <= time)
            i++;
        return i == Count ? keys[^1].Value : Between(keys[i - 1], keys[i], time);
    }

    public Curve Clone()
    {
        var copy = new Curve { Before = Before, After = After };
        copy.keys.AddRange(keys);
        copy.smooth.AddRange(smooth);
        return copy;
    }

    static Curve Of(params ReadOnlySpan<CurveKey> keys)
    {
        var curve = new Curve();
        foreach (var key in keys)
            curve.Add(key);
        return curve;
    }

    static float Between(CurveKey a, CurveKey b, float time)
    {
        float span = b.Time - a.Time;
        float t = (time - a.Time) / span;
        float t2 = t * t;
        float t3 = t2 * t;
        // an endless slope is a step
        if (float.IsInfinity(a.OutTangent) || float.IsInfinity(b.InTangent))
            return a.Value;
        return (2 * t3 - 3 * t2 + 1) * a.Value
            + (t3 - 2 * t2 + t) * span * a.OutTangent
            + (3 * t2 - 2 * t3) * b.Value
            + (t3 - t2) * span * b.InTangent;
    }

    void Insert(CurveKey key, bool isSmooth)
    {
        int i = Count;
        while (i > 0 && keys[i - 1].Time > key.Time)
            i--;
        keys.Insert(i, key);
        smooth.Insert(i, isSmooth);
    }

    /// <summary>Gives each smooth key the mean of the slopes to both sides; an end takes the slope of its only side.</summary>
    void SmoothTangents()
    {
        for (int i = 0; i < Count; i++)
        {
            if (!smooth[i])
                continue;
            float before = i > 0 ? Slope(i - 1) : float.NaN;
            float after = i < Count - 1 ? Slope(i) : float.NaN;
            float tangent = MeanSlope(before, after);
            keys[i] = keys[i] with { InTangent = tangent, OutTangent = tangent };
        }
    }

    /// <summary>Returns the mean of two slopes; NaN stands for a side without a neighbour.</summary>
    static float MeanSlope(float before, float after)
    {
        if (float.IsNaN(before))
            return float.IsNaN(after) ? 0 : after;
        return float.IsNaN(after) ? before : (before + after) / 2;
    }

    float Slope(int i)
    {
        float span = keys[i + 1].Time - keys[i].Time;
        return span == 0 ? 0 : (keys[i + 1].Value - keys[i].Value) / span;
    }
}
