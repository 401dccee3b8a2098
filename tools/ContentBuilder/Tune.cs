namespace ContentBuilder;

/// <summary>
/// Makes a sound from a list of notes: "beat 0.4" sets the seconds of a beat, "voice pluck|wood" the instrument; then one line a
/// note: start beat, name, loudness. "length 12" fixes the length of a loop, whose last notes ring on into its beginning.
/// </summary>
public static class Tune
{
    const int Rate = 22050;

    public static byte[] Render(string file)
    {
        float beat = 0.5f,
            length = 0;
        string voice = "pluck";
        var notes = new List<(float Start, float Pitch, float Loud, string Voice)>();
        int number = 0;
        foreach (string line in File.ReadLines(file))
        {
            number++;
            string[] w = line.Split("//")[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (w.Length == 0)
                continue;
            try
            {
                if (w[0] == "beat")
                    beat = float.Parse(w[1]);
                else if (w[0] == "length")
                    length = float.Parse(w[1]);
                else if (w[0] == "voice")
                    voice = w[1];
                else
                    notes.Add((float.Parse(w[0]) * beat, Frequency(w[1]), w.Length > 2 ? float.Parse(w[2]) : 0.7f, voice));
            }
            catch (Exception e) when (e is FormatException or IndexOutOfRangeException)
            {
                throw new SourceException($"{file}({number})", $"not a note: \"{line}\"");
            }
        }
        bool loop = length > 0;
        if (!loop)
            length = notes.Max(n => n.Start) + (notes.Any(n => n.Voice == "wood") ? 0.15f : 1.2f);
        var mix = new float[(int)(length * Rate)];
        var random = new Random(1);
        foreach (var n in notes)
            Play(mix, (int)(n.Start * Rate), n.Pitch, n.Loud, n.Voice, loop, random);
        return Wave(mix);
    }

    static void Play(float[] mix, int start, float pitch, float loud, string voice, bool loop, Random random)
    {
        float[] sound = voice == "wood" ? Wood(pitch) : Pluck(pitch, random);
        for (int i = 0; i < sound.Length; i++)
        {
            int at = start + i;
            if (at >= mix.Length)
            {
                if (!loop)
                    break;
                at %= mix.Length;
            }
            mix[at] += sound[i] * loud;
        }
    }

    /// <summary>A string: noise that runs round a delay line and loses its edge.</summary>
    static float[] Pluck(float pitch, Random random)
    {
        var line = new float[(int)(Rate / pitch)];
        for (int i = 0; i < line.Length; i++)
            line[i] = (float)random.NextDouble() * 2 - 1;
        for (int k = 0; k < 2; k++)
        for (int i = 1; i < line.Length; i++)
            line[i] = (line[i] + line[i - 1]) / 2;
        var sound = new float[(int)(Rate * 2.2f)];
        for (int i = 0, p = 0; i < sound.Length; i++)
        {
            int next = (p + 1) % line.Length;
            sound[i] = line[p];
            line[p] = (line[p] + line[next]) * 0.4985f;
            p = next;
        }
        return sound;
    }

    static float[] Wood(float pitch)
    {
        var sound = new float[Rate / 8];
        for (int i = 0; i < sound.Length; i++)
        {
            float t = i / (float)Rate;
            sound[i] =
                (MathF.Sin(MathF.Tau * pitch * t) + 0.5f * MathF.Sin(MathF.Tau * pitch * 2.7f * t))
                * MathF.Exp(-t * 55)
                * MathF.Min(1, i / 20f);
        }
        return sound;
    }

    /// <summary>"A4", "C#5".</summary>
    static float Frequency(string name)
    {
        int step = "C D EF G A B".IndexOf(name[0]);
        if (step < 0)
            throw new FormatException();
        if (name.Length > 2 && name[1] == '#')
            step++;
        return 440 * MathF.Pow(2, (step - 9) / 12f + (name[^1] - '4'));
    }

    static byte[] Wave(float[] samples)
    {
        float peak = Math.Max(0.01f, samples.Max(MathF.Abs));
        var stream = new MemoryStream();
        using var w = new BinaryWriter(stream);
        w.Write("RIFF"u8);
        w.Write(36 + samples.Length * 2);
        w.Write("WAVEfmt "u8);
        w.Write(16);
        w.Write((short)1);
        w.Write((short)1);
        w.Write(Rate);
        w.Write(Rate * 2);
        w.Write((short)2);
        w.Write((short)16);
        w.Write("data"u8);
        w.Write(samples.Length * 2);
        foreach (float s in samples)
            w.Write((short)(s / peak * 26000));
        w.Flush();
        return stream.ToArray();
    }
}
