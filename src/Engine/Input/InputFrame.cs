using System.Runtime.InteropServices;
using SDL;

namespace Engine;

/// <summary>
/// Turns the window's events into the state of a frame. A frame takes at most one press or release of the mouse and of each finger, at the
/// very position where it happened; what follows waits for the next frame. So a click that is shorter than a frame is seen as a press and
/// then a release.
/// </summary>
internal static unsafe class InputFrame
{
    enum Kind
    {
        Move,
        Button,
        Wheel,
        Finger,
        Key,
        Text,
        Compose,
        Focus,
        Pause,
    }

    readonly record struct Event(
        Kind Kind,
        Vector2 Position = default,
        int Code = 0,
        bool On = false,
        TouchPhase Phase = default,
        string Text = "",
        KeyStroke Stroke = default,
        float Time = 0
    );

    const int KeyCount = 512;

    /// <summary>Presses of a button, or of the first finger, within this time and distance of each other count as presses in a row.</summary>
    const float RowSeconds = 0.5f;
    const float RowDistance = 40;

    static readonly List<Event> waiting = [];

    /// <summary>The pointers whose next events wait: the mouse, which is also the first finger, is 0, as in <see cref="Touches"/>.</summary>
    static readonly List<int> settled = [];
    static readonly List<Touch> touches = [];
    static readonly List<Touch> fingers = [];
    static readonly List<SDL_FingerID> fingerIds = []; // the index is the finger id that the game sees
    static Vector2 before;
    static bool cancelled;
    static bool isFirstFingerDown;
    static Rect methodArea;
    static (int Button, float Time, Vector2 Position, int Count) lastPress;

    public static Vector2 Position { get; private set; }
    public static Vector2 Motion => Position - before;
    public static Vector2 Wheel { get; private set; }

    /// <summary>Whether there is something at <see cref="Position"/>: false from the lifting of the first finger until the mouse moves.</summary>
    public static bool IsPointing { get; private set; } = true;

    /// <summary>The number of presses in a row of the mouse or the first finger, in the frame of the latest press; else 0.</summary>
    public static int Clicks { get; private set; }

    /// <summary>
    /// When the mouse or the first finger was pressed last, in seconds. The system's own time, since a press during a slow frame reaches the
    /// game late; for pushed input the frame's.
    /// </summary>
    public static float PressTime { get; private set; }
    public static Switches Buttons { get; private set; } = new(MouseButton.Count);
    public static Switches Keys { get; private set; } = new(KeyCount);
    public static IReadOnlyList<Touch> Touches => touches;

    /// <summary>Takes the window's events into the state of the new frame; also reports changes of focus and pause.</summary>
    public static void Begin()
    {
        Buttons.NewFrame();
        Keys.NewFrame();
        TextInput.NewFrame();
        fingers.RemoveAll(f => f.Phase is TouchPhase.Ended or TouchPhase.Cancelled);
        for (int i = 0; i < fingers.Count; i++)
            fingers[i] = fingers[i] with { Delta = default, Phase = TouchPhase.Stationary };
        before = Position;
        Wheel = default;
        Clicks = 0;
        cancelled = false;

        TakeWaiting();
        ListTouches();
        if (GameWindow.IsOpen)
            PlaceInputMethod();
    }

    /// <summary>Starts, stops and positions the system's input method, which runs only while a text field has the focus.</summary>
    static void PlaceInputMethod()
    {
        bool wanted = TextInput.IsActive || GuiFrame.WantsText;
        if (wanted != SDL3.SDL_TextInputActive(GameWindow.Window))
        {
            if (wanted)
                SDL3.SDL_StartTextInput(GameWindow.Window);
            else
                SDL3.SDL_StopTextInput(GameWindow.Window);
            methodArea = default;
        }
        if (!TextInput.IsActive || TextInput.Area == methodArea)
            return;
        methodArea = TextInput.Area;
        Vector2 corner = Screen.ToWindow(new(methodArea.X, methodArea.YMax));
        Vector2 end = Screen.ToWindow(new(methodArea.XMax, methodArea.Y));
        var area = new SDL_Rect
        {
            x = (int)corner.X,
            y = (int)corner.Y,
            w = (int)(end.X - corner.X),
            h = (int)(end.Y - corner.Y),
        };
        SDL3.SDL_SetTextInputArea(GameWindow.Window, &area, 0);
    }

    /// <summary>Queues an event of the window. <see cref="Screen.FromWindow"/> turns its positions into logical pixels.</summary>
    public static void Handle(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                waiting.Add(new(Kind.Move, Screen.FromWindow(e.motion.x, e.motion.y)));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                int button = e.button.button switch
                {
                    SDL3.SDL_BUTTON_LEFT => MouseButton.Left,
                    SDL3.SDL_BUTTON_RIGHT => MouseButton.Right,
                    SDL3.SDL_BUTTON_MIDDLE => MouseButton.Middle,
                    _ => -1,
                };
                if (button >= 0)
                    waiting.Add(
                        new(
                            Kind.Button,
                            Screen.FromWindow(e.button.x, e.button.y),
                            button,
                            e.button.down,
                            Time: Seconds(e.button.timestamp)
                        )
                    );
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                waiting.Add(new(Kind.Wheel, new(e.wheel.x, e.wheel.y)));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN
            or SDL_EventType.SDL_EVENT_FINGER_MOTION
            or SDL_EventType.SDL_EVENT_FINGER_UP
            or SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                HandleFinger(e.Type, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN or SDL_EventType.SDL_EVENT_KEY_UP:
                var key = Named(e.key);
                var stroke = new KeyStroke(key, (e.key.mod & SDL_Keymod.SDL_KMOD_SHIFT) != 0, (e.key.mod & SDL_Keymod.SDL_KMOD_CTRL) != 0);
                waiting.Add(new(Kind.Key, Code: (int)key, On: e.key.down, Stroke: stroke));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                waiting.Add(new(Kind.Text, Text: Text(e.text.text)));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                waiting.Add(new(Kind.Compose, Text: Text(e.edit.text)));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED or SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                bool isGained = e.Type == SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED;
                if (!isGained)
                    fingerIds.Clear(); // what still comes from these fingers is no news of new ones
                waiting.Add(new(Kind.Focus, On: isGained));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
                waiting.Add(new(Kind.Pause, On: e.Type == SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED));
                break;
        }
    }

    public static void Reset()
    {
        Input.Gyro.Reading = null;
        waiting.Clear();
        touches.Clear();
        fingers.Clear();
        fingerIds.Clear();
        lastPress = default;
        IsPointing = true;
        isFirstFingerDown = false;
        Buttons = new(MouseButton.Count);
        Keys = new(KeyCount);
        Position = before = Wheel = default;
        TextInput.Stop();
    }

    /// <summary>
    /// Takes what has arrived. Behind an event that has to wait, only those of other pointers go on; keys and the like keep their place, so
    /// that a text reaches the field that was tapped before it was typed.
    /// </summary>
    static void TakeWaiting()
    {
        settled.Clear();
        int kept = 0;
        int next = 0;
        for (; next < waiting.Count; next++)
        {
            var e = waiting[next];
            bool isPointer = e.Kind is Kind.Move or Kind.Button or Kind.Finger;
            int pointer = e.Kind == Kind.Finger ? e.Code : EventSystem.MousePointer;
            if (!isPointer && kept > 0)
                break;
            if (isPointer && settled.Contains(pointer))
            {
                waiting[kept++] = e;
                continue;
            }
            if (e.Kind == Kind.Button || (e.Kind == Kind.Finger && e.Phase != TouchPhase.Moved))
                settled.Add(pointer);
            Take(e);
        }
        waiting.RemoveRange(kept, next - kept);
    }

    static void Take(in Event e)
    {
        IsPointing |= e.Kind is Kind.Move or Kind.Button or Kind.Wheel;
        switch (e.Kind)
        {
            case Kind.Move:
                Position = e.Position;
                GuiFrame.TakePointer(e.Position, -1, false);
                break;
            case Kind.Button:
                Position = e.Position;
                if (e.On)
                    CountPress(e, e.Code);
                // a release always reaches the game, even over a debug window, so that no button stays held
                if (!GuiFrame.TakePointer(e.Position, e.Code, e.On) || !e.On)
                    Buttons.Set(e.Code, e.On);
                break;
            case Kind.Wheel:
                if (!GuiFrame.TakeWheel(Position, e.Position))
                    Wheel += e.Position;
                break;
            case Kind.Finger when e.Code == EventSystem.MousePointer:
                TakeFirstFinger(e);
                break;
            case Kind.Finger:
                TakeFinger(e);
                break;
            case Kind.Key:
                if (GuiFrame.TakeKey(e.Stroke, e.On) && e.On)
                    break;
                Keys.Set(e.Code, e.On);
                if (e.On)
                    TextInput.AddStroke(e.Stroke);
                break;
            case Kind.Text:
                if (!GuiFrame.TakeText(e.Text))
                    TextInput.AddText(e.Text);
                break;
            case Kind.Compose:
                TextInput.Compose(e.Text);
                break;
            case Kind.Focus:
                if (!e.On)
                    LetGo();
                World.TellFocus(e.On);
                break;
            case Kind.Pause:
                World.TellPause(e.On);
                break;
        }
    }

    /// <summary>Releases all buttons, keys and fingers, since a window without the focus gets no release events.</summary>
    static void LetGo()
    {
        cancelled = true;
        Buttons.LetGo();
        Keys.LetGo();
        GuiFrame.LetGo();
        for (int i = 0; i < fingers.Count; i++)
            fingers[i] = fingers[i] with { Phase = TouchPhase.Cancelled };
        IsPointing &= !isFirstFingerDown;
        isFirstFingerDown = false;
    }

    /// <summary>Applies an event of the first finger, which acts as the mouse. Touch 0 is derived from that.</summary>
    static void TakeFirstFinger(in Event e)
    {
        bool isDown = e.Phase == TouchPhase.Began;
        if (isDown)
        {
            before = e.Position; // the jump from the last position is no motion
            CountPress(e, MouseButton.Left);
        }
        Position = e.Position;
        IsPointing = isFirstFingerDown = e.Phase is TouchPhase.Began or TouchPhase.Moved;
        cancelled |= e.Phase == TouchPhase.Cancelled;
        bool isChange = e.Phase != TouchPhase.Moved;
        bool isTaken = GuiFrame.TakePointer(e.Position, isChange ? MouseButton.Left : -1, isDown);
        if (isChange && !(isDown && isTaken))
            Buttons.Set(MouseButton.Left, isDown);
    }

    static float Seconds(ulong nanoseconds) => nanoseconds / 1e9f;

    static void CountPress(in Event e, int button)
    {
        PressTime = e.Time > 0 ? e.Time : Time.UnscaledNow;
        bool isInRow =
            button == lastPress.Button
            && PressTime - lastPress.Time < RowSeconds
            && Vector2.Distance(e.Position, lastPress.Position) < RowDistance;
        Clicks = isInRow ? lastPress.Count + 1 : 1;
        lastPress = (button, PressTime, e.Position, Clicks);
    }

    static void TakeFinger(in Event e)
    {
        int id = e.Code;
        int i = fingers.FindIndex(f => f.FingerId == id);
        if (i < 0)
            fingers.Add(new(id, e.Position, default, TouchPhase.Began));
        else
            fingers[i] = new(id, e.Position, fingers[i].Delta + e.Position - fingers[i].Position, e.Phase);
    }

    static void ListTouches()
    {
        touches.Clear();
        bool down = Buttons.Went(MouseButton.Left, true);
        bool up = Buttons.Went(MouseButton.Left, false);
        if (up || Buttons.IsHeld(MouseButton.Left))
            touches.Add(new(0, Position, down ? default : Motion, MousePhase(down, up)));
        touches.AddRange(fingers);
    }

    static TouchPhase MousePhase(bool down, bool up)
    {
        if (up)
            return cancelled ? TouchPhase.Cancelled : TouchPhase.Ended;
        if (down)
            return TouchPhase.Began;
        return Motion != default ? TouchPhase.Moved : TouchPhase.Stationary;
    }

    static void HandleFinger(SDL_EventType type, in SDL_TouchFingerEvent e)
    {
        int slot = fingerIds.IndexOf(e.fingerID);
        if (type == SDL_EventType.SDL_EVENT_FINGER_DOWN)
        {
            slot = fingerIds.IndexOf(default);
            if (slot < 0)
            {
                slot = fingerIds.Count;
                fingerIds.Add(default);
            }
            fingerIds[slot] = e.fingerID;
        }
        if (slot < 0)
            return;
        var phase = type switch
        {
            SDL_EventType.SDL_EVENT_FINGER_DOWN => TouchPhase.Began,
            SDL_EventType.SDL_EVENT_FINGER_MOTION => TouchPhase.Moved,
            SDL_EventType.SDL_EVENT_FINGER_UP => TouchPhase.Ended,
            _ => TouchPhase.Cancelled,
        };
        if (phase is TouchPhase.Ended or TouchPhase.Cancelled)
            fingerIds[slot] = default;
        waiting.Add(new(Kind.Finger, Screen.FromWindowPart(e.x, e.y), slot, Phase: phase, Time: Seconds(e.timestamp)));
    }

    /// <summary>
    /// Returns the key of an event: a letter by what is printed on the key, any other key by its position on the keyboard. The number pad's
    /// Enter is the other one's twin.
    /// </summary>
    static Key Named(in SDL_KeyboardEvent e) =>
        e.key is >= SDL_Keycode.SDLK_A and <= SDL_Keycode.SDLK_Z ? Key.A + (int)(e.key - SDL_Keycode.SDLK_A)
        : e.scancode == SDL_Scancode.SDL_SCANCODE_KP_ENTER ? Key.Return
        : (Key)e.scancode;

    static string Text(byte* utf8) => Marshal.PtrToStringUTF8((nint)utf8) ?? "";
}
