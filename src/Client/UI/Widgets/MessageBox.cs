public static class MessageBox
{
    /// <summary>A dialog with one button.</summary>
    public static object? ShowOK(string info, Action<object?>? okEvent, object? param, Action<object?>? cancelEvent) { NotBuilt.Log(); return null; }

    /// <summary>A floating tip.</summary>
    public static void ShowLableTips(string str) => NotBuilt.Log();
}
