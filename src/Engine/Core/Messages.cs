namespace Engine;

/// <summary>Calls methods by name. Only callable methods of the registry are reached.</summary>
internal static class Messages
{
    public static void Call(List<Component> receivers, string name, object? arg)
    {
        foreach (var c in receivers)
            if (c.IsCreated)
                Call(c, name, arg);
        Scratch<Component>.Return(receivers);
    }

    /// <summary>Calls the target's method; nothing happens when its class has no such method.</summary>
    public static void Call(EngineObject target, string name, object? arg)
    {
        if (Find(target, name) is not { } method)
            return;
        try
        {
            method.Invoke(target, arg);
        }
        catch (Exception e)
        {
            Failures.Report(target, name, e);
        }
    }

    /// <summary>
    /// Makes a wired call with a fixed argument; a method with a second parameter also gets the value that the control reports.
    /// </summary>
    public static void Call(EngineObject target, string name, object? arg, object? report)
    {
        if (Find(target, name) is not { } method)
            return;
        try
        {
            method.Invoke(target, arg, report);
        }
        catch (Exception e)
        {
            Failures.Report(target, name, e);
        }
    }

    static CallableMethod? Find(EngineObject target, string name) =>
        target.IsDestroyed ? null : ComponentRegistry.Find(target.GetType())?.Methods.GetValueOrDefault(name);
}
