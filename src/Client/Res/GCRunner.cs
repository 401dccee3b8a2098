/// <summary>Sweeps a pool for as long as its holder object lives.</summary>
public partial class GCRunner : Component
{
    CommonObjectPool parent;

    public void run(CommonObjectPool pool, float tm)
    {
        parent = pool;
        StartTask(DoRun(tm));
    }

    public void doClean() => parent.Clear();

    IEnumerator DoRun(float tm)
    {
        while (true)
        {
            yield return Wait.Seconds(tm);
            parent.doGC();
        }
    }
}
