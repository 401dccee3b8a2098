namespace Engine;

/// <summary>
/// Answers calls by name for the platform's services: the publisher's and the device's. Messages in the other direction go to scene
/// objects, through <see cref="Host.Post"/>.
/// </summary>
public interface IHostActivity
{
    /// <summary>Calls a service by name and returns null, a text, an int or a bool. An unknown name or argument list throws.</summary>
    object? Call(string name, object?[] args);
}

public static class Host
{
    public static IHostActivity? Activity { get; set; }

    /// <summary>Calls a service of the host activity. Exceptions reach the caller.</summary>
    public static object? Call(string name, params object?[] args) =>
        (Activity ?? throw new InvalidOperationException($"Nobody answers {name}: there is no host activity")).Call(name, args);

    /// <summary>
    /// Sends a message to a scene object from any thread. Messages are delivered on the main thread, one at a time, in a later frame.
    /// </summary>
    public static void Post(string objectName, string method, string? text = null) =>
        MainThread.Post(() =>
        {
            if (GameObject.Find(objectName) is { } receiver)
                receiver.SendMessage(method, text);
            else
                Log.Warning($"Host message {method} finds no object '{objectName}'");
        });
}
