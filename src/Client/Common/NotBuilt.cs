using System.Runtime.CompilerServices;

/// <summary>Marks a member whose subsystem is still to come: one line a run says that it was asked for.</summary>
public static class NotBuilt
{
    static readonly HashSet<string> told = [];

    /// <summary>For members that return something: nothing, 0 or false.</summary>
    public static T Answer<T>([CallerFilePath] string file = "", [CallerMemberName] string member = "")
    {
        Log(file, member);
        return default!;
    }

    public static void Log([CallerFilePath] string file = "", [CallerMemberName] string member = "")
    {
        string name = Path.GetFileNameWithoutExtension(file) + "." + member;
        lock (told)
            if (!told.Add(name))
                return;
        Console.Error.WriteLine("not built yet: " + name);
    }
}
