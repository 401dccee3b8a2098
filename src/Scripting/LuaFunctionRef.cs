namespace Scripting;

/// <summary>A script function held by the host. Equal to another one when the script function is the same.</summary>
public sealed class LuaFunctionRef : IDisposable
{
    public bool IsSet => throw new NotImplementedException();

    /// <summary>Calls the function; script errors reach the caller. Null when the handle is dead.</summary>
    public object?[]? Call(params object?[] args) => throw new NotImplementedException();

    /// <summary>May be repeated; later calls do nothing.</summary>
    public void Dispose() { }
}
