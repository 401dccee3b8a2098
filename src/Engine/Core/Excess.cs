namespace Engine;

/// <summary>Tells of numbers in content and scripts that had to be cut down: one line for each, however many copies share it.</summary>
public static class Excess
{
    static readonly HashSet<string> reported = [];

    public static void Report(string text)
    {
        if (reported.Add(text))
            Log.Error(text);
    }

    /// <summary>A component has no name of its own; the path of its object holds that of the template.</summary>
    public static void Report(Component component, string text)
    {
        string path = component.Name;
        for (var above = component.Transform.Parent; above is not null; above = above.Parent)
            path = $"{above.Name}/{path}";
        Report($"{component.GetType().Name} of '{path}': {text}");
    }

    internal static void Reset() => reported.Clear();
}
