/// <summary>Holds clouds at a moment of their drift, and lets them go.</summary>
[LuaVisible("CloudEffectCtrl"), Authored]
public partial class CloudEffectCtrl : Component
{
    /// <summary>The particle systems below it are the clouds.</summary>
    public GameObject effcetroot;

    /// <summary>The second at which they are held.</summary>
    public float opentime = 1;

    /// <summary>They go on from there, wherever they were.</summary>
    public bool midstart;

    /// <summary>The last cloud stands still.</summary>
    bool pausefinish;

    /// <summary>Lets them drift to that moment first.</summary>
    public void Pause()
    {
        foreach (var cloud in Clouds)
        {
            cloud.Play(false);
            StartTask(Hold(cloud, opentime - Time.FixedStep));
        }
    }

    /// <summary>Puts them there at once.</summary>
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
