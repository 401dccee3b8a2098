namespace Engine;

/// <summary>
/// Keeps a mix below full scale. A quiet mix passes untouched. A loud mix is turned down at once and comes back slowly, so that its waves
/// keep their shape and are not cut flat.
/// </summary>
internal sealed class SoftLimit
{
    /// <summary>The level up to which peaks pass unchanged.</summary>
    const float Knee = 0.7f;

    /// <summary>The output level that peaks above <see cref="Knee"/> approach and never exceed.</summary>
    const float Ceiling = 0.98f;
    const float ReleaseSeconds = 0.15f;

    /// <summary>The level of the latest peak, which decays over <see cref="ReleaseSeconds"/>.</summary>
    float level;

    /// <summary>Limits the samples in place. All channels of a frame get the same gain, so that no sound moves to a side.</summary>
    public void Apply(Span<float> samples, int channels, int rate)
    {
        float fade = MathF.Exp(-1 / (ReleaseSeconds * rate));
        for (int start = 0; start + channels <= samples.Length; start += channels)
        {
            var frame = samples.Slice(start, channels);
            level = Math.Max(level * fade, Knee);
            foreach (ref float sample in frame)
            {
                // one infinite or NaN sample would stay in the peak level and spoil all later sounds
                if (!float.IsFinite(sample))
                    sample = 0;
                level = Math.Max(level, Math.Abs(sample));
            }
            if (level <= Knee)
                continue;
            float gain = (Knee + (Ceiling - Knee) * MathF.Tanh((level - Knee) / (Ceiling - Knee))) / level;
            foreach (ref float sample in frame)
                sample *= gain;
        }
    }
}
