namespace Scripting;

/// <summary>A script table held by the host. Equal to another one when the script table is the same.</summary>
public sealed class LuaTableRef : IDisposable
{
    public object? Get(object key) => throw new NotImplementedException();
    public void Set(object key, object? value) => throw new NotImplementedException();

    /// <summary>Calls a function of the table with the table as first argument; null when the function is missing.</summary>
    public object?[]? Call(string function, params object?[] args) => throw new NotImplementedException();

    public void Dispose() { }
}
