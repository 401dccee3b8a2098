/// <summary>
/// Handler types of <see cref="Messenger"/>. The type parameters are not variant: a broadcast matches a handler only when their parameter
/// types are the same.
/// </summary>
public delegate void Callback();
public delegate void Callback<T>(T arg1);
public delegate void Callback<T, U>(T arg1, U arg2);
public delegate void Callback<T, U, V>(T arg1, U arg2, V arg3);
public delegate object? CallbackReturn();
public delegate object? CallbackReturn<T>(T arg1);

/// <summary>The hook through which scripts see every broadcast first; a result other than null ends the broadcast.</summary>
public delegate object? LuaCallback(string handler, object?[] param);
