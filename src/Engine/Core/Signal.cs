namespace Engine;

/// <summary>
/// An event of a control, which code subscribes to and templates wire. A listener's exception is logged, and the others still run.
/// </summary>
public sealed class Signal : SignalBase
{
    public void AddListener(Action call) => Add(call);

    public void RemoveListener(Action call) => Remove(call);

    public void Raise()
    {
        foreach (var call in Listeners)
        {
            try
            {
                ((Action)call)();
            }
            catch (Exception e)
            {
                Log.Exception(e, "a listener");
            }
        }
        RaiseWires(null, false);
    }
}

public sealed class Signal<T> : SignalBase
{
    public void AddListener(Action<T> call) => Add(call);

    public void RemoveListener(Action<T> call) => Remove(call);

    public void Raise(T value)
    {
        foreach (var call in Listeners)
        {
            try
            {
                ((Action<T>)call)(value);
            }
            catch (Exception e)
            {
                Log.Exception(e, "a listener");
            }
        }
        if (HasWires)
            RaiseWires(value, true);
    }
}
