/*
 * Tests the particle simulation by counts, clocks and bounds, without drawing. Make builds a
 * system with easily counted defaults, 10 particles a second that live for 1 second, and Run
 * advances the world in steps of 0.1 seconds. Expected counts follow from rate times time.
 */
namespace Engine.Tests;

public class ParticleTests : WorldTest
{
    static ParticleSystem Make(Action<ParticleSystem>? set = null, GameObject? parent = null)
    {
        var o = new GameObject("effect");
        if (parent != null)
            o.Transform.SetParent(parent.Transform, false);
        // Kept inactive while it is set up, because switching on starts the system, and the burst
        // and delay must be known by then.
        o.SetActive(false);
        var p = o.AddComponent<ParticleSystem>();
        p.Rate = 10;
        p.StartLifetime = 1;
        p.Duration = 2;
        set?.Invoke(p);
        o.SetActive(true);
        return p;
    }

    static void Run(float seconds)
    {
        // The margin of 0.01 absorbs rounding in t: 0.3 seconds give steps at 0, 0.1 and 0.2, and
        // never a fourth.
        for (float t = 0; t < seconds - 0.01f; t += 0.1f)
            World.Step(0.1f);
    }

    [Fact]
    public void Particles_are_born_by_rate_and_burst_and_die_at_their_time()
    {
        var steady = Make();
        var burst = Make(p =>
        {
            p.Rate = 0;
            p.Burst = 7;
            p.Loop = false;
            p.Duration = 0.5f;
            p.StartDelay = 0.2f;
        });
        Run(0.1f);
        Assert.Equal(0, burst.ParticleCount);
        Run(0.3f);
        Assert.Equal(7, burst.ParticleCount);
        Run(2);
        // Births and deaths balance at 10 a second times 1 second of life; one more or less
        // depends on the step in which they fall.
        Assert.InRange(steady.ParticleCount, 9, 11);
        Assert.Equal((0, false), (burst.ParticleCount, burst.IsPlaying));
        // Playing again repeats the delay of 0.2 and then the burst.
        burst.Play();
        Run(0.3f);
        Assert.Equal(7, burst.ParticleCount);
    }

    [Fact]
    public void Simulation_reaches_a_moment_and_waits_there_with_its_children()
    {
        var parent = Make();
        var child = Make(p => p.Rate = 20, parent.GameObject);
        parent.Simulate(0.5f);
        Assert.Equal((5, 10), (parent.ParticleCount, child.ParticleCount));
        Assert.True(parent.IsPaused && child.IsPaused);
        Run(1);
        Assert.Equal(0.5f, parent.Time, 0.001f);
        // Goes on from 0.5 to 0.7 without the child: 7 particles in the parent, and still 10 in
        // the child.
        parent.Simulate(0.2f, withChildren: false, restart: false);
        Assert.Equal((7, 10), (parent.ParticleCount, child.ParticleCount));
        // Resumes both from where they stand: 0.8 + 0.2 is not in play, just 0.1 seconds more at
        // rates 10 and 20.
        parent.Play();
        Run(0.1f);
        Assert.Equal((8, 12), (parent.ParticleCount, child.ParticleCount));
    }

    [Fact]
    public void Switching_off_and_on_starts_anew_and_stopped_ones_fade_out()
    {
        var p = Make();
        Run(0.5f);
        p.GameObject.SetActive(false);
        p.GameObject.SetActive(true);
        Assert.Equal((0, 0f, true), (p.ParticleCount, p.Time, p.IsPlaying));
        Run(0.5f);
        p.Stop();
        // Stopping ends births only; the oldest particle is now about 0.8 old, so the 5 are still
        // there. After 0.8 more they have outlived their 1 second.
        Run(0.3f);
        Assert.Equal((5, false), (p.ParticleCount, p.IsPlaying));
        Run(0.8f);
        Assert.Equal(0, p.ParticleCount);
    }

    [Fact]
    public void Clocks_speeds_and_gravity_count()
    {
        var scaled = Make(p =>
        {
            p.Shape = ParticleShape.Point;
            p.StartSpeed = 2;
            p.Rate = 0;
            p.Burst = 1;
            p.StartLifetime = 9;
            p.GravityMin = 1;
        });
        var unscaled = Make(p => p.UnscaledTime = true);
        Time.Scale = 0;
        Run(0.5f);
        Assert.Equal((0f, 0.5f), (scaled.Time, MathF.Round(unscaled.Time, 3)));
        Time.Scale = 1;
        // Half a second at double speed makes one second of simulation, hence z = 2 at a speed of
        // 2.
        scaled.PlaybackSpeed = 2;
        Run(0.5f);
        // With a single particle alive, the centre of the bounds is its position.
        var at = scaled.Bounds.Center;
        Assert.Equal(2, at.Z, 0.2f); // the particle flies along the system's own z axis
        Assert.InRange(at.Y, -5.5f, -4.2f); // gravity: a fall of 9.81 / 2 in one second
    }
}
