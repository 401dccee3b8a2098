namespace kq.city;

/// <summary>Something that a city building can shoot at.</summary>
public interface IAimTarget
{
    /// <summary>The target's model; null while it has none.</summary>
    Transform? Body { get; }
}
