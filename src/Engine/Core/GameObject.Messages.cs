namespace Engine;

public sealed partial class GameObject
{
    /// <summary>
    /// Calls the <see cref="CallableAttribute">callable</see> method of that name on every component that has one, if any.
    /// </summary>
    public void SendMessage(string name, object? arg = null)
    {
        var receivers = Scratch<Component>.Rent();
        Collect(receivers);
        Messages.Call(receivers, name, arg);
    }

    /// <summary>Calls the callable method of that name on this object and all its descendants, hidden ones included.</summary>
    public void BroadcastMessage(string name, object? arg = null)
    {
        var receivers = Scratch<Component>.Rent();
        CollectBelow(receivers, includeInactive: true);
        Messages.Call(receivers, name, arg);
    }

    /// <summary>Calls a life-cycle callback on the active components of this object.</summary>
    internal void Tell(Callback what)
    {
        for (int i = 0; i < count; i++)
        {
            var told = components[i];
            if (told.IsLive)
                told.Call(what);
            if (i < count && !ReferenceEquals(components[i], told))
                i--; // the component has removed itself, and the next one stands in its place
        }
    }

    /// <summary>Calls a life-cycle callback on the active components of this object and all its descendants.</summary>
    internal void TellBelow(Callback what)
    {
        Tell(what);
        for (int i = 0; i < Transform.ChildCount; i++)
            Transform.GetChild(i).GameObject.TellBelow(what);
    }
}
