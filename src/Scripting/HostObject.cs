namespace Scripting;

/// <summary>Base of the objects that live and die by the host's word. Carries the script slot, so that a look-up costs nothing.</summary>
public abstract class HostObject
{
    internal int LuaSlot { get; set; }
}
