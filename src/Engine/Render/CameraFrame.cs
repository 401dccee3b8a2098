namespace Engine;

/// <summary>Drawing of a frame, with or without a window.</summary>
internal static class CameraFrame
{
    static readonly DrawList list = new();
    static readonly List<Camera> drawing = [];
    static bool skipping;

    /// <summary>
    /// Whether a frame is drawn only when its picture may be read: by a task that waits for the frame's end, or by a callback that waits
    /// for a camera. For runs that nobody watches. The cameras' callbacks still run in every frame.
    /// </summary>
    public static bool DrawsOnDemand { get; set; }

    public static int DrawnFrames { get; private set; }

    /// <summary>
    /// Whether drawing waits for pictures that workers still decode: what is drawn now will be kept, or the next frames may not be drawn.
    /// </summary>
    public static bool WaitsForPictures { get; private set; }

    /// <summary>The device to draw with; null without a window, and throughout a frame whose drawing is skipped.</summary>
    public static GraphicsDevice? Device => skipping ? null : GraphicsDevice.Current;

    /// <summary>Draws the cameras by depth (pre-cull, pre-render, draw, post-render), then the overlay canvases.</summary>
    public static void Draw()
    {
        GraphicsDevice.Current?.EmptyTrash();
        drawing.Clear();
        drawing.AddRange(Camera.All);
        skipping = !IsWanted();
        Device?.BeginFrame();
        if (!skipping)
            DrawnFrames++;
        foreach (var camera in drawing)
            if (!camera.IsDestroyed && camera.IsActive)
                Draw(camera);
        WaitsForPictures = DrawsOnDemand;
        if (Device is { } device)
            DrawOverlay(device);
    }

    /// <summary>Draws one camera; its callbacks run without a window too.</summary>
    /// <param name="once">The picture stays as it is, whatever the next frames bring.</param>
    public static void Draw(Camera camera, bool once = false)
    {
        camera.GameObject.Tell(Callback.PreCull);
        camera.GameObject.Tell(Callback.PreRender);
        WaitsForPictures = once || DrawsOnDemand || camera.IsAwaited;
        if (Device is { } device)
            Draw(device, camera);
        camera.GameObject.Tell(Callback.PostRender);
        camera.RunAfterRender();
    }

    /// <summary>Shows the drawn frame in the window.</summary>
    public static void Present()
    {
        if (!skipping)
            GameWindow.Present();
        skipping = false;
    }

    public static void Reset()
    {
        DrawsOnDemand = false;
        Camera.ResetAll();
        RendererList.Reset();
        Light.Reset();
        LightMaps.Reset();
        Shader.ResetGlobals();
        RenderTexture.Active = null;
    }

    /// <summary>
    /// Whether this frame has to be drawn. A capture is kept for later, so its frame is drawn even while the window is minimised.
    /// </summary>
    static bool IsWanted()
    {
        if (drawing.Exists(static camera => camera.IsAwaited))
            return true;
        return !GameWindow.IsHidden && (!DrawsOnDemand || Tasks.AnyWaitsFor(Wait.EndOfFrame));
    }

    static void Draw(GraphicsDevice device, Camera camera)
    {
        var target = camera.Target is { IsDestroyed: false } t ? t : null;
        var area = device.SetTarget(target);
        // colours of a target are multiplied by their opacity; the screen is always solid
        var c = camera.Background;
        device.Clear(area, camera.Clear, target == null ? new(c.R, c.G, c.B, 1) : new(c.R * c.A, c.G * c.A, c.B * c.A, c.A));
        list.Begin(camera);
        RendererList.Collect(list, camera);
        CanvasFrame.Collect(list);
        device.Painter.Begin(camera, camera.View * camera.Projection, area, camera.SharesDepth);
        list.Draw(device.Painter);
        device.Painter.End();
        list.Begin(null);
        camera.RunCommands(device, CameraPoint.AfterTransparent);
        camera.RunCommands(device, CameraPoint.AfterEverything);
        target?.Finish(device);
    }

    static void DrawOverlay(GraphicsDevice device)
    {
        list.Begin(null);
        CanvasFrame.Collect(list);
        if (list.Count > 0)
            DrawOverScreen(device, list.Draw);
        list.Begin(null);
    }

    /// <summary>Draws over the finished frame, in logical pixels from the bottom left.</summary>
    public static void DrawOverScreen(GraphicsDevice device, Action<Painter> draw)
    {
        var area = device.SetTarget(null);
        device.Painter.Begin(null, Projections.Screen(Screen.Width, Screen.Height), area, false);
        draw(device.Painter);
        device.Painter.End();
    }
}
