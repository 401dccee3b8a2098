namespace ContentBuilder;

/// <summary>The instruments of tunes and sounds. Each turns one note into samples.</summary>
static class Voices
{
    public const int Rate = 22050;

    /// <summary>
    /// A note, with its pitches in hertz. The voices "pluck" and "wood" ring out by themselves and use only the first pitch.
    /// </summary>
    public readonly record struct Note(float Pitch, float EndPitch, float Seconds)
    {
        public float PitchAt(float seconds) => Pitch * MathF.Pow(EndPitch / Pitch, seconds / Seconds);
    }

    public static float[] Play(string voice, Note note, Random random) =>
        voice switch
        {
            "pluck" => Pluck(note.Pitch, random),
            "wood" => Wood(note.Pitch),
            "drum" => Drum(note),
            "noise" => Noise(note, 0.02f, random),
            "wind" => Noise(note, 0.4f, random),
            "blown" => Blown(note, random),
            _ => throw new FormatException($"there is no voice \"{voice}\""),
        };

    /// <summary>Returns the samples of a plucked string: noise circulates in a delay line and is smoothed on each round.</summary>
    static float[] Pluck(float pitch, Random random)
    {
        const float seconds = 2.2f;
        int length = (int)(Rate / pitch);
        // the period is the line's length less half a sample, which is never exactly in tune: resampling corrects the pitch
        float speed = (length - 0.5f) * pitch / Rate;
        var ring = new float[(int)(seconds * Rate * speed) + length + 2];
        Strike(ring.AsSpan(0, length), random);
        for (int i = length; i < ring.Length; i++)
            ring[i] = (ring[i - length] + ring[i - length + 1]) * 0.4985f;
        return Samples(
            seconds,
            t =>
            {
                float position = t * Rate * speed;
                int before = (int)position;
                return float.Lerp(ring[before], ring[before + 1], position - before) * MathF.Min(1, (seconds - t) * 5);
            }
        );
    }

    /// <summary>Fills the delay line with soft noise around zero: an offset would outlast the tone.</summary>
    static void Strike(Span<float> line, Random random)
    {
        for (int i = 0; i < line.Length; i++)
            line[i] = Hiss(random);
        for (int pass = 0; pass < 2; pass++)
        for (int i = 1; i < line.Length; i++)
            line[i] = (line[i] + line[i - 1]) / 2;
        float offset = (line.ToArray().Sum() - line[0] / 2) / (line.Length - 0.5f); // the first sample has half the weight
        foreach (ref float sample in line)
            sample -= offset;
    }

    static float[] Wood(float pitch) =>
        Samples(
            0.125f,
            t =>
                (MathF.Sin(MathF.Tau * pitch * t) + 0.5f * MathF.Sin(MathF.Tau * pitch * 2.7f * t))
                * MathF.Exp(-t * 55)
                * MathF.Min(1, t * 1100)
        );

    static float[] Drum(Note note)
    {
        float phase = 0;
        return Samples(
            note.Seconds,
            t =>
            {
                // a skin is tighter, and so higher, in the moment of the stroke
                phase += MathF.Tau * note.PitchAt(t) * (1 + MathF.Exp(-t * 40)) / Rate;
                return MathF.Sin(phase) * MathF.Pow(1 - t / note.Seconds, 3);
            }
        );
    }

    /// <summary>
    /// Noise through a band-pass filter at the note's pitch; loudest after the part <paramref name="swell"/> of its time.
    /// </summary>
    static float[] Noise(Note note, float swell, Random random)
    {
        const float damping = 0.5f;
        float low = 0;
        float band = 0;
        return Samples(
            note.Seconds,
            t =>
            {
                float step = 2 * MathF.Sin(MathF.PI * MathF.Min(note.PitchAt(t), Rate / 6f) / Rate); // unstable above Rate / 6
                low += step * band;
                band += step * (Hiss(random) - low - damping * band);
                float part = t / note.Seconds;
                float loudness = part < swell ? part / swell : (1 - part) / (1 - swell);
                return band * loudness * loudness;
            }
        );
    }

    /// <summary>A horn: it rises into its pitch, and gains overtones as it grows louder.</summary>
    static float[] Blown(Note note, Random random)
    {
        float phase = 0;
        return Samples(
            note.Seconds,
            t =>
            {
                float bend = 1 - 0.06f * MathF.Exp(-t * 18) + 0.004f * MathF.Sin(MathF.Tau * 5 * t);
                phase = (phase + MathF.Tau * note.PitchAt(t) * bend / Rate) % MathF.Tau;
                float loudness = MathF.Min(1, t / 0.09f) * MathF.Min(1, (note.Seconds - t) / 0.2f);
                float sample = Hiss(random) * 0.03f;
                for (int overtone = 1; overtone <= 8; overtone++)
                    sample += MathF.Sin(phase * overtone) * MathF.Pow(0.35f + 0.35f * loudness, overtone);
                return sample * loudness;
            }
        );
    }

    static float Hiss(Random random) => (float)random.NextDouble() * 2 - 1;

    /// <summary>Returns the samples of a sound, calling <paramref name="at"/> for each in order of time.</summary>
    static float[] Samples(float seconds, Func<float, float> at) =>
        seconds > 0
            ? [.. Enumerable.Range(0, (int)(seconds * Rate) + 1).Select(i => at(MathF.Min(i / (float)Rate, seconds)))]
            : throw new FormatException("a note must have a length");
}
