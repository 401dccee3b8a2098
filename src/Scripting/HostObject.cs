namespace Scripting;

/// <summary>
/// Base of the objects that the host creates and destroys explicitly. Each carries its script slot, so that a look-up costs nothing.
/// </summary>
public abstract class HostObject
{
    /// <summary>
    /// The object's slot in the script host. 0: unknown to scripts. -1: destroyed; the object reaches scripts as nil from now on.
    /// </summary>
    internal int LuaSlot;
}
