/*
 * Plays one synthetic plucked note in several ways through buttons. Build makes the clip once with
 * Tone and shares it among five voices, which differ in pitch and pan, and a looping drone. Every
 * voice has its own source, so notes can overlap. A Clock on a label reads the drone each frame
 * and shows its position or that it has stopped.
 */
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class Sounds : GalleryScene
{
    public override string Name => "sound";
    public override string Shows => "voices with volume, pitch, pan and loop";

    public override void Build()
    {
        var root = Open();
        var paper = Box(root, "Paper", 120, 80, 898, 460, Paper).Transform;
        Label(paper, "声音 Sound", 0, 16, 898, 40, 30, Red, TextAlignment.MiddleCenter);
        new GameObject("ears").AddComponent<AudioListener>();
        string[] names = ["宫", "商", "角", "徵", "羽"];
        // Ratios to the clip's own pitch; they raise the note by a second, third, fifth and sixth.
        float[] pitches = [1, 9 / 8f, 5 / 4f, 3 / 2f, 5 / 3f];
        var tone = Tone();
        for (int i = 0; i < names.Length; i++)
        {
            var voice = new GameObject(names[i]).AddComponent<AudioSource>();
            voice.Clip = tone;
            voice.Pitch = pitches[i];
            // Spreads the voices evenly from left to right: -1, -0.5, 0, 0.5, 1.
            voice.Pan = i / 2f - 1;
            Button(paper, names[i], 60 + i * 160, 90, 140, 70).OnClick.AddListener(voice.Play);
        }
        var drone = new GameObject("drone").AddComponent<AudioSource>();
        drone.Clip = tone;
        // Half speed sounds an octave lower and stretches the one-second clip to two seconds.
        drone.Pitch = 0.5f;
        drone.Loop = true;
        drone.Volume = 0.4f;
        Button(paper, "循环 Loop", 60, 200, 220, 60, Gold)
            .OnClick.AddListener(() =>
            {
                if (drone.IsPlaying)
                    drone.Stop();
                else
                    drone.Play();
            });
        var clock = Label(paper, "", 310, 200, 400, 60, 20);
        clock.GameObject.AddComponent<Clock>().Begin(drone, clock);
    }

    /// <summary>Makes the sound of a plucked string: noise that runs round and round through a soft filter.</summary>
    static AudioClip Tone()
    {
        const int rate = 22050;
        // Whole division gives 100 samples, a tone close to 220 Hz.
        const int period = rate / 220;
        // The fixed seed yields the same noise, and so the same sound, on each run.
        var random = new Random(1);
        var wave = new short[rate];
        // The first 100 samples are noise; each later one is nearly the mean of two neighbours one
        // period back, which dulls the tone. The factor 0.498 twice makes 0.996, so it also fades
        // slowly and stays within a short. At i = 100 the second index would be -1, so sample 0 is
        // used twice.
        for (int i = 0; i < wave.Length; i++)
            wave[i] =
                i < period ? (short)random.Next(-12000, 12000) : (short)((wave[i - period] + wave[Math.Max(0, i - period - 1)]) * 0.498f);
        var file = new MemoryStream();
        var w = new BinaryWriter(file);
        // Writes a WAV header for uncompressed mono sound with 16 bits. The tags are byte literals
        // because BinaryWriter puts a length before a string. The size here counts what follows
        // it: 36 header bytes and 44,100 of samples.
        w.Write("RIFF"u8);
        w.Write(36 + wave.Length * 2);
        w.Write("WAVEfmt "u8);
        w.Write(16);
        w.Write((short)1);
        w.Write((short)1);
        w.Write(rate);
        w.Write(rate * 2);
        w.Write((short)2);
        w.Write((short)16);
        w.Write("data"u8);
        w.Write(wave.Length * 2);
        foreach (short s in wave)
            w.Write(s);
        return AudioClip.FromBytes(file.ToArray(), "string");
    }

    sealed class Clock : Component
    {
        AudioSource source = null!;
        Text text = null!;

        /// <summary>
        /// Must be called right after the component is added, as OnUpdate reads both fields
        /// unchecked.
        /// </summary>
        public void Begin(AudioSource source, Text text)
        {
            this.source = source;
            this.text = text;
        }

        protected override void OnUpdate() => text.text = source.IsPlaying ? $"{source.Time:0.00} s" : "stopped";
    }
}
