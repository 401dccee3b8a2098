using System.Diagnostics.CodeAnalysis;

/// <summary>
/// The scripts' part in the event bus. Script listeners see every event first, and an answer other than nil ends the event there.
/// </summary>
[LuaVisible("LuaMessenger")]
public static class LuaMessenger
{
    static Dictionary<string, ScriptListeners> luaEventFunTable = [];

    /// <summary>Subscribes a script function and keeps its handle; a function listens once however often it is added.</summary>
    public static void AddListener(string eventType, LuaFunctionRef? handler)
    {
        if (IsMissing(eventType, handler))
            return;
        if (!luaEventFunTable.TryGetValue(eventType, out var listeners))
            luaEventFunTable[eventType] = listeners = new(eventType);
        listeners.Add(handler);
        Messenger.luaCallback ??= onLuaCallback;
    }

    /// <summary>Unsubscribes a script function. Releases the stored handle and the one that was handed over.</summary>
    public static void RemoveListener(string eventType, LuaFunctionRef? handler)
    {
        if (IsMissing(eventType, handler))
            return;
        luaEventFunTable.GetValueOrDefault(eventType)?.Remove(handler);
        handler.Dispose();
    }

    /// <summary>Broadcasts a script's event to the host's listeners only.</summary>
    public static void Broadcast(string eventType, LuaTableRef? args = null)
    {
        try
        {
            using (args)
                Messenger.LuaBroadcast(eventType, ReadArguments(args, Messenger.ArgumentTypes(eventType)));
        }
        catch (Exception e)
        {
            LoggerHelper.Error($"Broadcast eventType:{eventType} error:{e.Message}", true);
        }
    }

    public static void Cleanup()
    {
        foreach (var listeners in luaEventFunTable.Values)
            listeners.Clear();
        luaEventFunTable = [];
        Messenger.luaCallback = null;
    }

    /// <summary>
    /// Calls the script listeners of an event. Returns the first result of the last listener that returned any. A failing listener stops
    /// neither the others nor the sender.
    /// </summary>
    [LuaHidden]
    public static object? onLuaCallback(string eventType, object?[] args) => luaEventFunTable.GetValueOrDefault(eventType)?.Call(args);

    /// <summary>
    /// Reads an event's arguments from a table. A table cannot show a trailing nil, nor tell bytes from text: the listener's parameters
    /// decide both.
    /// </summary>
    static object?[] ReadArguments(LuaTableRef? table, Type[] wanted)
    {
        int count = table?.Length ?? 0;
        while (count < wanted.Length && (!wanted[count].IsValueType || table?.Get(count + 1) != null))
            count++;
        var args = new object?[count];
        for (int i = 0; i < count; i++)
        {
            // a flag may come as 0, which is true as an argument of a method
            var type = i < wanted.Length && wanted[i] != typeof(bool) ? wanted[i] : typeof(object);
            args[i] = table?.Get(i + 1, type);
        }
        return args;
    }

    static bool IsMissing(string eventType, [NotNullWhen(false)] LuaFunctionRef? handler)
    {
        if (handler is { IsSet: true })
            return false;
        LoggerHelper.Error("handler is null,eventType:" + eventType, true);
        return true;
    }
}
