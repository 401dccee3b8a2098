namespace Engine;

/// <summary>The one world of the process.</summary>
public static class World
{
    /// <summary>One whole frame, with or without a window.</summary>
    public static void Step(float seconds) => throw new NotImplementedException();
    /// <summary>Back to an empty world; before each test.</summary>
    public static void Reset() => throw new NotImplementedException();
    /// <summary>Ends the owner's tasks, delayed calls and tweens.</summary>
    public static void EndAllFor(EngineObject owner) => throw new NotImplementedException();
    /// <summary>Asks the program to end after this frame.</summary>
    public static void Quit() => throw new NotImplementedException();
}

public static class MainThread
{
    public static bool IsCurrent => throw new NotImplementedException();
    /// <summary>From any thread; runs before the update pass of the next frame.</summary>
    public static void Post(Action call) => throw new NotImplementedException();
}

/// <summary>Scenes: built-in ones, and those of opened scene bundles.</summary>
public static class Scenes
{
    /// <summary>Name of the scene loaded last that replaced the others.</summary>
    public static string Current => throw new NotImplementedException();
    /// <summary>Replacing destroys all objects that are not marked to survive. An unknown scene ends with an error.</summary>
    public static AsyncOp LoadAsync(string name, bool additive = false) => throw new NotImplementedException();
    public static IReadOnlyList<GameObject> Roots => throw new NotImplementedException();
}
