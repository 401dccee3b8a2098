using System.Runtime.InteropServices;
using ImGuiNET;

namespace Engine;

/// <summary>The debug windows of a frame. Nothing is loaded or drawn until the first one is shown.</summary>
internal static unsafe class GuiFrame
{
    public const int FontSize = 18;

    /// <summary>
    /// The fewest frames between font rebuilds. A rebuild costs tens of milliseconds, so new characters are collected meanwhile.
    /// </summary>
    const int FramesBetweenFonts = 10;

    static readonly bool[] characters = new bool[char.MaxValue + 1];

    /// <summary>The mouse buttons whose press the library has been told of.</summary>
    static readonly bool[] held = new bool[MouseButton.Count];
    static bool? loaded;
    static bool drawing;
    static bool newCharacters = true;
    static int framesOfFont = FramesBetweenFonts;
    static float fontScale;
    static ushort* ranges;
    static GlyphPage? page;
    static DrawVertex[] vertices = [];

    /// <summary>Whether the last frame had debug windows.</summary>
    static bool shown;

    public static bool Available => loaded ??= Load();

    public static void Run()
    {
        drawing = false;
        World.CallGui();
        shown = drawing;
        if (!drawing)
            return;
        ImGui.Render();
        if (CameraFrame.Device is { } device)
            CameraFrame.DrawOverScreen(device, Draw);
    }

    public static void Reset()
    {
        LetGo();
        shown = drawing = false;
    }

    public static bool Holds(int button) => held[button];

    /// <summary>Releases every mouse button.</summary>
    public static void LetGo()
    {
        for (int button = 0; button < held.Length; button++)
            SetButton(button, false);
    }

    /// <summary>
    /// Notes a text's characters for the font, and returns whether the library is available. Call before each use of the library; the first
    /// call in a frame begins the library's frame.
    /// </summary>
    public static bool Ready(string text)
    {
        if (!Available)
            return false;
        foreach (char c in text)
            if (!characters[c])
                characters[c] = newCharacters = true;
        if (drawing)
            return true;
        drawing = true;
        framesOfFont++;
        if ((newCharacters && framesOfFont > FramesBetweenFonts) || fontScale != Screen.PixelScale)
            MakeFont();
        var io = ImGui.GetIO();
        io.DisplaySize = new(Screen.Width, Screen.Height);
        io.DeltaTime = Math.Max(1e-4f, Time.UnscaledDelta);
        DebugGui.BeginFrame();
        ImGui.NewFrame();
        return true;
    }

    /// <summary>Passes a pointer event to the debug windows. Returns true when the pointer is over a debug window or control.</summary>
    public static bool TakePointer(Vector2 position, int button, bool down)
    {
        position.Y = Screen.Height - position.Y;
        if (shown)
            ImGui.GetIO().AddMousePosEvent(position.X, position.Y);
        // a release counts even when the press has closed the last window
        if (button >= 0 && (shown || !down))
            SetButton(button, down);
        return shown && DebugGui.Covers(position); // the library's own answer is a frame late
    }

    public static bool TakeWheel(Vector2 position, Vector2 delta)
    {
        if (!shown)
            return false;
        ImGui.GetIO().AddMouseWheelEvent(delta.X, delta.Y);
        return DebugGui.Covers(position with { Y = Screen.Height - position.Y });
    }

    public static bool TakeKey(KeyStroke stroke, bool down)
    {
        if (!shown)
            return false;
        var io = ImGui.GetIO();
        io.AddKeyEvent(ImGuiKey.LeftCtrl, stroke.Control);
        io.AddKeyEvent(ImGuiKey.LeftShift, stroke.Shift);
        if (Named(stroke.Key) is var key and not ImGuiKey.None)
            io.AddKeyEvent(key, down);
        return io.WantCaptureKeyboard;
    }

    public static bool TakeText(string text)
    {
        if (!shown || !ImGui.GetIO().WantTextInput)
            return false;
        ImGui.GetIO().AddInputCharactersUTF8(text);
        return true;
    }

    /// <summary>Whether a text field of a debug window wants the keyboard.</summary>
    public static bool WantsText => shown && ImGui.GetIO().WantTextInput;

    static void SetButton(int button, bool down)
    {
        if (held[button] == down)
            return;
        held[button] = down;
        ImGui.GetIO().AddMouseButtonEvent(button, down);
    }

    static bool Load()
    {
        try
        {
            ImGui.CreateContext();
            ImGui.GetIO().NativePtr->IniFilename = null; // the library would write its settings into the working folder
            ImGui.GetIO().ConfigWindowsMoveFromTitleBarOnly = true;
            ImGui.GetIO().BackendFlags |= ImGuiBackendFlags.RendererHasVtxOffset;
            for (char c = ' '; c < 0x100; c++)
                characters[c] = true;
            return true;
        }
        catch (Exception e)
            when (e is DllNotFoundException or EntryPointNotFoundException or BadImageFormatException or TypeInitializationException)
        {
            Log.Warning("There are no debug windows: " + e.Message);
            return false;
        }
    }

    /// <summary>Builds the font with all characters that were asked for so far, at the screen's resolution.</summary>
    static void MakeFont()
    {
        newCharacters = false;
        framesOfFont = 0;
        fontScale = Screen.PixelScale;
        var list = new List<ushort>();
        for (int c = ' '; c <= char.MaxValue; c++)
        {
            if (!characters[c])
                continue;
            int end = c;
            while (end < char.MaxValue && characters[end + 1])
                end++;
            list.Add((ushort)c);
            list.Add((ushort)end);
            c = end;
        }
        list.Add(0);
        NativeMemory.Free(ranges);
        ranges = (ushort*)NativeMemory.Alloc((nuint)list.Count, sizeof(ushort)); // read when the atlas is built
        CollectionsMarshal.AsSpan(list).CopyTo(new(ranges, list.Count));

        var io = ImGui.GetIO();
        io.Fonts.Clear();
        if (File.Exists(Font.SystemFile))
            io.Fonts.AddFontFromFileTTF(Font.SystemFile, MathF.Round(FontSize * fontScale), null, (nint)ranges);
        else
            io.Fonts.AddFontDefault();
        io.FontGlobalScale = 1 / fontScale;
        io.Fonts.GetTexDataAsAlpha8(out byte* pixels, out int width, out int height);
        io.Fonts.SetTexID(1);
        if (page is not null)
            EngineObject.DestroyImmediate(page);
        page = new GlyphPage(width, height) { Name = "debug font" };
        page.Write(0, 0, width, height, new(pixels, width * height), width);
        io.Fonts.ClearTexData();
    }

    static void Draw(Painter painter)
    {
        var data = ImGui.GetDrawData();
        for (int i = 0; i < data.CmdListsCount; i++)
        {
            var list = data.CmdListsRange[i];
            for (int k = 0; k < list.CmdBuffer.Size; k++)
                Draw(painter, list, list.CmdBuffer[k]);
        }
    }

    static void Draw(Painter painter, ImDrawListPtr list, ImDrawCmdPtr command)
    {
        var indices = new ReadOnlySpan<ushort>((ushort*)list.IdxBuffer.Data + command.IdxOffset, (int)command.ElemCount);
        if (indices.Length == 0)
            return;
        ushort first = ushort.MaxValue;
        ushort last = 0;
        foreach (ushort index in indices)
            (first, last) = (Math.Min(first, index), Math.Max(last, index));

        int count = last - first + 1;
        if (vertices.Length < count)
            vertices = new DrawVertex[Math.Max(count, vertices.Length * 2)];
        var from = (ImDrawVert*)list.VtxBuffer.Data + command.VtxOffset + first;
        for (int i = 0; i < count; i++)
            vertices[i] = new(new(from[i].pos.X, Screen.Height - from[i].pos.Y, 0), from[i].uv, from[i].col);
        Span<ushort> own = indices.Length <= 4096 ? stackalloc ushort[indices.Length] : new ushort[indices.Length];
        for (int i = 0; i < own.Length; i++)
            own[i] = (ushort)(indices[i] - first);

        var clip = command.ClipRect;
        float top = Screen.Height - clip.Y;
        float bottom = Screen.Height - clip.W;
        painter.PushClip([new(clip.X, bottom, 0), new(clip.X, top, 0), new(clip.Z, top, 0), new(clip.Z, bottom, 0)]);
        painter.Triangles(vertices.AsSpan(0, count), own, page);
        painter.PopClip();
    }

    static ImGuiKey Named(Key key) =>
        key switch
        {
            >= Key.A and <= Key.Z => ImGuiKey.A + (key - Key.A),
            Key.Backspace => ImGuiKey.Backspace,
            Key.Delete => ImGuiKey.Delete,
            Key.Return => ImGuiKey.Enter,
            Key.Tab => ImGuiKey.Tab,
            Key.Escape => ImGuiKey.Escape,
            Key.Left => ImGuiKey.LeftArrow,
            Key.Right => ImGuiKey.RightArrow,
            Key.Up => ImGuiKey.UpArrow,
            Key.Down => ImGuiKey.DownArrow,
            Key.Home => ImGuiKey.Home,
            Key.End => ImGuiKey.End,
            Key.PageUp => ImGuiKey.PageUp,
            Key.PageDown => ImGuiKey.PageDown,
            _ => ImGuiKey.None,
        };
}
