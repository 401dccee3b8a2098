/// <summary>Sweeps a pool for as long as its holder object lives.</summary>
public partial class GCRunner : Component
{
    CommonObjectPool parent;

    public void run(CommonObjectPool pool, float tm)
    {
        parent = pool;
        StartTask(doRun(tm));
    }

    public void doClean() => parent.Clear();

    IEnumerator doRun(float tm)
    {
        while (true)
        {
            yield return Wait.Seconds(tm);
            parent.doGC();
        }
    }
}
