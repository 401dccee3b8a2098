namespace Engine;

public sealed partial class GameObject
{
    /// <summary>Calls the <see cref="CallableAttribute">callable</see> method of that name on every component; no receiver is no error.</summary>
    public void SendMessage(string name, object? arg = null)
    {
        var receivers = Scratch<Component>.Rent();
        Collect(receivers);
        Messages.Call(receivers, name, arg);
    }

    /// <summary>The same for this object and all below, hidden ones included.</summary>
    public void BroadcastMessage(string name, object? arg = null)
    {
        var receivers = Scratch<Component>.Rent();
        CollectBelow(receivers, includeInactive: true);
        Messages.Call(receivers, name, arg);
    }

    /// <summary>A life-cycle callback of the active components of this object.</summary>
    internal void Tell(Callback what)
    {
        for (int i = 0; i < count; i++)
            if (components[i].IsLive)
                components[i].Call(what);
    }

    /// <summary>The same for the whole tree.</summary>
    internal void TellBelow(Callback what)
    {
        Tell(what);
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.TellBelow(what);
    }
}

/// <summary>Calls by name. Only callable methods of the registry are reached.</summary>
internal static class Messages
{
    public static void Call(List<Component> receivers, string name, object? arg)
    {
        foreach (var c in receivers)
            if (c.IsCreated)
                Call(c, name, arg);
        Scratch<Component>.Return(receivers);
    }

    /// <summary>Nothing happens when the class has no such method.</summary>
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
            Fail(e, target, name);
        }
    }

    /// <summary>A wired call with a fixed argument, and the value that the control reports for methods that want it.</summary>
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
            Fail(e, target, name);
        }
    }

    static CallableMethod? Find(EngineObject target, string name) =>
        target.IsDead ? null : ComponentRegistry.Find(target.GetType())?.Methods.GetValueOrDefault(name);

    static void Fail(Exception e, EngineObject target, string name) =>
        Log.Exception(e, $"{target.GetType().Name}.{name} of '{target.Name}'");
}
