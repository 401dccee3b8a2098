using System.Collections;

namespace Walks;

/// <summary>Gives every event that the host sends a script listener that fails, also after a restart of the game.</summary>
static class Slips
{
    static readonly HashSet<string> met = [];

    public static void Begin() => TaskHost.Run("Slips", Watch());

    /// <summary>Puts itself before the scripts' hook of the event bus, which each run of the game sets anew.</summary>
    static IEnumerator Watch()
    {
        while (true)
        {
            if (Messenger.luaCallback != null && Messenger.luaCallback != Hear)
            {
                met.Clear();
                Messenger.luaCallback = Hear;
            }
            yield return null;
        }
    }

    static object? Hear(string name, object?[] arguments)
    {
        if (met.Add(name))
            Checks.RunLua($"LuaMessenger.AddListener('{name}', function() error('slip in {name}') end)");
        return LuaMessenger.onLuaCallback(name, arguments);
    }
}
