using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Maps the parts of a template to those of its copy. Generated code passes each authored value that may refer to a part through the map.
/// </summary>
public sealed class CopyMap
{
    readonly Dictionary<EngineObject, EngineObject> copies = [];

    internal CopyMap() { }

    internal void Add(EngineObject from, EngineObject to) => copies.Add(from, to);

    internal void Fill()
    {
        foreach (var (from, to) in copies)
            if (from is Component)
                ComponentRegistry.Find(from.GetType())?.Copy?.Invoke(from, to, this);
    }

    /// <summary>
    /// Returns the value for the copy: parts of the template become those of the copy, records and curves are cloned, all else is shared.
    /// </summary>
    public T Get<T>(T value)
    {
        if (!RuntimeHelpers.IsReferenceOrContainsReferences<T>())
            return value;
        switch (value)
        {
            case null or string:
                return value;
            case EngineObject e:
                return copies.TryGetValue(e, out var copy) ? (T)(object)copy : value;
            case Curve curve:
                return (T)(object)curve.Clone();
            case Array inner:
                inner = (Array)inner.Clone();
                for (int i = 0; i < inner.Length; i++)
                    inner.SetValue(Get(inner.GetValue(i)), i);
                return (T)(object)inner;
        }
        if (ComponentRegistry.Find(value.GetType()) is not { Create: { } create, Copy: { } fill })
            return value;
        var record = create();
        fill(value, record, this);
        return (T)record;
    }

    public T[]? Get<T>(T[]? values) => values == null ? null : Array.ConvertAll(values, Get);

    public List<T>? Get<T>(List<T>? values) => values?.ConvertAll(Get);

    /// <summary>Copies a signal's wired calls; listeners added by code stay with the original.</summary>
    public void Wires(SignalBase from, SignalBase to)
    {
        foreach (var wire in from.Wires)
            to.Wire(Get(wire.Target), wire.Method, wire.Fixed, Get(wire.Argument));
    }
}
