namespace Engine;

/// <summary>Drawing of a frame, with or without a window.</summary>
internal static class CameraFrame
{
    static readonly DrawList list = new();
    static readonly List<Camera> drawing = [];

    /// <summary>Cameras by depth: pre-cull, pre-render, draw, post-render. Then the canvases that lie over everything.</summary>
    public static void Draw()
    {
        GraphicsDevice.Current?.EmptyTrash();
        var device = SeenDevice;
        device?.BeginFrame();
        drawing.Clear();
        drawing.AddRange(Camera.All);
        // a capture is kept for later, so its camera draws even when the window is not seen
        foreach (var camera in drawing)
            if (!camera.IsDead && camera.IsActive)
                Run(camera, camera.HasAfterRender ? GraphicsDevice.Current : device);
        if (device is not null)
            DrawOverlay(device);
    }

    /// <summary>One camera, also while the window is not seen.</summary>
    public static void Draw(Camera camera) => Run(camera, GraphicsDevice.Current);

    /// <summary>Null while nobody can see what a frame draws.</summary>
    public static GraphicsDevice? SeenDevice => GameWindow.IsSeen ? GraphicsDevice.Current : null;

    /// <summary>Callbacks run without a device too.</summary>
    static void Run(Camera camera, GraphicsDevice? device)
    {
        Call(camera, Callback.PreCull);
        Call(camera, Callback.PreRender);
        if (device is not null)
            Draw(device, camera);
        Call(camera, Callback.PostRender);
        camera.RunAfterRender();
    }

    /// <summary>Shows the picture.</summary>
    public static void Present() => GameWindow.Present();

    public static void Reset()
    {
        Camera.ResetAll();
        RendererList.Reset();
        Light.Reset();
        LightMaps.Reset();
        Shader.ResetGlobals();
        RenderTexture.Active = null;
    }

    static void Draw(GraphicsDevice device, Camera camera)
    {
        var target = camera.Target is { IsDead: false } t ? t : null;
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

    /// <summary>Above all that was drawn, in logical pixels from the bottom left.</summary>
    public static void DrawOverScreen(GraphicsDevice device, Action<Painter> draw)
    {
        var area = device.SetTarget(null);
        device.Painter.Begin(null, Projections.Screen(Screen.Width, Screen.Height), area, false);
        draw(device.Painter);
        device.Painter.End();
    }

    static void Call(Camera camera, Callback what)
    {
        var components = camera.GameObject.Components;
        for (int i = 0; i < components.Length; i++)
            if (components[i].IsLive)
                components[i].Call(what);
    }
}
