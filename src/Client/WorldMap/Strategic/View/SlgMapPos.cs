/// <summary>Tells scripts where the pointer is on a picture of the map in a panel. The picture needs a collider.</summary>
[LuaVisible, Authored]
public class SlgMapPos : Component
{
    Camera? uicamera;

    /// <summary>
    /// Returns the pointer's position in the picture's own space, whatever covers it; (0, 0) when the pointer is not over it.
    /// </summary>
    public Vector2 GetPosInMap()
    {
        if (uicamera == null)
            return Vector2.Zero;
        foreach (var hit in Physics.RaycastAll(uicamera.ScreenToRay(Input.MousePosition)))
            if (hit.GameObject == GameObject)
                return Transform.InverseTransformPoint(hit.Point).AsVector2();
        return Vector2.Zero;
    }

    /// <summary>Whether a screen point lies within the picture's outline; without an outline every point does.</summary>
    public bool IsLocationValid(Vector2 screenPoint) =>
        GetComponentInChildren<PolygonCollider2D>() is not { } outline
        || (uicamera != null && outline.Contains(uicamera.ScreenToWorld(new Vector3(screenPoint, 0)).AsVector2()));

    public bool IsLocationValid(float screenX, float screenY) => IsLocationValid(new Vector2(screenX, screenY));

    protected override void OnCreated() => uicamera = GameObjectUtil.getUiCamera();
}
