namespace Engine.Tests;

/// <summary>A base that gives each test an empty world, and keeps the errors that were logged.</summary>
public abstract class WorldTest : IDisposable
{
    protected readonly List<string> Errors = [];
    readonly ErrorWatch watch;

    protected WorldTest()
    {
        World.Reset();
        Recorder.Log.Clear();
        Log.Message += Keep;
        watch = new ErrorWatch();
    }

    public virtual void Dispose()
    {
        Log.Message -= Keep;
        World.Reset();
        watch.Dispose();
        if (watch.Complaint() is { } complaint)
            Assert.Fail(complaint);
    }

    /// <summary>For each text, an error that contains it has to be logged in this test. Any undeclared error fails the test.</summary>
    protected void ExpectError(params string[] texts) => Array.ForEach(texts, watch.Expect);

    protected static Recorder Make(string name, GameObject? parent = null)
    {
        var x = new GameObject(name);
        if (parent != null)
            x.Transform.SetParent(parent.Transform, false);
        return x.AddComponent<Recorder>();
    }

    /// <summary>Runs frames until the work of other threads is done.</summary>
    protected static void StepUntil(Func<bool> done)
    {
        for (int i = 0; i < 2000 && !done(); i++)
        {
            World.Step(0.01f);
            Thread.Sleep(1);
        }
        Assert.True(done(), "nothing came");
    }

    void Keep(string text, string stack, LogType type)
    {
        if (type is LogType.Error or LogType.Exception)
            lock (Errors)
                Errors.Add(text); // worker threads log errors too
    }
}
