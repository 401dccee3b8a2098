namespace Engine;

/// <summary>An event of a control that code subscribes and templates wire. Listeners are guarded one by one.</summary>
public sealed class Signal
{
    public void AddListener(Action call) => throw new NotImplementedException();
    public void RemoveListener(Action call) => throw new NotImplementedException();
    public void RemoveAllListeners() => throw new NotImplementedException();
    public void Raise() => throw new NotImplementedException();
}

public sealed class Signal<T>
{
    public void AddListener(Action<T> call) => throw new NotImplementedException();
    public void RemoveListener(Action<T> call) => throw new NotImplementedException();
    public void RemoveAllListeners() => throw new NotImplementedException();
    public void Raise(T value) => throw new NotImplementedException();
}
