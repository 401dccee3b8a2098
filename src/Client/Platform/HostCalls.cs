/// <summary>Typed calls of what the platform offers by name. Where no other host was set, this computer answers.</summary>
static class HostCalls
{
    public static void Do(string name, params object?[] args) => Ask(name, args);

    public static string Text(string name, params object?[] args) => (string?)Ask(name, args) ?? "";

    public static int Int(string name, params object?[] args) => (int)Ask(name, args)!;

    public static bool Bool(string name, params object?[] args) => (bool)Ask(name, args)!;

    public static IHostActivity Activity => Host.Activity ??= new DesktopHost();

    static object? Ask(string name, object?[] args) => Activity.Call(name, args);
}
