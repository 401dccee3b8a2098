namespace kq.city;

/// <summary>A map that gets its pointer events from a <see cref="BuildMapDragger"/>. Positions are screen points with z 0.</summary>
public interface IMapPointerReceiver
{
    void OnPointerDragBegin(Vector3 position);

    void OnPointerDrag(Vector3 position);

    void OnPointerDragEnd(Vector3 position);

    /// <param name="hits">All that lies under the pointer, topmost first.</param>
    void OnPointerClick(Vector3 position, List<HitResult> hits);
}

/// <summary>Something that a city building can shoot at.</summary>
public interface IAimTarget
{
    /// <summary>Null while it has no model.</summary>
    Transform? Body { get; }
}

/// <summary>The fight in the home city, as the city sees it. The component that runs it belongs to the siege code.</summary>
public interface ICityFight
{
    /// <summary>A city map has been loaded: scripts reach this fight from now on.</summary>
    void BecomeCurrent();

    /// <summary>The city is being torn down.</summary>
    void DestroyAllSoldiers();
}
