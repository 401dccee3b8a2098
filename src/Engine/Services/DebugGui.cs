using ImGuiNET;

namespace Engine;

/// <summary>
/// Plain windows for developers, drawn above everything. Call from <see cref="Component.OnGUI"/> only. Positions are logical pixels from
/// the top left. Clicks on a window do not reach the game beneath.
/// </summary>
public static class DebugGui
{
    static readonly Dictionary<int, Rect> windows = [];
    static readonly Stack<Group> groups = new();
    static readonly Stack<(Vector2 Offset, float Scale)> scales = new([(default, 1)]);
    static readonly Scope endGroup = new(EndGroup);
    static readonly Scope endArea = new(EndArea);
    static readonly Scope endColor = new(static () => ImGui.PopStyleColor());
    static readonly Scope endScale = new(static () => scales.Pop());
    static readonly List<Rect> covered = [];
    static int item;
    static int area;

    struct Group
    {
        public bool Horizontal;
        public bool Started;
    }

    /// <summary>Whether the GUI library could be loaded. Without the library nothing is shown, and no control reports input.</summary>
    public static bool Available => GuiFrame.Available;

    /// <summary>How often the mouse was pressed in a row, in the frame of the press; else 0.</summary>
    public static int ClickCount => InputFrame.Clicks;

    /// <summary>Like <see cref="Input.MouseHeld"/>, but also when a window has taken the press.</summary>
    public static bool MouseHeld(int button) => Input.MouseHeld(button) || GuiFrame.Holds(button);

    /// <summary>Shows a window and returns its rectangle, which the user may have moved.</summary>
    /// <param name="pinned">Whether the window cannot be moved, has no scrollbar and stays behind the other windows.</param>
    public static Rect Window(int id, Rect rect, string title, Action body, bool pinned = false)
    {
        if (!GuiFrame.Ready(title))
            return rect;
        var (offset, scale) = scales.Peek();
        bool moved = !windows.TryGetValue(id, out var last) || last != rect;
        if (moved)
            ImGui.SetNextWindowPos(offset + rect.Position * scale);
        ImGui.SetNextWindowSize(rect.Size * scale);
        int outer = item;
        item = 0;
        var flags = ImGuiWindowFlags.NoResize | ImGuiWindowFlags.NoSavedSettings | ImGuiWindowFlags.NoCollapse;
        if (pinned)
            flags |= ImGuiWindowFlags.NoMove | ImGuiWindowFlags.NoScrollbar | ImGuiWindowFlags.NoBringToFrontOnFocus;
        if (ImGui.Begin($"{title}###{id}", flags))
            Body(body);
        rect = rect with { X = (ImGui.GetWindowPos().X - offset.X) / scale, Y = (ImGui.GetWindowPos().Y - offset.Y) / scale };
        Cover(offset + rect.Position * scale, rect.Size * scale);
        ImGui.End();
        item = outer;
        return windows[id] = rect;
    }

    public static void BringToFront(int id)
    {
        if (GuiFrame.Ready(""))
            ImGui.SetWindowFocus($"###{id}");
    }

    /// <summary>Applies an offset and a uniform scale until the returned value is disposed.</summary>
    public static IDisposable Scaled(Vector2 offset, float scale)
    {
        var (around, by) = scales.Peek();
        scales.Push((around + offset * by, by * Math.Max(0.01f, scale)));
        return endScale;
    }

    public static IDisposable Colored(Color color)
    {
        if (!GuiFrame.Ready(""))
            return Scope.Nothing;
        ImGui.PushStyleColor(ImGuiCol.Text, color.ToVector());
        return endColor;
    }

    public static IDisposable Horizontal() => BeginGroup(true);

    public static IDisposable Vertical() => BeginGroup(false);

    /// <summary>Lays controls out in a part of the screen. Without a background, clicks beside the controls go to the game.</summary>
    public static IDisposable Area(Rect rect, Color? background = null)
    {
        if (!GuiFrame.Ready(""))
            return Scope.Nothing;
        var (offset, scale) = scales.Peek();
        ImGui.SetNextWindowPos(offset + rect.Position * scale);
        ImGui.SetNextWindowSize(rect.Size * scale);
        ImGui.PushStyleColor(ImGuiCol.WindowBg, (background ?? default).ToVector());
        ImGui.Begin(
            $"area{area++}",
            ImGuiWindowFlags.NoDecoration
                | ImGuiWindowFlags.NoMove
                | ImGuiWindowFlags.NoSavedSettings
                | (background == null ? ImGuiWindowFlags.NoBackground : 0)
        );
        ImGui.PopStyleColor();
        if (background != null)
            Cover(offset + rect.Position * scale, rect.Size * scale);
        ImGui.SetWindowFontScale(scale);
        return endArea;
    }

    /// <summary>
    /// Shows a scroll view and returns the position after the user scrolled. A width or height of 0 takes the room that is left. The
    /// vertical bar is always shown; with <paramref name="bothBars"/> off, the horizontal bar appears only when it is needed.
    /// </summary>
    public static Vector2 ScrollView(
        Vector2 position,
        float width,
        float height,
        Action body,
        bool bothBars = true,
        Color? background = null
    )
    {
        if (!Next(""))
            return position;
        ImGui.PushStyleColor(ImGuiCol.ChildBg, (background ?? default).ToVector());
        ImGui.BeginChild(
            "view",
            new Vector2(width, height) * scales.Peek().Scale,
            true,
            ImGuiWindowFlags.AlwaysVerticalScrollbar
                | (bothBars ? ImGuiWindowFlags.AlwaysHorizontalScrollbar : ImGuiWindowFlags.HorizontalScrollbar)
        );
        ImGui.PopStyleColor();
        var shown = new Vector2(ImGui.GetScrollX(), ImGui.GetScrollY());
        // a position beyond the end is clamped to the end
        if (position.X != shown.X)
            ImGui.SetScrollX(Math.Max(0, position.X));
        if (position.Y != shown.Y)
            ImGui.SetScrollY(Math.Max(0, position.Y));
        int outer = item;
        Body(body);
        item = outer; // the items after the scroll view keep their ids, however many items the view had
        var wheel = ImGui.GetIO();
        bool used = ImGui.IsWindowHovered(ImGuiHoveredFlags.ChildWindows) && (wheel.MouseWheel != 0 || wheel.MouseDown[0]);
        position =
            used || position == shown
                ? shown
                : new(Math.Min(position.X, ImGui.GetScrollMaxX()), Math.Min(position.Y, ImGui.GetScrollMaxY()));
        ImGui.EndChild();
        EndControl();
        return position;
    }

    /// <summary>A scroll view for long lists: all rows are equally high, and only those in sight are asked for, by their index.</summary>
    public static Vector2 ScrollList(Vector2 position, float width, float height, int count, float rowHeight, Action<int> row)
    {
        return ScrollView(position, width, height, DrawRowsInSight);

        void DrawRowsInSight()
        {
            float step = rowHeight * scales.Peek().Scale;
            float top = ImGui.GetCursorPosY();
            int first = Math.Max(0, (int)((ImGui.GetScrollY() - top) / step));
            int end = Math.Min(count, first + (int)(ImGui.GetWindowHeight() / step) + 2);
            for (int i = first; i < end; i++)
            {
                ImGui.SetCursorPosY(top + i * step);
                row(i);
            }
            ImGui.SetCursorPosY(top + count * step);
            ImGui.Dummy(default);
        }
    }

    public static void Space(float pixels)
    {
        if (!Next(""))
            return;
        ImGui.Dummy(new(pixels * scales.Peek().Scale));
        ImGui.PopID();
    }

    /// <param name="width">The width of a column: shorter texts leave the rest free.</param>
    public static void Label(string text, Color? color = null, int size = GuiFrame.FontSize, float width = 0)
    {
        if (!Next(text))
            return;
        ImGui.SetWindowFontScale(scales.Peek().Scale * size / GuiFrame.FontSize);
        if (color is { } c)
            ImGui.PushStyleColor(ImGuiCol.Text, c.ToVector());
        ImGui.TextUnformatted(text);
        if (color != null)
            ImGui.PopStyleColor();
        float rest = width * scales.Peek().Scale - ImGui.GetItemRectSize().X;
        if (rest > 0)
        {
            ImGui.SameLine(0, 0);
            ImGui.Dummy(new(rest, 0));
        }
        ImGui.SetWindowFontScale(scales.Peek().Scale);
        ImGui.PopID();
    }

    public static bool Button(string text, float width = 0, float height = 0)
    {
        if (!Next(text))
            return false;
        bool clicked = ImGui.Button(text, new Vector2(width, height) * scales.Peek().Scale);
        EndControl();
        return clicked;
    }

    public static bool Toggle(bool on, string text)
    {
        if (!Next(text))
            return on;
        ImGui.Checkbox(text, ref on);
        EndControl();
        return on;
    }

    public static string TextField(string text, float width = 0)
    {
        if (!Next(text))
            return text;
        if (width > 0)
            ImGui.SetNextItemWidth(width * scales.Peek().Scale);
        ImGui.InputText("", ref text, (uint)text.Length * 3 + 1024);
        EndControl();
        return text;
    }

    internal static void BeginFrame()
    {
        item = area = 0;
        covered.Clear();
    }

    /// <summary>Whether a window or a control covered the position in the last frame.</summary>
    internal static bool Covers(Vector2 place)
    {
        foreach (var window in covered)
            if (window.Contains(place))
                return true;
        return false;
    }

    /// <summary>Runs the body of a window or scroll view, and closes the groups and scales that a failed body leaves open.</summary>
    static void Body(Action body)
    {
        int depth = groups.Count;
        int scaled = scales.Count;
        ImGui.SetWindowFontScale(scales.Peek().Scale);
        groups.Push(default);
        try
        {
            body();
        }
        catch (Exception e)
        {
            Log.Exception(e, "a debug window");
        }
        while (groups.Count > depth + 1)
            EndGroup();
        groups.Pop();
        while (scales.Count > scaled)
            scales.Pop();
    }

    /// <summary>
    /// Positions the next item and gives it its number in the window as id, so that items with equal texts stay apart. Returns false when
    /// the GUI is not available.
    /// </summary>
    static bool Next(string text)
    {
        if (!GuiFrame.Ready(text))
            return false;
        if (groups.TryPop(out var group))
        {
            if (group is { Horizontal: true, Started: true })
                ImGui.SameLine();
            groups.Push(group with { Started = true });
        }
        ImGui.PushID(item++);
        return true;
    }

    /// <summary>Ends an item that takes clicks, also where no window lies behind it.</summary>
    static void EndControl()
    {
        if (ImGui.IsItemVisible())
            Cover(ImGui.GetItemRectMin(), ImGui.GetItemRectSize());
        ImGui.PopID();
    }

    static void Cover(Vector2 place, Vector2 size) => covered.Add(new(place.X, place.Y, size.X, size.Y));

    static IDisposable BeginGroup(bool horizontal)
    {
        if (!Next(""))
            return Scope.Nothing;
        ImGui.PopID();
        ImGui.BeginGroup();
        groups.Push(new() { Horizontal = horizontal });
        return endGroup;
    }

    static void EndGroup()
    {
        groups.Pop();
        ImGui.EndGroup();
    }

    static void EndArea() => ImGui.End();

    sealed class Scope(Action end) : IDisposable
    {
        public static readonly Scope Nothing = new(static () => { });

        public void Dispose() => end();
    }
}
