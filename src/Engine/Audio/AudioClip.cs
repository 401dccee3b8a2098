namespace Engine;

public enum ClipState
{
    NotLoaded,
    Loading,
    Loaded,
    Failed,
}

/// <summary>A sound. Short ones are decoded whole by a worker and shared by all who play them, long ones while they play.</summary>
public sealed class AudioClip : EngineObject
{
    readonly byte[] file;
    readonly bool streamed;
    readonly Lock gate = new();
    Samples? samples;

    AudioClip(byte[] file, string name, bool streamed)
    {
        this.file = file;
        this.streamed = streamed;
        Name = name;
    }

    /// <summary>Ogg Vorbis or WAV; decoded on a worker, or while playing when <paramref name="stream"/> is set.</summary>
    public static AudioClip FromBytes(byte[] file, string name, bool stream = false)
    {
        var clip = new AudioClip(file, name, stream && Samples.IsOgg(file));
        clip.Load();
        return clip;
    }

    /// <summary>Seconds; 0 until it is loaded.</summary>
    public float Length { get; private set; }
    public ClipState State { get; private set; }

    /// <summary>Gives the decoded samples up; they are made anew when it plays again.</summary>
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

    /// <summary>Null while it loads, or when it failed.</summary>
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
                Log.Error($"Sound '{Name}' cannot be read: {e.Message}");
                lock (gate)
                    State = ClipState.Failed;
            }
        });
    }
}
