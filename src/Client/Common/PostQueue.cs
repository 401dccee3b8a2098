using System.Text;

/// <summary>Texts that a background thread posts one after the other. They wait while there is no address; the oldest go first when too many wait.</summary>
public sealed class PostQueue
{
    const int Limit = 1000;

    readonly Queue<string> waiting = new();
    volatile bool stopped;

    public PostQueue(string name, Func<string?> address, Func<string, string> body)
    {
        new Thread(() => PostAll(address, body)) { IsBackground = true, Name = name }.Start();
    }

    public void Add(string text)
    {
        lock (waiting)
        {
            if (waiting.Count == Limit) waiting.Dequeue();
            waiting.Enqueue(text);
        }
    }

    public void Stop() => stopped = true;

    void PostAll(Func<string?> address, Func<string, string> body)
    {
        while (!stopped)
        {
            string? url = address();
            if (string.IsNullOrEmpty(url) || !TryTake(out string? text)) Thread.Sleep(50);
            else LoggerHelper.PostWebRequest(url, body(text!), Encoding.UTF8);
        }
    }

    bool TryTake(out string? text)
    {
        lock (waiting) return waiting.TryDequeue(out text);
    }
}
