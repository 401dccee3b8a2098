/// <summary>
/// A queue of texts that a background thread posts one after the other, each to an address of its own or to the common one. Texts wait
/// while there is no address; the oldest are dropped when too many wait.
/// </summary>
public sealed class PostQueue
{
    const int Limit = 1000;

    readonly Queue<(string text, string? url)> waiting = new();
    bool stopped;

    /// <param name="post">Posts a text to an address, on the queue's thread. It must not throw.</param>
    public PostQueue(string name, Func<string?> address, Action<string, string> post)
    {
        new Thread(() => PostAll(address, post)) { IsBackground = true, Name = name }.Start();
    }

    public void Add(string text, string? url = null)
    {
        ArgumentNullException.ThrowIfNull(text); // here, where the caller hears of it: on the queue's thread it would end the game
        lock (waiting)
        {
            if (waiting.Count == Limit)
                waiting.Dequeue();
            waiting.Enqueue((text, url));
            Monitor.Pulse(waiting);
        }
    }

    public void Stop()
    {
        lock (waiting)
        {
            stopped = true;
            Monitor.Pulse(waiting);
        }
    }

    void PostAll(Func<string?> address, Action<string, string> post)
    {
        while (Take(address) is var (text, url))
            post(url, text);
    }

    /// <summary>Waits for the oldest text and an address for it; returns null once the queue is stopped.</summary>
    (string Text, string Url)? Take(Func<string?> address)
    {
        lock (waiting)
        {
            while (!stopped)
            {
                if (!waiting.TryPeek(out var next))
                    Monitor.Wait(waiting);
                else if ((next.url ?? address()) is { Length: > 0 } url)
                {
                    waiting.Dequeue();
                    return (next.text, url);
                }
                else
                    Monitor.Wait(waiting, 50); // polled, since nothing signals that an address was set
            }
            return null;
        }
    }
}
