using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

public static unsafe partial class Device
{
    static string ownClipboard = "";
    static Action<string?>? choosing;

    /// <summary>The text of the system's clipboard; without a window the program keeps a clipboard of its own.</summary>
    public static string Clipboard
    {
        get => GameWindow.IsOpen ? SDL_GetClipboardText() ?? "" : ownClipboard;
        set
        {
            ownClipboard = value;
            if (GameWindow.IsOpen && !SDL_SetClipboardText(value))
                Log.Warning("The clipboard cannot be written: " + SDL_GetError());
        }
    }

    /// <summary>Opens a web address, or a folder of this computer, in the program that the system has for it.</summary>
    public static bool OpenUrl(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || address.Scheme is not ("http" or "https" or "file"))
            return false;
        bool opened = SDL_OpenURL(address.AbsoluteUri);
        if (!opened)
            Log.Warning($"{url} cannot be opened: {SDL_GetError()}");
        return opened;
    }

    /// <summary>
    /// Shows the system's file dialog. The callback gets the path, or null when the dialog was cancelled or is not available.
    /// </summary>
    /// <param name="patterns">The file patterns, such as "*.png".</param>
    public static void ChooseFile(string title, string[] patterns, Action<string?> chosen)
    {
        if (!GameWindow.IsOpen || choosing != null)
        {
            MainThread.Post(() => chosen(null));
            return;
        }
        choosing = chosen;
        // the dialog reads the texts until it answers, so these few bytes are never freed
        var filter = (SDL_DialogFileFilter*)NativeMemory.Alloc((nuint)sizeof(SDL_DialogFileFilter));
        filter->name = (byte*)Marshal.StringToCoTaskMemUTF8(title);
        filter->pattern = (byte*)
            Marshal.StringToCoTaskMemUTF8(patterns.Length == 0 ? "*" : string.Join(';', patterns.Select(p => p.TrimStart('*', '.'))));
        SDL_ShowOpenFileDialog(&FileChosen, 0, GameWindow.Window, filter, 1, (byte*)null, false);
    }

    /// <summary>The callback of the file dialog; may be called on any thread.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void FileChosen(nint _, byte** files, int filter)
    {
        if (files == null)
            Log.Warning("There is no file dialog: " + SDL_GetError());
        string? file = files == null ? null : Marshal.PtrToStringUTF8((nint)files[0]);
        if (file == "")
            file = null; // some dialogs answer so when they are cancelled
        MainThread.Post(() =>
        {
            var call = choosing;
            choosing = null;
            call?.Invoke(file);
        });
    }
}
