using FIGHT2;

namespace kq.siege;

/// <summary>
/// What soldiers, buildings and machines share: the scripts' id, the record, and the calls to the unit's script table. A function that the
/// table lacks is skipped. A script may do anything in a callback, also remove the unit; its failure reaches the caller. Main thread.
/// </summary>
public abstract class SiegeUnit
{
    public int id;

    F2UnitInfo? _unitInfo;

    public int ID
    {
        get => id;
        set => id = value;
    }

    /// <summary>The unit's record; null once the unit is disposed. The script table of a replaced record is released.</summary>
    public F2UnitInfo? unitInfo
    {
        get => _unitInfo;
        set
        {
            if (_unitInfo is { lua: { } held } former && former != value)
            {
                // a new record with the same script table takes over the old handle, which a queued call may still use
                if (value != null && held.Equals(value.lua))
                    Held.Replace(ref value.lua, held);
                else
                    held.Dispose();
                former.lua = null;
            }
            _unitInfo = value;
        }
    }

    /// <summary>The unit's model; null while it has none.</summary>
    public abstract Transform? Body { get; }

    internal bool HasScript => _unitInfo?.lua != null;

    /// <summary>Gives up the model and the script table. May be repeated.</summary>
    public abstract void Dispose();

    internal bool Begin(string function, out LuaCall call)
    {
        call = default;
        return _unitInfo?.lua is { } table && table.Begin(function, out call);
    }

    internal void Tell(string function)
    {
        if (Begin(function, out var call))
            call.Run();
    }

    internal void Tell<A>(string function, A a)
    {
        if (!Begin(function, out var call))
            return;
        call.Add(a);
        call.Run();
    }

    internal void Tell<A, B>(string function, A a, B b)
    {
        if (!Begin(function, out var call))
            return;
        call.Add(a);
        call.Add(b);
        call.Run();
    }

    internal void Tell<A, B, C>(string function, A a, B b, C c)
    {
        if (!Begin(function, out var call))
            return;
        call.Add(a);
        call.Add(b);
        call.Add(c);
        call.Run();
    }

    /// <summary>Hands the script a model that has arrived. A failure is only logged: the unit must not stay half set up.</summary>
    internal void HandOver(string function, Transform model)
    {
        try
        {
            Tell(function, model);
        }
        catch (LuaException e)
        {
            LoggerHelper.Error($"call method error:{function} of unit {id}: {e}");
        }
    }
}
