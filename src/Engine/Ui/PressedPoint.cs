namespace Engine;

/// <summary>The point of an object that a pointer came down on. It moves with the object.</summary>
readonly struct PressedPoint(HitResult hit, Vector2 screen)
{
    readonly GameObject? target = hit.GameObject;
    readonly Camera? camera = hit.Camera;
    readonly Vector3 point = hit.GameObject is { } pressed ? pressed.Transform.InverseTransformPoint(hit.WorldPosition) : default;

    readonly int switches = hit.GameObject?.Switches ?? 0;

    /// <summary>
    /// Returns how far the point has moved on the screen since the press; zero when the object was hidden in between, since a list may show
    /// another entry with it now.
    /// </summary>
    public Vector2 Way()
    {
        if (target == null || target.Switches != switches || camera is { IsDestroyed: true })
            return default;
        var world = target.Transform.TransformPoint(point);
        var now = camera is null ? world : camera.WorldToScreen(world);
        return new Vector2(now.X, now.Y) - screen;
    }
}
