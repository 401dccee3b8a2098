namespace kq.city;

/// <summary>A map that gets its pointer events from a <see cref="BuildMapDragger"/>. Positions are screen points with z 0.</summary>
[LuaHandle]
public interface IMapPointerReceiver
{
    void OnPointerDragBegin(Vector3 position);

    void OnPointerDrag(Vector3 position);

    void OnPointerDragEnd(Vector3 position);

    /// <param name="hits">All that lies under the pointer, topmost first.</param>
    void OnPointerClick(Vector3 position, List<HitResult> hits);
}
