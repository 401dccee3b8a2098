namespace Engine;

public enum ClipWrap
{
    Once = 1,
    Loop = 2,
    PingPong = 4,
    Default = 0,
    ClampForever = 8,
}

/// <summary>Plays one animation clip at a time, without a state machine.</summary>
public sealed class ClipPlayer : Component
{
    AnimationClip? playing;
    Pose? pose;
    double time;

    [Authored]
    public AnimationClip? Clip { get; set; }

    [Authored]
    public AnimationClip[] Clips
    {
        get;
        set => field = value ?? [];
    } = [];

    /// <summary>Plays the default clip whenever the object is shown.</summary>
    [Authored]
    public bool PlayOnStart { get; set; } = true;

    [Authored]
    public ClipWrap Wrap { get; set; }
    public bool IsPlaying => playing is not null && IsActive;

    /// <summary>
    /// Plays the default clip or the named one from its start. Returns false when there is no such clip or the player is inactive.
    /// </summary>
    public bool Play(string? clip = null)
    {
        var found =
            clip == null ? Clip ?? Clips.FirstOrDefault()
            : Clip?.Name == clip ? Clip
            : Array.Find(Clips, c => c.Name == clip);
        if (found is null || !IsActive)
            return false;
        playing = found;
        time = 0;
        pose = new Pose(Transform, [found]);
        return true;
    }

    public void Stop() => playing = null;

    protected override void OnEnabled()
    {
        AnimationFrame.Add(this);
        if (PlayOnStart)
            Play();
    }

    protected override void OnDisabled()
    {
        AnimationFrame.Remove(this);
        Stop();
    }

    internal void Advance(float dt)
    {
        if (playing is not { } clip)
            return;
        double before = time;
        double length = Math.Max(clip.Length, 1e-4);
        time += dt;
        bool loops = Wrap is ClipWrap.Loop or ClipWrap.PingPong || (Wrap == ClipWrap.Default && clip.Loop);
        clip.FireEvents(this, before, time, loops);
        if (!ReferenceEquals(playing, clip))
            return;

        double at =
            !loops ? Math.Min(time, length)
            : Wrap == ClipWrap.PingPong ? length - Math.Abs(time % (2 * length) - length)
            : time % length;
        pose!.Begin(clip, (float)at);
        pose.Write();
        if (!loops && time >= length && Wrap != ClipWrap.ClampForever)
            playing = null;
    }
}
