namespace Engine;

/// <summary>
/// The base of signals: holds the listeners added by code and the calls wired by a template. Only wired calls are copied.
/// </summary>
public abstract class SignalBase
{
    Delegate[] listeners = [];
    List<Wire>? wires;

    internal SignalBase() { }

    /// <summary>Removes the listeners added by code; wired calls stay.</summary>
    public void RemoveAllListeners() => listeners = [];

    /// <summary>
    /// The listeners added by code. The array is replaced on each change, so that a listener may add and remove others while it runs.
    /// </summary>
    private protected Delegate[] Listeners => listeners;
    private protected bool HasWires => wires != null;

    private protected void Add(Delegate call) => listeners = [.. listeners, call];

    private protected void Remove(Delegate call)
    {
        int i = Array.LastIndexOf(listeners, call);
        if (i >= 0)
            listeners = [.. listeners[..i], .. listeners[(i + 1)..]];
    }

    private protected void RaiseWires(object? value, bool reports)
    {
        if (wires == null)
            return;
        foreach (var wire in wires)
        {
            if (!wire.Fixed)
                Messages.Call(wire.Target, wire.Method, value);
            else if (reports)
                Messages.Call(wire.Target, wire.Method, wire.Argument, value);
            else
                Messages.Call(wire.Target, wire.Method, wire.Argument);
        }
    }

    /// <summary>Adds a wired call of a callable method, with a fixed argument, the value that the control reports, or both.</summary>
    internal void Wire(EngineObject target, string method, bool isFixed = false, object? argument = null) =>
        (wires ??= []).Add(new Wire(target, method, isFixed, argument));

    internal IReadOnlyList<Wire> Wires => wires ?? (IReadOnlyList<Wire>)[];
}

internal sealed record Wire(EngineObject Target, string Method, bool Fixed, object? Argument);
