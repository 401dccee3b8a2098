/// <summary>
/// Takes calls for dialogs, floating tips and error codes, but the methods here only call
/// NotBuilt.Log: the dialog methods return null, and the actions passed to them are not invoked.
/// </summary>
public static class MessageBox
{
    /// <summary>A dialog with one button.</summary>
    public static object? ShowOK(string info, Action<object?>? okEvent, object? param, Action<object?>? cancelEvent) { NotBuilt.Log(); return null; }
    public static object? ShowOKCancel(string info, Action<object?>? okEvent, object? param, Action<object?>? cancelEvent) { NotBuilt.Log(); return null; }
    public static void Close() => NotBuilt.Log();

    /// <summary>A floating tip.</summary>
    public static void ShowLableTips(string str) => NotBuilt.Log();

    public static void initErrorCode(Text? label) => NotBuilt.Log();
    public static void showErrorCode(string text) => NotBuilt.Log();
}
