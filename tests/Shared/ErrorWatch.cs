using Engine;

/// <summary>
/// Collects the errors and exceptions that are logged while it lives, and compares them with those that were declared. The host catches
/// every failure and goes on, so the log is the only place where most faults show. Safe on any thread.
/// </summary>
class ErrorWatch : IDisposable
{
    readonly Lock gate = new();
    readonly HashSet<string> logged = [];
    readonly List<string> allowed = [];
    readonly List<string> expected = [];

    public ErrorWatch() => Log.Message += OnEngineLog;

    /// <summary>Errors that contain the text may be logged, before or after this call.</summary>
    public void Allow(string text)
    {
        ArgumentException.ThrowIfNullOrWhiteSpace(text);
        lock (gate)
            allowed.Add(text);
    }

    /// <summary>Allows errors that contain the text, like <see cref="Allow"/>, and demands that at least one is logged.</summary>
    public void Expect(string text)
    {
        Allow(text);
        lock (gate)
            expected.Add(text);
    }

    /// <summary>Returns all errors so far, in no order.</summary>
    public List<string> Logged()
    {
        lock (gate)
            return [.. logged];
    }

    /// <summary>Returns the errors so far that nobody declared.</summary>
    public List<string> Undeclared()
    {
        lock (gate)
            return [.. logged.Where(error => !allowed.Exists(error.Contains))];
    }

    /// <summary>Returns what was logged and not declared, or expected and not logged; null when there is neither.</summary>
    public string? Complaint()
    {
        const int MostShown = 12;
        List<string> faults = [.. Undeclared().Take(MostShown).Select(error => "Logged and not declared: " + error.TrimEnd())];
        lock (gate)
            foreach (string text in expected)
                if (!logged.Any(error => error.Contains(text)))
                    faults.Add("Expected and not logged: " + text);
        return faults.Count == 0 ? null : string.Join('\n', faults);
    }

    public virtual void Dispose() => Log.Message -= OnEngineLog;

    protected void Add(string error)
    {
        lock (gate)
            logged.Add(error);
    }

    void OnEngineLog(string text, string stack, LogType type)
    {
        if (type is LogType.Error or LogType.Exception or LogType.Assertion)
            Add(text + "\n" + stack);
    }
}
