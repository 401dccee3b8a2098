namespace kq.city;

/// <summary>Where a cell lies with respect to the area that a level has opened.</summary>
public enum OpenState
{
    Closed = 0,
    Inside = 1,

    /// <summary>The ring that this very level opened.</summary>
    OuterRing = 2,
}
