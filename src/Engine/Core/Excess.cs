namespace Engine;

/// <summary>Logs that something absurd or missing in content or scripts was made up for. Each distinct message is logged once.</summary>
public static class Excess
{
    static readonly HashSet<string> reported = [];

    public static void Report(string text)
    {
        if (reported.Add(text))
            Log.Error(text);
    }

    /// <summary>Logs the text with the component's class, path and template.</summary>
    public static void Report(Component component, string text) => Report($"{component.Described}: {text}");

    internal static void Reset() => reported.Clear();
}
