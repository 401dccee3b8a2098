namespace Scripting;

/// <summary>Base of the objects that live and die by the host's word. Carries the script slot, so that a look-up costs nothing.</summary>
public abstract class HostObject
{
    /// <summary>0: unknown to scripts. -1: dead, reaches scripts as nil from now on.</summary>
    internal int LuaSlot;
}
