/// <summary>Shows parts of an effect one after another, anew each time the component is enabled.</summary>
public partial class EffectDelay : Component
{
    [Authored]
    public GameObject?[] objs = [];

    /// <summary>Seconds until each of the objects is shown.</summary>
    [Authored]
    public float[] tm = [];

    bool bGamePause;
    float curUseTm;

    public void OnPause(bool pause) => bGamePause = pause;

    protected override void OnStart() => Begin();

    protected override void OnEnabled() => Begin();

    protected override void OnUpdate()
    {
        if (bGamePause)
            return;
        curUseTm += Time.Delta;
        for (int i = 0; i < Math.Min(tm.Length, objs.Length); i++)
            if (curUseTm >= tm[i])
                objs[i]?.SetActive(true);
    }

    void Begin()
    {
        foreach (var part in objs)
            part?.SetActive(false);
        curUseTm = 0;
    }
}
