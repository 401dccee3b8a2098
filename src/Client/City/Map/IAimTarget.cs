namespace kq.city;

/// <summary>Something that a city building can shoot at.</summary>
public interface IAimTarget
{
    /// <summary>Null while it has no model.</summary>
    Transform? Body { get; }
}
