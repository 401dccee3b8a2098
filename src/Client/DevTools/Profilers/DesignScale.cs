namespace kq.res;

static class DesignScale
{
    /// <summary>
    /// Until the returned value is disposed, debug windows are drawn as on a screen of this size, fitted into the real one's middle.
    /// </summary>
    public static IDisposable Begin(Vector2 resolution)
    {
        var screen = new Vector2(Screen.Width, Screen.Height);
        float scale = Math.Min(screen.X / resolution.X, screen.Y / resolution.Y);
        return DebugGui.Scaled((screen - resolution * scale) / 2, scale);
    }
}
