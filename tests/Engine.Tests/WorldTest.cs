namespace Engine.Tests;

/// <summary>An empty world for each test, and the errors that were logged.</summary>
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

    /// <summary>An error that contains the text belongs to this test and has to be logged. Any undeclared error fails the test.</summary>
    protected void ExpectError(string text) => watch.Expect(text);

    protected static Recorder Make(string name, GameObject? parent = null)
    {
        var x = new GameObject(name);
        if (parent != null)
            x.Transform.SetParent(parent.Transform, false);
        return x.AddComponent<Recorder>();
    }

    void Keep(string text, string stack, LogType type)
    {
        if (type is LogType.Error or LogType.Exception)
            lock (Errors)
                Errors.Add(text); // workers tell theirs too
    }
}
