namespace Engine;

public enum ClipState
{
    NotLoaded,
    Loading,
    Loaded,
    Failed,
}

/// <summary>
/// A sound. A short clip is decoded whole by a worker and shared by all who play it; a long clip is decoded while it plays.
/// </summary>
public sealed class AudioClip : EngineObject
{
    readonly byte[] file;

    /// <summary>What an error line calls the clip: the name that it was made with, which tells the bundle too.</summary>
    readonly string source;
    readonly bool streamed;
    readonly Lock gate = new();
    Samples? samples;

    AudioClip(byte[] file, string name, bool streamed)
    {
        this.file = file;
        this.streamed = streamed;
        Name = source = name;
    }

    /// <summary>
    /// Makes a clip of an Ogg Vorbis or WAV file, decoded on a worker, or while playing when <paramref name="stream"/> is set.
    /// </summary>
    public static AudioClip FromBytes(byte[] file, string name, bool stream = false)
    {
        var clip = new AudioClip(file, name, stream && Samples.IsOgg(file));
        clip.Load();
        return clip;
    }

    /// <summary>The length in seconds; 0 until the clip is loaded.</summary>
    public float Length { get; private set; }
    public ClipState State { get; private set; }

    /// <summary>Frees the decoded samples; the clip is decoded anew when it plays again.</summary>
    public void Unload()
    {
        lock (gate)
        {
            if (streamed || State != ClipState.Loaded)
                return;
            samples = null;
            State = ClipState.NotLoaded;
        }
    }

    /// <summary>Returns a new source of the clip's samples; null while the clip loads, or when loading failed.</summary>
    internal ISoundSource? Open()
    {
        lock (gate)
        {
            if (State == ClipState.Loaded)
                return streamed ? new OggSource(file) : new MemorySource(samples!);
            if (State == ClipState.NotLoaded)
                Load();
            return null;
        }
    }

    void Load()
    {
        State = ClipState.Loading;
        ThreadPool.QueueUserWorkItem(_ =>
        {
            try
            {
                using var ogg = streamed ? new OggSource(file) : null;
                var made = streamed ? null : Samples.Decode(file);
                float length = ogg?.Length ?? made!.Length;
                if (length <= 0)
                    throw new InvalidDataException("there is no sound in it");
                lock (gate)
                {
                    samples = made;
                    Length = length;
                    State = ClipState.Loaded;
                }
            }
            catch (Exception e)
            {
                Log.Error($"Sound '{source}' cannot be read: {e.Message}");
                lock (gate)
                    State = ClipState.Failed;
            }
        });
    }
}
