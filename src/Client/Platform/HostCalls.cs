/// <summary>Typed calls of what the platform offers by name. Where no other host was set, this computer answers.</summary>
static class HostCalls
{
    public static void Do(string name, params object?[] args) => Ask(name, args);
    public static string Text(string name, params object?[] args) => (string?)Ask(name, args) ?? "";
    public static int Int(string name, params object?[] args) => (int)Ask(name, args)!;
    public static bool Bool(string name, params object?[] args) => (bool)Ask(name, args)!;

    static object? Ask(string name, object?[] args)
    {
        Host.Activity ??= new DesktopHost();
        return Host.Call(name, args);
    }
}
