/*
 * Declares the kernel32 and user32 functions that the desktop client calls, and builds one search
 * on them, which finds a window of the running process. The imports hold no state and are bound at
 * their first call, so a check of the operating system has to come before the call, as
 * WindowsStyle does it. The search passes a callback to EnumWindows and collects its result in a
 * captured local.
 */
using System.Runtime.InteropServices;

namespace WexTarlo;

/// <summary>Functions of Windows; nothing here may be called on another system.</summary>
public static class Win32API
{
    /// <summary>
    /// Returning true goes on to the next window; returning false ends the enumeration.
    /// </summary>
    public delegate bool WindowVisitor(nint window, nint parameter);

    /// <summary>
    /// The handle comes without a reference of its own, so it must not be passed to FreeLibrary,
    /// unlike one from LoadLibrary.
    /// </summary>
    [DllImport("kernel32.dll", CharSet = CharSet.Unicode)]
    public static extern nint GetModuleHandle(string name);

    [DllImport("kernel32.dll", CharSet = CharSet.Unicode)]
    public static extern nint LoadLibrary(string file);

    /// <summary>
    /// Ansi, because Windows keeps export names as byte strings and has no wide form of this
    /// function.
    /// </summary>
    [DllImport("kernel32.dll", CharSet = CharSet.Ansi)]
    public static extern nint GetProcAddress(nint module, string name);

    [DllImport("kernel32.dll")]
    public static extern bool FreeLibrary(nint module);

    [DllImport("kernel32.dll")]
    public static extern void SetLastError(uint code);

    /// <summary>
    /// Also returns false when the visitor stops the walk, so false alone does not prove an error.
    /// </summary>
    [DllImport("user32.dll", SetLastError = true)]
    public static extern bool EnumWindows(WindowVisitor visit, nint parameter);

    [DllImport("user32.dll")]
    public static extern nint GetParent(nint window);

    [DllImport("user32.dll")]
    public static extern uint GetWindowThreadProcessId(nint window, out uint process);

    [DllImport("user32.dll")]
    public static extern bool EnableWindow(nint window, bool enable);

    [DllImport("user32.dll")]
    public static extern nint SetFocus(nint window);

    [DllImport("user32.dll")]
    internal static extern nint GetForegroundWindow();

    [DllImport("user32.dll")]
    internal static extern bool ShowWindow(nint window, int command);

    [DllImport("user32.dll", CharSet = CharSet.Unicode)]
    internal static extern int GetWindowLong(nint window, int index);

    [DllImport("user32.dll", CharSet = CharSet.Unicode)]
    internal static extern int SetWindowLong(nint window, int index, int value);

    /// <summary>Returns the client's top-level window; 0 when there is none.</summary>
    public static nint GetProcessWnd()
    {
        nint found = 0;
        EnumWindows(
            (window, _) =>
            {
                GetWindowThreadProcessId(window, out uint process);
                // GetParent gives the owner for an owned popup, so demanding 0 passes over dialogs
                // that belong to another window.
                if (GetParent(window) == 0 && process == Environment.ProcessId)
                    found = window;
                // Stops at the first match, since a later one would overwrite it.
                return found == 0;
            },
            0
        );
        return found;
    }
}
