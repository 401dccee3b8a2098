/// <summary>Holds clouds at a moment of their drift, and lets them go.</summary>
[LuaVisible("CloudEffectCtrl"), Authored]
public partial class CloudEffectCtrl : Component
{
    /// <summary>The root object of the clouds' particle systems.</summary>
    public GameObject effcetroot;

    /// <summary>The time in seconds at which the clouds are held.</summary>
    public float opentime = 1;

    /// <summary>Whether the clouds resume from <see cref="opentime"/>, wherever they were paused.</summary>
    public bool midstart;

    /// <summary>Whether all clouds are paused.</summary>
    bool pausefinish;

    /// <summary>Lets the clouds drift until <see cref="opentime"/>, and pauses them there.</summary>
    public void Pause()
    {
        foreach (var cloud in Clouds)
        {
            cloud.Play(false);
            StartTask(Hold(cloud, opentime - Time.FixedStep));
        }
    }

    /// <summary>Puts the clouds at <see cref="opentime"/> at once, and pauses them.</summary>
    public void PauseMid()
    {
        foreach (var cloud in Clouds)
        {
            cloud.Simulate(opentime, false);
            StartTask(Hold(cloud, Time.FixedStep));
        }
    }

    public void Play()
    {
        if (!pausefinish)
            StopAllTasks();
        pausefinish = false;
        foreach (var cloud in Clouds)
        {
            if (!cloud.IsPaused)
                continue;
            if (cloud.Time == 0 || midstart)
                cloud.Time = opentime;
            cloud.Play(false);
        }
    }

    ParticleSystem[] Clouds => effcetroot.GetComponentsInChildren<ParticleSystem>();

    IEnumerator Hold(ParticleSystem cloud, float seconds)
    {
        yield return Wait.Seconds(seconds);
        cloud.Pause(false);
        pausefinish = Array.TrueForAll(Clouds, c => c.IsPaused);
    }
}
