namespace Engine;

/// <summary>Logs that a number from content or scripts had to be limited. Each distinct message is logged once.</summary>
public static class Excess
{
    static readonly HashSet<string> reported = [];

    public static void Report(string text)
    {
        if (reported.Add(text))
            Log.Error(text);
    }

    /// <summary>Logs the text with the path of the component's object, because that path holds the name of the template.</summary>
    public static void Report(Component component, string text)
    {
        string path = component.Name;
        for (var above = component.Transform.Parent; above is not null; above = above.Parent)
            path = $"{above.Name}/{path}";
        Report($"{component.GetType().Name} of '{path}': {text}");
    }

    internal static void Reset() => reported.Clear();
}
