namespace kq.city;

/// <summary>Converts between the screen and the space of a flat map's root, through the map's own camera.</summary>
public readonly record struct MapProjection(Camera Camera, Transform Root)
{
    const float RayLength = 10_000;

    /// <summary>
    /// Finds the map point under a screen point. Returns false, with the world's origin, when the map's collider is not there.
    /// </summary>
    public bool TryPointUnder(Vector2 screen, out Vector2 point, float rayLength = RayLength)
    {
        bool isHit = Physics.Raycast(Camera.ScreenToRay(screen), out var hit, rayLength, 1 << Layers.SlgMap);
        point = Root.InverseTransformPoint(hit.Point).AsVector2();
        return isHit;
    }

    /// <summary>The point of the interface camera's world that lies over a map point, with z 0.</summary>
    public Vector3 ToInterface(Vector2 point, Camera uiCamera) =>
        uiCamera.ViewportToWorld(Camera.WorldToViewport(Root.TransformPoint(new Vector3(point, 0)))) with
        {
            Z = 0,
        };
}
