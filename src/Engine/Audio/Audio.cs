namespace Engine;

public enum ClipState { NotLoaded, Loading, Loaded, Failed }

public sealed class AudioClip : EngineObject
{
    internal AudioClip() { }
    /// <summary>Ogg Vorbis or WAV; decoded on a worker, or while playing when <paramref name="stream"/> is set.</summary>
    public static AudioClip FromBytes(byte[] file, string name, bool stream = false) => throw new NotImplementedException();
    /// <summary>Seconds.</summary>
    public float Length => throw new NotImplementedException();
    public ClipState State => throw new NotImplementedException();
    /// <summary>Gives the decoded samples up; they are made anew when it plays again.</summary>
    public void Unload() => throw new NotImplementedException();
}

/// <summary>A voice. Silent while its object is inactive.</summary>
public sealed class AudioSource : Component
{
    [Authored] public AudioClip? Clip { get; set; }
    [Authored] public float Volume { get; set; } = 1;
    [Authored] public float Pitch { get; set; } = 1;
    [Authored] public bool Loop { get; set; }
    [Authored] public bool PlayOnStart { get; set; }
    [Authored] public int Priority { get; set; } = 128;
    /// <summary>-1 left, 1 right.</summary>
    [Authored] public float Pan { get; set; }
    [Authored] public float SpatialBlend { get; set; }
    [Authored] public bool Mute { get; set; }
    public bool IsPlaying => throw new NotImplementedException();
    /// <summary>Seconds into the clip.</summary>
    public float Time { get; set; }
    public void Play() => throw new NotImplementedException();
    public void Stop() => throw new NotImplementedException();
    public void Pause() => throw new NotImplementedException();
}

public sealed class AudioListener : Component
{
    public static float Volume { get; set; } = 1;
    public static bool Paused { get; set; }
}
