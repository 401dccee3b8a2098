using System.Text;

/// <summary>
/// Texts that a background thread posts one after the other, to an address of their own or the common one. They wait while there is
/// no address; the oldest go first when too many wait.
/// </summary>
public sealed class PostQueue
{
    const int Limit = 1000;

    readonly Queue<(string text, string? url)> waiting = new();
    volatile bool stopped;

    /// <param name="posted">Told address, text and answer of each post, on the queue's thread.</param>
    public PostQueue(string name, Func<string?> address, Func<string, string> body, Action<string, string, string>? posted = null)
    {
        new Thread(() => PostAll(address, body, posted)) { IsBackground = true, Name = name }.Start();
    }

    public void Add(string text, string? url = null)
    {
        lock (waiting)
        {
            if (waiting.Count == Limit) waiting.Dequeue();
            waiting.Enqueue((text, url));
        }
    }

    public void Stop() => stopped = true;

    void PostAll(Func<string?> address, Func<string, string> body, Action<string, string, string>? posted)
    {
        while (!stopped)
        {
            string? common = address();
            if (!TryTake(common, out string text, out string url))
            {
                Thread.Sleep(50);
                continue;
            }
            string answer = LoggerHelper.PostWebRequest(url, body(text), Encoding.UTF8);
            posted?.Invoke(url, text, answer);
        }
    }

    bool TryTake(string? common, out string text, out string url)
    {
        text = url = "";
        lock (waiting)
        {
            if (!waiting.TryPeek(out var next) || string.IsNullOrEmpty(next.url ?? common)) return false;
            waiting.Dequeue();
            (text, url) = (next.text, next.url ?? common!);
            return true;
        }
    }
}
