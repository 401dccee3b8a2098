namespace Engine;

/// <summary>Plays a clip, one at a time. Hiding the object or disabling the component ends the sound.</summary>
public sealed class AudioSource : Component
{
    AudioClip? clip;
    Voice? voice;
    float start;
    bool wanted;
    bool paused;
    (float Gain, float Pitch, float Pan, bool Paused) heard;

    [Authored]
    public AudioClip? Clip
    {
        get => clip;
        set
        {
            if (ReferenceEquals(clip, value))
                return;
            Stop();
            clip = value;
        }
    }

    [Authored]
    public float Volume { get; set; } = 1;

    [Authored]
    public float Pitch { get; set; } = 1;

    [Authored]
    public bool Loop { get; set; }

    [Authored]
    public bool PlayOnStart { get; set; }

    /// <summary>The priority has no effect, since no sound ever has to give way; kept for callers that read it back.</summary>
    [Authored]
    public int Priority { get; set; } = 128;

    /// <summary>The stereo position: -1 is left, 1 is right.</summary>
    [Authored]
    public float Pan { get; set; }

    /// <summary>The spatial blend has no effect: no sound is positioned in space.</summary>
    [Authored]
    public float SpatialBlend { get; set; }

    [Authored]
    public bool Mute { get; set; }

    /// <summary>Whether the source plays; also true while it waits for the clip to load.</summary>
    public bool IsPlaying => wanted && !paused;

    /// <summary>The playback position in seconds.</summary>
    public float Time
    {
        get => voice?.Position ?? start;
        set
        {
            start = Math.Max(0, value);
            if (voice == null)
                return;
            Silence();
            Begin();
        }
    }

    /// <summary>Plays the clip from the beginning, from the <see cref="Time"/> that was set, or from where it was paused.</summary>
    public void Play()
    {
        if (clip == null || !IsActive)
            return;
        if (IsPlaying)
            Stop();
        wanted = true;
        paused = false;
        if (voice == null)
            Begin();
        else
            Tune();
    }

    public void Stop()
    {
        Silence();
        wanted = false;
        paused = false;
        start = 0;
    }

    public void Pause()
    {
        if (!wanted)
            return;
        paused = true;
        Tune();
    }

    protected override void OnEnabled()
    {
        if (PlayOnStart)
            Play();
    }

    protected override void OnDisabled() => Stop();

    protected override void OnUpdate()
    {
        if (!wanted)
            return;
        if (voice == null)
            Begin();
        if (voice == null)
            return;
        Tune();
        voice.Advance(Engine.Time.UnscaledDelta);
        if (voice.IsOver)
            Stop();
    }

    /// <summary>Starts a voice. Does nothing while the clip loads: the next frame tries again.</summary>
    void Begin()
    {
        if (clip == null || clip.State == ClipState.Failed)
            Stop();
        else if (clip.Open() is { } source)
        {
            voice = SoundDevice.Play(clip, source, start);
            heard = default;
            start = 0;
            Tune();
        }
    }

    void Silence()
    {
        voice?.Stop();
        voice = null;
    }

    void Tune()
    {
        if (voice == null)
            return;
        voice.Loop = Loop;
        var now = (Gain: Mute ? 0 : Volume * AudioListener.Volume, Pitch, Pan, Paused: paused || AudioListener.Paused);
        if (now == heard)
            return;
        heard = now;
        voice.Set(now.Gain, Pitch, Pan);
        voice.Pause(now.Paused);
    }
}
