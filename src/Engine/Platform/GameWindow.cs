using System.Diagnostics;
using System.Runtime.InteropServices;
using System.Text.RegularExpressions;
using SDL;
using Silk.NET.OpenGL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Window, frame loop and end of the program.</summary>
public static unsafe class GameWindow
{
    /// <summary>The longest frame that the game is told of: after a stall nothing jumps.</summary>
    const float LongestFrame = 1 / 3f;

    /// <summary>The smallest window size; below it the game's texts cannot be read.</summary>
    const int SmallestWidth = 640;
    const int SmallestHeight = 360;

    const SDL_WindowFlags Unseen =
        SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_OCCLUDED;

    static SDL_Window* window;
    static SDL_GLContextState* context;
    static GL? gl;
    static GraphicsDevice? device;
    static bool closeAsked;
    static string? lastWords;

    public static bool IsOpen => window != null;
    internal static SDL_Window* Window => window;

    /// <summary>Whether the window is hidden, covered or minimised. Frames go on then, and draw nothing.</summary>
    internal static bool IsHidden => IsOpen && (SDL_GetWindowFlags(window) & Unseen) != 0;

    /// <summary>Whether the window draws without a display, so that nobody sees it.</summary>
    public static bool IsOffscreen => IsOpen && SDL_GetCurrentVideoDriver() == "offscreen";

    /// <summary>
    /// Tells why the program cannot go on, in the system's message box where there is a display, and ends the program with code 1.
    /// </summary>
    public static void EndWithMessage(string text)
    {
        if (IsOpen && !IsOffscreen)
            ShowMessageBox(SDL_GetWindowTitle(window) ?? "", text);
        lastWords = text;
        World.Quit();
    }

    /// <summary>
    /// Opens the window, calls <paramref name="start"/>, then runs frames until the program is to end. Returns the exit code.
    /// </summary>
    public static int Run(GameOptions options, Action start) =>
        Run(
            options,
            () =>
            {
                Time.UseRealClock();
                start();
            },
            RunFrames
        );

    /// <summary>Opens the window and runs the caller's own frame loop. Returns the exit code.</summary>
    internal static int Run(GameOptions options, Action start, Action runFrames)
    {
        if (Open(options) is { } fault)
        {
            Log.Error(fault); // first: the box itself may fail where libraries are missing
            // who starts the game by its icon sees no console
            if (!options.Offscreen && NativeLibraries.CheckWindow() == null)
                ShowMessageBox(options.Title, fault);
            return 1;
        }
        World.Reset();
        lastWords = null;
        using var terminate = EndOn(PosixSignal.SIGTERM);
        using var interrupt = EndOn(PosixSignal.SIGINT);
        try
        {
            start();
            runFrames();
        }
        finally
        {
            World.TellQuit();
            Prefs.Save();
            Close();
        }
        if (lastWords == null)
            return 0;
        Log.WriteRaw(lastWords);
        return 1;
    }

    /// <summary>Opens the window. Returns null on success, else the reason why there is no window.</summary>
    internal static string? Open(GameOptions options)
    {
        if (IsOpen)
            Close();
        if ((NativeLibraries.CheckWindow() ?? NativeLibraries.CheckText() ?? NativeLibraries.CheckSecurity()) is { } missing)
            return missing;
        if (options.Offscreen)
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "offscreen");
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            string help = options.Offscreen ? "" : $"{NativeLibraries.NameMissingForX11()}. The option --offscreen draws without one";
            return $"No display can be used: {SDL_GetError()}{help}";
        }

        // graphics cards smooth edges almost for free; a software renderer, as used offscreen, would draw everything four times
        string? fault = OpenWindow(options, options.Offscreen ? 0 : 4);
        if (!options.Offscreen && (fault != null || IsSoftware))
        {
            CloseWindow();
            fault = OpenWindow(options, 0);
        }
        if (fault != null)
        {
            Close();
            return fault;
        }
        SDL_SetWindowMinimumSize(window, Math.Min(SmallestWidth, options.Width), Math.Min(SmallestHeight, options.Height));
        if (options.Icon is { } icon)
            SetIcon(icon);
        X11ClickEchoes.Install();
        SDL_GL_SetSwapInterval(0);
        device = new GraphicsDevice(gl!);
        var (width, height, density) = Measure();
        Screen.Start(width, height, density);
        return null;
    }

    /// <summary>
    /// Lets a signal, as from logging out or shutting down, end the program like any other quit: settings are saved, and the connection is
    /// closed. A second signal ends a program at once that no longer runs frames.
    /// </summary>
    static PosixSignalRegistration EndOn(PosixSignal kind) =>
        PosixSignalRegistration.Create(
            kind,
            signal =>
            {
                signal.Cancel = !World.QuitRequested;
                World.Quit();
            }
        );

    static void ShowMessageBox(string title, string text) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, BreakLongLines(text), window);

    /// <summary>Wraps a text at 80 characters: the plain message box of X11 grows with its longest line, also beyond the screen.</summary>
    static string BreakLongLines(string text) => Regex.Replace(text, "(?=.{81})(.{1,80} |.{80})", "$1\n");

    static bool IsSoftware => GraphicsDevice.NamesSoftware(gl!.GetStringS(StringName.Renderer) ?? "");

    static string? OpenWindow(GameOptions options, int samples)
    {
        SDL_GL_ResetAttributes();
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 24);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_MULTISAMPLEBUFFERS, samples > 0 ? 1 : 0);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_MULTISAMPLESAMPLES, samples);
        const SDL_WindowFlags flags =
            SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        window = SDL_CreateWindow(options.Title, options.Width, options.Height, flags);
        if (window == null)
            return $"The window cannot be opened: {SDL_GetError()}";
        context = SDL_GL_CreateContext(window);
        if (context == null)
            return $"The graphics card offers no OpenGL 3.3: {SDL_GetError()}";
        gl = GL.GetApi(name => SDL_GL_GetProcAddress(name));
        return null;
    }

    static void SetIcon(byte[] file)
    {
        if (Texture2D.Decode(file, "icon") is not { } icon)
            return;
        byte[] rows = icon.GetPixels(0, 0, icon.Width, icon.Height);
        Texture2D.Flip(rows, icon.Width * 4, icon.Height);
        fixed (byte* pixels = rows)
        {
            var surface = SDL_CreateSurfaceFrom(
                icon.Width,
                icon.Height,
                SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888,
                (nint)pixels,
                icon.Width * 4
            );
            SDL_SetWindowIcon(window, surface);
            SDL_DestroySurface(surface);
        }
    }

    static void CloseWindow()
    {
        if (context != null)
            SDL_GL_DestroyContext(context);
        if (window != null)
            SDL_DestroyWindow(window);
        context = null;
        window = null;
        gl = null;
    }

    internal static void Close()
    {
        device?.Dispose();
        device = null;
        CloseWindow();
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    internal static void Present()
    {
        if (window == null || IsHidden)
            return;
        long began = Stopwatch.GetTimestamp();
        SDL_GL_SwapWindow(window);
        device!.CountDriver(began);
    }

    static void RunFrames()
    {
        long last = Stopwatch.GetTimestamp();
        ulong next = SDL_GetTicksNS();
        while (!World.QuitRequested)
        {
            TakeEvents();
            if (closeAsked && World.AskQuit())
                return;
            closeAsked = false;

            long now = Stopwatch.GetTimestamp();
            float real = (float)Stopwatch.GetElapsedTime(last, now).TotalSeconds;
            last = now;
            World.Step(Math.Min(real, LongestFrame), real);

            ulong frame = 1_000_000_000ul / (ulong)Math.Clamp(Screen.TargetFrameRate, 1, 1000);
            next = Math.Max(next + frame, SDL_GetTicksNS()); // a late frame shifts those after it
            WaitUntil(next);
        }
    }

    /// <summary>Waits for the deadline and takes events meanwhile, so that their order and time stay right.</summary>
    static void WaitUntil(ulong deadline)
    {
        while (true)
        {
            ulong now = SDL_GetTicksNS();
            if (now >= deadline)
                return;
            int milliseconds = (int)((deadline - now) / 1_000_000);
            SDL_Event e;
            if (milliseconds < 2)
            {
                SDL_DelayPrecise(deadline - now);
                return;
            }
            if (SDL_WaitEventTimeout(&e, milliseconds - 1))
                Handle(e);
        }
    }

    internal static void TakeEvents()
    {
        SDL_Event e;
        while (SDL_PollEvent(&e))
            Handle(e);
    }

    static void Handle(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                closeAsked = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                var (width, height, density) = Measure();
                Screen.Resize(width, height, density);
                break;
        }
        InputFrame.Handle(e);
    }

    static (int Width, int Height, float Density) Measure()
    {
        int width;
        int height;
        int units;
        SDL_GetWindowSizeInPixels(window, &width, &height);
        SDL_GetWindowSize(window, &units, null);
        return (width, height, units > 0 ? width / (float)units : 1);
    }
}
