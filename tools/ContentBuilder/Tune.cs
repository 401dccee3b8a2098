namespace ContentBuilder;

/// <summary>
/// Makes a sound from a list of notes: "beat 0.4" sets the seconds of a beat, "voice pluck" the instrument (<see cref="Voices"/>); then
/// one line a note: start beat, name, loudness and, for voices that hold a note, its beats. "A5>A3" glides. "length 12" fixes the length
/// of a loop, whose last notes ring on into its beginning.
/// </summary>
public static class Tune
{
    const int Rate = Voices.Rate;

    public static byte[] Render(string file)
    {
        float beat = 0.5f;
        float loopSeconds = 0;
        string voice = "pluck";
        var random = new Random(1);
        var notes = new List<(int Start, float[] Sound, float Loudness)>();
        foreach (var (index, line) in Files.ReadLines(file).Index())
        {
            try
            {
                switch (line.Split("//")[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries))
                {
                    case []:
                        break;
                    case ["beat", var seconds]:
                        beat = float.Parse(seconds);
                        break;
                    case ["length", var seconds]:
                        loopSeconds = float.Parse(seconds);
                        break;
                    case ["voice", var name]:
                        voice = name;
                        break;
                    case [var start, var pitches, .. var rest]:
                        float[] glide = Array.ConvertAll(pitches.Split('>'), Frequency);
                        var note = new Voices.Note(glide[0], glide[^1], (rest.Length > 1 ? float.Parse(rest[1]) : 1) * beat);
                        float loudness = rest.Length > 0 ? float.Parse(rest[0]) : 0.7f;
                        notes.Add(((int)(float.Parse(start) * beat * Rate), Voices.Play(voice, note, random), loudness));
                        break;
                    default:
                        throw new FormatException("a note has a start and a name");
                }
            }
            catch (FormatException e)
            {
                throw new SourceException($"{file}({index + 1})", $"\"{line}\": {e.Message}");
            }
        }
        return notes.Count > 0 ? Wave(Mix(notes, loopSeconds)) : throw new SourceException(file, "has no note");
    }

    static float[] Mix(List<(int Start, float[] Sound, float Loudness)> notes, float loopSeconds)
    {
        var mix = new float[loopSeconds > 0 ? (int)(loopSeconds * Rate) : notes.Max(note => note.Start + note.Sound.Length)];
        foreach (var (start, sound, loudness) in notes)
            for (int i = 0; i < sound.Length; i++)
                mix[(start + i) % mix.Length] += sound[i] * loudness;
        return mix;
    }

    /// <summary>Returns the frequency in hertz of a note such as "A4" or "C#5".</summary>
    static float Frequency(string name)
    {
        int step = name.Length < 2 ? -1 : "C D EF G A B".IndexOf(name[0]);
        if (step < 0 || !char.IsAsciiDigit(name[^1]))
            throw new FormatException($"there is no note \"{name}\"");
        if (name.Length > 2 && name[1] == '#')
            step++;
        return 440 * MathF.Pow(2, (step - 9) / 12f + (name[^1] - '4'));
    }

    static byte[] Wave(float[] samples)
    {
        float peak = Math.Max(0.01f, samples.Max(MathF.Abs));
        return Engine.WaveFile.Write(Array.ConvertAll(samples, sample => (short)(sample / peak * 26000)), Rate);
    }
}
