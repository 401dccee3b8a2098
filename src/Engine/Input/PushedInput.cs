using System.Text;
using SDL;

namespace Engine;

/// <summary>
/// Input made by tests and walk-throughs. Pushed events take the path of the window's own, so hit tests, order and layout are tried too.
/// Positions are logical pixels from the bottom left; a press and its release are seen in two frames.
/// </summary>
public static unsafe class PushedInput
{
    public static void Move(Vector2 to)
    {
        var p = Screen.ToWindow(to);
        InputFrame.Handle(
            new SDL_Event
            {
                motion = new()
                {
                    type = SDL_EventType.SDL_EVENT_MOUSE_MOTION,
                    x = p.X,
                    y = p.Y,
                },
            }
        );
    }

    /// <param name="button">0 is left, 1 right, 2 middle.</param>
    public static void Button(Vector2 at, bool down, int button = 0)
    {
        var p = Screen.ToWindow(at);
        InputFrame.Handle(
            new SDL_Event
            {
                button = new()
                {
                    type = down ? SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN : SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP,
                    button = (byte)(
                        button switch
                        {
                            MouseButton.Left => SDL3.SDL_BUTTON_LEFT,
                            MouseButton.Right => SDL3.SDL_BUTTON_RIGHT,
                            _ => SDL3.SDL_BUTTON_MIDDLE,
                        }
                    ),
                    down = down,
                    x = p.X,
                    y = p.Y,
                },
            }
        );
    }

    public static void Click(Vector2 at)
    {
        Move(at);
        Button(at, true);
        Button(at, false);
    }

    /// <param name="notches">How far the wheel turns; up is positive.</param>
    public static void Scroll(float notches) =>
        InputFrame.Handle(
            new SDL_Event
            {
                wheel = new() { type = SDL_EventType.SDL_EVENT_MOUSE_WHEEL, y = notches },
            }
        );

    /// <summary>Pushes the event of a finger on a touch screen; the first finger also acts as the mouse.</summary>
    public static void Finger(int finger, Vector2 at, TouchPhase phase)
    {
        var p = Screen.ToWindowPart(at);
        InputFrame.Handle(
            new SDL_Event
            {
                tfinger = new()
                {
                    type = phase switch
                    {
                        TouchPhase.Began => SDL_EventType.SDL_EVENT_FINGER_DOWN,
                        TouchPhase.Ended => SDL_EventType.SDL_EVENT_FINGER_UP,
                        TouchPhase.Cancelled => SDL_EventType.SDL_EVENT_FINGER_CANCELED,
                        _ => SDL_EventType.SDL_EVENT_FINGER_MOTION,
                    },
                    fingerID = (SDL_FingerID)(ulong)(finger + 1),
                    x = p.X,
                    y = p.Y,
                },
            }
        );
    }

    public static void Key(Key key, bool down, bool shift = false, bool control = false)
    {
        var held = (shift ? SDL_Keymod.SDL_KMOD_LSHIFT : 0) | (control ? SDL_Keymod.SDL_KMOD_LCTRL : 0);
        InputFrame.Handle(
            new SDL_Event
            {
                key = new()
                {
                    type = down ? SDL_EventType.SDL_EVENT_KEY_DOWN : SDL_EventType.SDL_EVENT_KEY_UP,
                    scancode = (SDL_Scancode)key,
                    mod = held,
                    down = down,
                },
            }
        );
    }

    public static void Press(Key key, bool shift = false, bool control = false)
    {
        Key(key, true, shift, control);
        Key(key, false, shift, control);
    }

    /// <summary>Pushes finished text, as an input method gives it.</summary>
    public static void Type(string text)
    {
        fixed (byte* utf8 = Utf8(text))
            InputFrame.Handle(
                new SDL_Event
                {
                    text = new() { type = SDL_EventType.SDL_EVENT_TEXT_INPUT, text = utf8 },
                }
            );
    }

    /// <summary>Pushes text that an input method is still composing; "" ends the composition.</summary>
    public static void Compose(string text)
    {
        fixed (byte* utf8 = Utf8(text))
            InputFrame.Handle(
                new SDL_Event
                {
                    edit = new() { type = SDL_EventType.SDL_EVENT_TEXT_EDITING, text = utf8 },
                }
            );
    }

    /// <summary>Gives the device a gyroscope that reads this gravity from now on.</summary>
    public static void Tilt(Vector3 gravity) => Input.Gyro.Reading = gravity;

    public static void Focus(bool on) =>
        InputFrame.Handle(
            new SDL_Event
            {
                window = new() { type = on ? SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED : SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST },
            }
        );

    static byte[] Utf8(string text) => Encoding.UTF8.GetBytes(text + "\0");
}
