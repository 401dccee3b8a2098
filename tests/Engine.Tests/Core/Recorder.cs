/*
 * Turns callbacks into lines of text that tests can compare. The callbacks and the methods called
 * by name go through Add, which writes to the static Log and then calls Did; Take returns the
 * lines joined by commas and empties the Log.
 */
namespace Engine.Tests;

/// <summary>Records the callbacks that the engine calls, in one list for the whole test.</summary>
[Authored]
public class Recorder : Component
{
    public static readonly List<string> Log = [];

    public string tag = "";
    public Recorder? friend;
    public List<Recorder> friends = [];
    public Note? note;
    public Action<string>? Did;

    /// <summary>
    /// Depends on the tag, not on the name of the object.
    /// </summary>
    public override int UpdateOrder => tag == "early" ? -1 : 0;

    protected override void OnCreated() => Add("created");

    protected override void OnEnabled() => Add("enabled");

    protected override void OnStart() => Add("start");

    protected override void OnUpdate() => Add("update");

    protected override void OnLateUpdate() => Add("late");

    protected override void OnDisabled() => Add("disabled");

    protected override void OnDestroyed() => Add("destroyed");

    [Callable]
    void Hear(int number) => Add("heard " + number);

    [Callable]
    void Call(string what) => Add(what);

    [Callable]
    void Call(string what, int value) => Add(what + " " + value);

    [Callable]
    void Fail() => throw new InvalidOperationException("on purpose");

    void Add(string what)
    {
        // The line is written first, so it stays even if Did throws. Did gets the bare word
        // without the tag, so hooks can compare it with "update".
        Log.Add(tag == "" ? what : $"{tag} {what}");
        Did?.Invoke(what);
    }

    /// <summary>Returns what was recorded since the last call.</summary>
    public static string Take()
    {
        string all = string.Join(", ", Log);
        Log.Clear();
        return all;
    }
}

[Authored]
public sealed class Note
{
    public string text = "";
    public GameObject? about;
}
