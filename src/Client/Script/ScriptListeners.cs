/// <summary>
/// The script functions that listen to one event, in the order in which they came, each once. They may come and go while they are called: a
/// new one is called last, one that has gone no more, and none is passed over.
/// </summary>
sealed class ScriptListeners(string eventType)
{
    readonly List<LuaFunctionRef?> order = []; // null where a listener has gone
    readonly Dictionary<LuaFunctionRef, int> places = [];
    int calling;

    /// <summary>Keeps the handle of a new listener, and releases that of a known one.</summary>
    public void Add(LuaFunctionRef listener)
    {
        if (places.TryAdd(listener, order.Count))
            order.Add(listener);
        else
            listener.Dispose();
    }

    /// <summary>Releases the stored handle of an equal function.</summary>
    public void Remove(LuaFunctionRef listener)
    {
        if (!places.Remove(listener, out int place))
            return;
        order[place]!.Dispose();
        order[place] = null;
        CloseGaps();
    }

    /// <summary>
    /// Calls each listener. Returns the first result of the last one that returned any. A failure is logged and counts as no result.
    /// </summary>
    public object? Call(object?[] args)
    {
        object?[]? answer = null;
        calling++;
        for (int i = 0; i < order.Count; i++)
        {
            if (order[i] is not { } listener || Call(listener, args) is not { } results)
                continue;
            Release(answer);
            answer = results;
        }
        calling--;
        CloseGaps();
        return answer?[0];
    }

    public void Clear()
    {
        foreach (var listener in places.Keys)
            listener.Dispose();
        places.Clear();
        order.Clear();
    }

    object?[]? Call(LuaFunctionRef listener, object?[] args)
    {
        try
        {
            return listener.Call(args);
        }
        catch (Exception e)
        {
            Messenger.LogFailure(eventType, e);
            return null;
        }
    }

    /// <summary>Moves the listeners together when most places are empty, but never during a call, which counts on the places.</summary>
    void CloseGaps()
    {
        if (calling > 0 || order.Count <= places.Count * 2)
            return;
        order.RemoveAll(listener => listener == null);
        for (int i = 0; i < order.Count; i++)
            places[order[i]!] = i;
    }

    static void Release(object?[]? results)
    {
        foreach (object? result in results ?? [])
            (result as LuaRef)?.Dispose();
    }
}
