using System.Net;
using System.Net.Sockets;

namespace Engine;

/// <summary>
/// Finds the addresses of servers by name. While the first name server in the system's list is off, each lookup takes seconds: so all who
/// want a name at the same time share one lookup, and its answer is kept for a minute. Thread-safe.
/// </summary>
public static class HostNames
{
    const int KeptMs = 60_000;

    /// <summary>Asks the system for the addresses of a name. Tests put a list of their own here.</summary>
    public static Func<string, Task<IPAddress[]>> AskSystem = name => Dns.GetHostAddressesAsync(name);

    static readonly Dictionary<string, Lookup> lookups = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>
    /// Returns the addresses in the system's order, at least one; throws SocketException when there is none. The lookup goes on when the
    /// caller stops waiting: who asks again finds it further on, or done.
    /// </summary>
    public static Task<IPAddress[]> Find(string name, CancellationToken stop) =>
        IPAddress.TryParse(name, out var address) ? Task.FromResult<IPAddress[]>([address]) : Share(name).WaitAsync(stop);

    /// <summary>Lets the next caller look the name up anew, since its server may have moved, or this computer.</summary>
    public static void Forget(string name)
    {
        lock (lookups)
            lookups.Remove(name);
    }

    static Task<IPAddress[]> Share(string name)
    {
        lock (lookups)
        {
            foreach (var (known, lookup) in lookups)
                if (lookup.IsOver)
                    lookups.Remove(known);
            if (!lookups.TryGetValue(name, out var running))
                lookups[name] = running = new(LookUp(name), Environment.TickCount64);
            return running.Addresses;
        }
    }

    static async Task<IPAddress[]> LookUp(string name)
    {
        var found = await AskSystem(name).ConfigureAwait(false);
        return found.Length > 0 ? found : throw new SocketException((int)SocketError.HostNotFound);
    }

    sealed record Lookup(Task<IPAddress[]> Addresses, long Begun)
    {
        public bool IsOver => Addresses.IsCompleted && (!Addresses.IsCompletedSuccessfully || Environment.TickCount64 - Begun > KeptMs);
    }
}
