using System.Numerics;
using System.Runtime.InteropServices;
using Engine;
using SDL;

namespace Walks;

/// <summary>Moves the pointer and types, by the same events that a person's hand makes in the window.</summary>
static unsafe class Hand
{
    public static void Move(Vector2 place)
    {
        var p = Screen.ToWindow(place);
        var e = new SDL_Event { motion = new() { type = SDL_EventType.SDL_EVENT_MOUSE_MOTION, x = p.X, y = p.Y } };
        SDL3.SDL_PushEvent(&e);
    }

    public static void Press(Vector2 place, bool down)
    {
        var p = Screen.ToWindow(place);
        var e = new SDL_Event
        {
            button = new() { type = down ? SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN : SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP, button = 1, down = down, clicks = 1, x = p.X, y = p.Y },
        };
        SDL3.SDL_PushEvent(&e);
    }

    /// <summary>The text must stay until the event was handled: it is a few bytes, and the walk ends soon.</summary>
    public static void Type(string text)
    {
        var e = new SDL_Event { text = new() { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = (byte*)Marshal.StringToCoTaskMemUTF8(text) } };
        SDL3.SDL_PushEvent(&e);
    }
}
