namespace Engine;

/// <summary>Plain windows for developers, drawn above everything. Call from <see cref="Component.OnGUI"/> only.</summary>
public static class DebugGui
{
    public static bool Available => throw new NotImplementedException();
    /// <summary>Returns the rectangle after the user moved it.</summary>
    public static Rect Window(int id, Rect rect, string title, Action body) => throw new NotImplementedException();
    public static void BringToFront(int id) => throw new NotImplementedException();
    /// <summary>Offset and uniform scale until the returned value is disposed.</summary>
    public static IDisposable Scaled(Vector2 offset, float scale) => throw new NotImplementedException();
    public static IDisposable Colored(Color color) => throw new NotImplementedException();
    public static IDisposable Horizontal() => throw new NotImplementedException();
    public static IDisposable Vertical() => throw new NotImplementedException();
    public static IDisposable Area(Rect rect) => throw new NotImplementedException();
    public static Vector2 ScrollView(Vector2 position, float width, float height, Action body) => throw new NotImplementedException();
    public static void Space(float pixels) => throw new NotImplementedException();
    public static void Label(string text, Color? color = null, int size = 18) => throw new NotImplementedException();
    public static bool Button(string text, float width = 0, float height = 0) => throw new NotImplementedException();
    public static bool Toggle(bool on, string text) => throw new NotImplementedException();
    public static string TextField(string text, float width = 0) => throw new NotImplementedException();
}
