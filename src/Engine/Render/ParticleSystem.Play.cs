namespace Engine;

// Playback: the clock, emission round by round, and the commands to play, pause and stop.
public sealed partial class ParticleSystem
{
    enum Status
    {
        Stopped,
        Playing,
        Paused,
    }

    const float LongestStep = 1 / 30f;

    /// <summary>The most steps in which one span of time is simulated; a longer span gets longer steps.</summary>
    const int MostSteps = 300;
    const float LongestRun = 3600;

    /// <summary>The most particles that may be alive at once, or be born in one step.</summary>
    const int MostParticles = 10_000;

    Status status;
    float clock;
    float owed;
    float delay;
    bool burstDone;
    bool reportedExcess;

    public bool IsPlaying => status == Status.Playing;
    public bool IsPaused => status == Status.Paused;
    public int ParticleCount => count;

    /// <summary>The seconds into the current round; setting the time moves no particles.</summary>
    public float Time
    {
        get => clock;
        set => clock = Math.Max(0, value);
    }
    public float PlaybackSpeed { get; set; } = 1;

    /// <summary>Resumes after a pause, or starts anew after a stop.</summary>
    public void Play(bool withChildren = true)
    {
        if (status == Status.Stopped)
            Begin();
        status = Status.Playing;
        if (withChildren)
            ForChildren(static (p, _) => p.Play(false), 0);
    }

    public void Pause(bool withChildren = true)
    {
        status = Status.Paused;
        if (withChildren)
            ForChildren(static (p, _) => p.Pause(false), 0);
    }

    /// <summary>Stops emitting; living particles live out their lives unless they are cleared.</summary>
    public void Stop(bool withChildren = true, bool clear = false)
    {
        status = Status.Stopped;
        if (clear)
            count = 0;
        if (withChildren)
            ForChildren(static (p, c) => p.Stop(false, c > 0), clear ? 1 : 0);
    }

    public void Restart()
    {
        Stop(true, true);
        Play();
    }

    public void Clear(bool withChildren = true)
    {
        count = 0;
        if (withChildren)
            ForChildren(static (p, _) => p.Clear(false), 0);
    }

    /// <summary>Simulates from the start to time t, or onwards by t without <paramref name="restart"/>, and pauses there.</summary>
    public void Simulate(float t, bool withChildren = true, bool restart = true)
    {
        if (restart)
        {
            count = 0;
            Begin();
        }
        status = Status.Playing;
        Run(t);
        status = Status.Paused;
        if (!withChildren)
            return;
        if (restart)
            ForChildren(static (p, t) => p.Simulate(t, false), t);
        else
            ForChildren(static (p, t) => p.Simulate(t, false, false), t);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ParticleFrame.Add(this);
        count = 0;
        status = Status.Stopped;
        if (PlayOnStart)
            Play(false);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        ParticleFrame.Remove(this);
        count = 0;
        status = Status.Stopped;
    }

    internal void Advance(float seconds)
    {
        if (status == Status.Paused || (status == Status.Stopped && count == 0))
            return;
        Run(seconds * PlaybackSpeed);
    }

    void Run(float seconds)
    {
        seconds = Math.Min(seconds, LongestRun);
        float step = Math.Max(LongestStep, seconds / MostSteps);
        for (float left = seconds; left > 0; left -= step)
            Step(Math.Min(left, step));
    }

    void Begin()
    {
        clock = 0;
        owed = 0;
        burstDone = false;
        delay = StartDelay;
    }

    void Step(float seconds)
    {
        Age(seconds);
        if (status != Status.Playing)
            return;
        if (delay > 0)
        {
            delay -= seconds;
            if (delay > 0)
                return;
            seconds = -delay;
            delay = 0;
        }
        if (clock < Duration || Loop)
            Emit(seconds);
        clock += seconds;
        if (clock < Duration)
            return;
        if (Loop)
        {
            clock = Duration > 0 ? clock % Duration : 0;
            burstDone = false;
        }
        else if (count == 0)
            status = Status.Stopped;
    }

    void Emit(float seconds)
    {
        if (!burstDone)
        {
            burstDone = true;
            for (int i = Births(Burst); i > 0; i--)
                Bear(0);
        }
        owed += Rate * seconds;
        int born = Births(owed);
        owed = float.IsFinite(owed) ? owed % 1 : 0;
        // births are spread over the step, so that fast particles leave no gaps
        for (int i = 0; i < born; i++)
            Bear(seconds * (i + 0.5f) / born);
    }

    /// <summary>Returns how many of the particles that are due may be born.</summary>
    int Births(float due)
    {
        int room = MostParticles - count;
        bool limitedByItself = MaxParticles <= MostParticles && due <= MostParticles;
        if (due <= room || limitedByItself || float.IsNaN(due))
            return (int)due;
        if (!reportedExcess)
            Excess.Report(this, $"rate {Rate}, burst {Burst} and maxParticles {MaxParticles} ask for more than {MostParticles} particles");
        reportedExcess = true;
        return room;
    }

    void ForChildren(Action<ParticleSystem, float> act, float value)
    {
        var all = Scratch<ParticleSystem>.Rent();
        GameObject.GetComponentsInChildren(all, true);
        foreach (var p in all)
            if (!ReferenceEquals(p, this))
                act(p, value);
        Scratch<ParticleSystem>.Return(all);
    }
}
