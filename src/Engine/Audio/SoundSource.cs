/*
 * Turns sound files into interleaved float samples that voices pull frame by frame, a frame being
 * one sample per channel. Samples.Decode picks a decoder by the file's first bytes and unpacks the
 * whole sound into one array, which several MemorySource readers can share because each keeps only
 * its own position. OggSource decodes as it is read, and Decode also uses it to unpack an Ogg file
 * whole. A file that cannot be read ends in an exception, which AudioClip.Load logs.
 */
using System.Runtime.InteropServices;
using NVorbis;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Where a voice takes its samples from; each voice has its own.</summary>
internal interface ISoundSource : IDisposable
{
    int Rate { get; }
    int Channels { get; }

    /// <summary>Reads samples and returns the number of frames that were read; 0 at the end.</summary>
    int Read(float[] into, int frames);
    void Seek(int frame);
}

/// <summary>A whole sound in memory.</summary>
internal sealed record Samples(float[] Data, int Rate, int Channels)
{
    /// <summary>
    /// The most samples of a decoded sound: six minutes of stereo. A real sound of that length has a file large enough to be streamed.
    /// </summary>
    const int MostSamples = 32_000_000;

    public int Frames => Data.Length / Channels;
    public float Length => Frames / (float)Rate;

    public static bool IsOgg(ReadOnlySpan<byte> file) => file.StartsWith("OggS"u8);

    public static Samples Decode(byte[] file) =>
        IsOgg(file) ? FromOgg(file)
        : file.AsSpan().StartsWith("RIFF"u8) ? FromWav(file)
        : throw new InvalidDataException("it is neither a WAV nor an Ogg Vorbis file");

    static void CheckCount(long samples)
    {
        if (samples > MostSamples)
            throw new InvalidDataException($"it unpacks to {samples} samples, allowed are {MostSamples}");
    }

    static Samples FromOgg(byte[] file)
    {
        using var ogg = new OggSource(file);
        // The stated length is enough to check before decoding, because OggSource.Read never goes
        // beyond it.
        CheckCount(ogg.Frames * ogg.Channels);
        var all = new List<float>();
        var part = new float[8192];
        for (int n; (n = ogg.Read(part, part.Length / ogg.Channels)) > 0; )
            all.AddRange(part.AsSpan(0, n * ogg.Channels));
        return new([.. all], ogg.Rate, ogg.Channels);
    }

    static unsafe Samples FromWav(byte[] file)
    {
        CheckCount(WaveFile.MostSamplesIn(file));
        SDL_AudioSpec spec;
        byte* raw = null;
        byte* converted = null;
        uint length;
        int size;
        try
        {
            fixed (byte* p = file)
                if (!SDL_LoadWAV_IO(SDL_IOFromConstMem((nint)p, (nuint)file.Length), true, &spec, &raw, &length))
                    throw new InvalidDataException(SDL_GetError());
            // Only the sample format changes, so the rate and channels in spec still describe the
            // converted data.
            var wanted = spec with { format = SDL_AudioFormat.SDL_AUDIO_F32LE };
            if (!SDL_ConvertAudioSamples(&spec, raw, (int)length, &wanted, &converted, &size))
                throw new InvalidDataException(SDL_GetError());
            return new(new ReadOnlySpan<float>(converted, size / 4).ToArray(), spec.freq, spec.channels);
        }
        finally
        {
            // Both pointers start as null, which SDL_free ignores, so this works whichever step
            // above throws.
            SDL_free(raw);
            SDL_free(converted);
        }
    }
}

internal sealed class MemorySource(Samples samples) : ISoundSource
{
    int at;
    public int Rate => samples.Rate;
    public int Channels => samples.Channels;

    public int Read(float[] into, int frames)
    {
        int n = Math.Min(frames, samples.Frames - at);
        Array.Copy(samples.Data, at * Channels, into, 0, n * Channels);
        at += n;
        return n;
    }

    /// <summary>
    /// The clamp keeps the count in Read from going negative; after a seek past the end, Read
    /// returns 0.
    /// </summary>
    public void Seek(int frame) => at = Math.Clamp(frame, 0, samples.Frames);

    public void Dispose() { }
}

internal sealed class OggSource : ISoundSource
{
    readonly VorbisReader reader;
    long at;

    public OggSource(byte[] file)
    {
        // Check throws before the decoder sees the file, and the reader then gets only the bytes
        // that were checked.
        int checkedBytes = OggLengths.Check(file);
        reader = new(new MemoryStream(file, 0, checkedBytes), true);
        Frames = reader.TotalSamples;
    }

    public int Rate => reader.SampleRate;
    public int Channels => reader.Channels;
    public long Frames { get; }
    public float Length => Frames / (float)Rate;

    public int Read(float[] into, int frames)
    {
        // never read past the stated length: if the file holds more than it states, the decoder hangs
        int wanted = (int)Math.Clamp(Frames - at, 0, frames);
        // ReadSamples counts single samples, not frames: with 1000 stereo frames left and 2048
        // asked for, it is asked for 2000 samples.
        int read = wanted == 0 ? 0 : reader.ReadSamples(into, 0, wanted * Channels) / Channels;
        at += read;
        return read;
    }

    public void Seek(int frame)
    {
        // The position must move together with the reader, since Read works out from it how much
        // is left.
        at = Math.Clamp(frame, 0, Frames);
        reader.SeekTo(at);
    }

    public void Dispose() => reader.Dispose();
}
