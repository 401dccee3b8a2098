using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// X11 tells of each mouse button twice, from the device and from the pointer that it moves, and SDL takes both. Mostly the echo finds
/// the button down already. But a window manager holds the pointer's events back while it looks at a click: a short click is over by
/// then, and its echo is a second click. So echoes are dropped before SDL sees them.
/// </summary>
internal sealed unsafe class X11ClickEchoes
{
    const int GenericEvent = 35;
    const int ButtonPress = 4;
    const int ButtonRelease = 5;

    /// <summary>The highest number of a real button; higher numbers are the wheel.</summary>
    const int LastButton = 3;

    /// <summary>Milliseconds by which an echo may lag behind later clicks.</summary>
    const uint LongestHold = 60_000;

    static readonly X11ClickEchoes window = new();

    // the X server's time of the latest press and release that a device reported
    uint? pressed;
    uint? released;

    /// <summary>Installs the event filter. Call after the window is open.</summary>
    public static void Install()
    {
        if (Environment.Is64BitProcess && SDL.SDL3.SDL_GetCurrentVideoDriver() == "x11")
            SDL_SetX11EventHook(&Keeps, 0);
    }

    /// <summary>Whether a button event repeats one that a device has reported. An event that only the pointer reports is no echo.</summary>
    /// <param name="time">Milliseconds of the server, which wrap around.</param>
    public bool IsEcho(bool press, bool fromDevice, uint time)
    {
        ref uint? latest = ref press ? ref pressed : ref released;
        if (!fromDevice)
            return latest - time < LongestHold;
        latest = time;
        return false;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static byte Keeps(nint userData, GenericEventHead* head)
    {
        if (head->Type != GenericEvent || head->Kind is not (ButtonPress or ButtonRelease) || head->Data == null)
            return 1;
        var e = head->Data;
        bool isEcho = e->Button <= LastButton && window.IsEcho(head->Kind == ButtonPress, e->Device == e->Source, (uint)e->Time);
        return isEcho ? (byte)0 : (byte)1;
    }

    [DllImport("SDL3")]
    static extern void SDL_SetX11EventHook(delegate* unmanaged[Cdecl]<nint, GenericEventHead*, byte> hook, nint userData);

    // The few fields of X11 events that are read, at their offsets on 64-bit systems.
    [StructLayout(LayoutKind.Explicit)]
    struct GenericEventHead
    {
        [FieldOffset(0)]
        public int Type;

        [FieldOffset(36)]
        public int Kind;

        [FieldOffset(48)]
        public ButtonEvent* Data;
    }

    [StructLayout(LayoutKind.Explicit)]
    struct ButtonEvent
    {
        [FieldOffset(40)]
        public ulong Time;

        [FieldOffset(48)]
        public int Device;

        [FieldOffset(52)]
        public int Source;

        [FieldOffset(56)]
        public int Button;
    }
}
