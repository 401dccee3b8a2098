/*
 * Keeps one combined delegate per event name, so that senders need to know only the name.
 * Subscribing and removing check the handler's delegate type against the stored one. Broadcast and
 * RequireValue offer the event to luaCallback first and turn to the table only when it returns
 * null. LuaBroadcast goes from the scripts straight to the table, so a script's event is not
 * handed back to the hook. A wrong signature is logged when broadcasting, but throws when
 * subscribing, removing or asking for a value.
 */
using System.Globalization;

/// <summary>
/// The process-wide event bus: handlers by event name, in the order of their latest subscription. The first handler of a name
/// fixes its signature until the last one is gone. Main thread only.
/// </summary>
public static class Messenger
{
    /// <summary>
    /// An entry is null only while Add runs: Remove deletes a name together with its last handler.
    /// </summary>
    static readonly Dictionary<string, Delegate?> eventTable = [];
    /// <summary>
    /// Cleanup keeps the handlers of the names listed here.
    /// </summary>
    static readonly List<string> permanentMessages = [];

    /// <summary>The hook for script listeners; the script host sets it while scripts listen.</summary>
    public static LuaCallback? luaCallback;

    public static void AddListener(string eventType, Callback handler) => Add(eventType, handler);

    public static void AddListener<T>(string eventType, Callback<T> handler) => Add(eventType, handler);

    public static void AddListener<T, U>(string eventType, Callback<T, U> handler) => Add(eventType, handler);

    public static void AddListener<T, U, V>(string eventType, Callback<T, U, V> handler) => Add(eventType, handler);

    public static void AddReturnListener(string eventType, CallbackReturn handler) => Add(eventType, handler);

    public static void AddReturnListener<T>(string eventType, CallbackReturn<T> handler) => Add(eventType, handler);

    public static void RemoveListener(string eventType, Callback handler) => Remove(eventType, handler);

    public static void RemoveListener<T>(string eventType, Callback<T> handler) => Remove(eventType, handler);

    public static void RemoveListener<T, U>(string eventType, Callback<T, U> handler) => Remove(eventType, handler);

    public static void RemoveListener<T, U, V>(string eventType, Callback<T, U, V> handler) => Remove(eventType, handler);

    /// <summary>
    /// Offers an event to the scripts and then, unless they answer it, to the compiled handlers. No failure reaches the sender or the
    /// handlers behind: each is logged.
    /// </summary>
    public static void Broadcast(string eventType)
    {
        // The hook comes first, so a signature mismatch is logged only for events that the scripts
        // left unanswered.
        if (luaCallback?.Invoke(eventType, []) != null || !Find(eventType, out Callback? list))
            return;
        // Delegates are immutable, so this walks the list as it stood when the event was sent: a
        // handler added meanwhile waits for the next broadcast, and one removed meanwhile is still
        // called.
        foreach (var handler in Delegate.EnumerateInvocationList(list))
        {
            try
            {
                handler();
            }
            catch (Exception e)
            {
                LogFailure(eventType, e);
            }
        }
    }

    /// <summary>
    /// T is the argument's compile-time type unless the caller names it: sending 5 looks for
    /// handlers of int, and if those stored take long, none is called and the mismatch is logged.
    /// </summary>
    public static void Broadcast<T>(string eventType, T arg1)
    {
        if (luaCallback?.Invoke(eventType, [arg1]) != null || !Find(eventType, out Callback<T>? list))
            return;
        foreach (var handler in Delegate.EnumerateInvocationList(list))
        {
            try
            {
                handler(arg1);
            }
            catch (Exception e)
            {
                LogFailure(eventType, e);
            }
        }
    }

    public static void Broadcast<T, U>(string eventType, T arg1, U arg2)
    {
        if (luaCallback?.Invoke(eventType, [arg1, arg2]) != null || !Find(eventType, out Callback<T, U>? list))
            return;
        foreach (var handler in Delegate.EnumerateInvocationList(list))
        {
            try
            {
                handler(arg1, arg2);
            }
            catch (Exception e)
            {
                LogFailure(eventType, e);
            }
        }
    }

    public static void Broadcast<T, U, V>(string eventType, T arg1, U arg2, V arg3)
    {
        if (luaCallback?.Invoke(eventType, [arg1, arg2, arg3]) != null || !Find(eventType, out Callback<T, U, V>? list))
            return;
        foreach (var handler in Delegate.EnumerateInvocationList(list))
        {
            try
            {
                handler(arg1, arg2, arg3);
            }
            catch (Exception e)
            {
                LogFailure(eventType, e);
            }
        }
    }

    /// <summary>Asks the value-returning handlers; the last one's answer counts, and failures reach the caller.</summary>
    public static object? RequireValue(string eventType)
    {
        if (luaCallback?.Invoke(eventType, []) is { } answer)
            return answer;
        // Invoking the combined delegate runs the handlers in order, and one that throws stops
        // those behind it. Without handlers the result is null, just like a handler's own null
        // answer.
        return FindReturning<CallbackReturn>(eventType)?.Invoke();
    }

    public static object? RequireValue<T>(string eventType, T arg1)
    {
        if (luaCallback?.Invoke(eventType, [arg1]) is { } answer)
            return answer;
        return FindReturning<CallbackReturn<T>>(eventType)?.Invoke(arg1);
    }

    /// <summary>Broadcasts an event that comes from the scripts, to the compiled handlers only.</summary>
    public static void LuaBroadcast(string eventType, object?[] args)
    {
        if (!eventTable.TryGetValue(eventType, out var list))
            return;
        // The arguments are converted once, before any handler runs, so a wrong count is logged
        // once and no handler is called.
        try
        {
            args = Fit(args, ArgumentTypes(eventType));
        }
        catch (Exception e)
        {
            LogFailure(eventType, e);
            return;
        }
        foreach (var handler in list!.GetInvocationList())
        {
            try
            {
                handler.DynamicInvoke(args);
            }
            catch (Exception e)
            {
                // DynamicInvoke wraps what a handler throws, so the inner exception is logged as
                // the real cause.
                LogFailure(eventType, e is System.Reflection.TargetInvocationException { InnerException: { } inner } ? inner : e);
            }
        }
    }

    /// <summary>Returns the parameter types of an event's compiled handlers; empty without handlers.</summary>
    public static Type[] ArgumentTypes(string eventType) => eventTable.GetValueOrDefault(eventType)?.GetType().GenericTypeArguments ?? [];

    /// <summary>Drops every subscription, for a restart of the client.</summary>
    public static void Cleanup()
    {
        foreach (string name in eventTable.Keys.Where(n => !permanentMessages.Contains(n)).ToList())
            eventTable.Remove(name);
    }

    public class ListenerException(string message) : Exception(message);

    public class BroadcastException(string message) : Exception(message);

    static void Add(string eventType, Delegate handler)
    {
        OnListenerAdding(eventType, handler);
        // Removing the handler first keeps it to one call per event and moves it to the end: with
        // A and B stored, adding A again gives B, A.
        eventTable[eventType] = Delegate.Combine(Delegate.Remove(eventTable[eventType], handler), handler);
    }

    static void OnListenerAdding(string eventType, Delegate handler)
    {
        // Add reads the entry by index, which throws for a missing name, so a new name first gets
        // a null entry.
        eventTable.TryAdd(eventType, null);
        var list = eventTable[eventType];
        if (list != null && list.GetType() != handler.GetType())
            throw new ListenerException(
                $"Attempting to add listener with inconsistent signature for event type {eventType}. Current listeners have type {list.GetType().Name} and listener being added has type {handler.GetType().Name}"
            );
    }

    static void Remove(string eventType, Delegate handler)
    {
        if (!eventTable.TryGetValue(eventType, out var list))
            return;
        OnListenerRemoving(eventType, list, handler);
        // A handler that is not on the list leaves it unchanged. Null means that the last one has
        // gone; deleting the name lets the next subscriber bring another signature.
        list = Delegate.Remove(list, handler);
        if (list == null)
            eventTable.Remove(eventType);
        else
            eventTable[eventType] = list;
    }

    static void OnListenerRemoving(string eventType, Delegate? list, Delegate handler)
    {
        if (list == null)
            throw new ListenerException($"Attempting to remove listener with for event type \"{eventType}\" but current listener is null.");
        if (list.GetType() != handler.GetType())
            throw new ListenerException(
                $"Attempting to remove listener with inconsistent signature for event type {eventType}. Current listeners have type {list.GetType().Name} and listener being removed has type {handler.GetType().Name}"
            );
    }

    /// <summary>
    /// Returns false silently without handlers, but logs an error when the stored delegate type is
    /// not D.
    /// </summary>
    static bool Find<D>(string eventType, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out D? list)
        where D : Delegate
    {
        list = null;
        if (!eventTable.TryGetValue(eventType, out var found))
            return false;
        list = found as D;
        if (list == null)
            LoggerHelper.Error("Signature error:" + eventType, true);
        return list != null;
    }

    /// <summary>
    /// Returns null without handlers, but throws on another delegate type, because the caller waits
    /// for an answer.
    /// </summary>
    static D? FindReturning<D>(string eventType)
        where D : Delegate
    {
        if (!eventTable.TryGetValue(eventType, out var found))
            return null;
        return found as D ?? throw CreateBroadcastSignatureException(eventType);
    }

    static BroadcastException CreateBroadcastSignatureException(string eventType) =>
        new($"Broadcasting message \"{eventType}\" but listeners have a different signature than the broadcaster.");

    /// <summary>Converts numeric arguments to the handlers' parameter types: scripts have only one kind of number.</summary>
    static object?[] Fit(object?[] args, Type[] wanted)
    {
        // Checked first, because surplus arguments would index past the end of the wanted types
        // below.
        if (wanted.Length != args.Length)
            throw new ArgumentException($"{args.Length} arguments, but the event has {wanted.Length}");
        // Convert.ChangeType rounds halves to the even neighbour: for an int parameter 2.5 becomes
        // 2 and 3.5 becomes 4. A value out of range throws, which LuaBroadcast logs. Enums are not
        // primitive, so a number meant for one passes unconverted, as do nulls and other objects.
        return
        [
            .. args.Select(
                (arg, i) =>
                    arg is double or long or ulong && (wanted[i].IsPrimitive || wanted[i] == typeof(string))
                        ? Convert.ChangeType(arg, wanted[i], CultureInfo.InvariantCulture)
                        : arg
            ),
        ];
    }

    /// <summary>
    /// While the in-game console is on, Error broadcasts the line as LOG_UPDATE and so re-enters
    /// Broadcast; the announcing flag in LoggerHelper keeps a failing LOG_UPDATE handler from
    /// looping.
    /// </summary>
    internal static void LogFailure(string eventType, Exception e) => LoggerHelper.Error($"broadcast error:{eventType}: {e}", true);
}
