namespace Engine;

public enum TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled,
}

public readonly record struct Touch(int FingerId, Vector2 Position, Vector2 Delta, TouchPhase Phase);

/// <summary>Keys by the names that people give them; values are the platform's scan codes.</summary>
public enum Key
{
    None = 0,
    A = 4,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Alpha1 = 30,
    Alpha2,
    Alpha3,
    Alpha4,
    Alpha5,
    Alpha6,
    Alpha7,
    Alpha8,
    Alpha9,
    Alpha0,
    Return = 40,
    Escape,
    Backspace,
    Tab,
    Space,
    F1 = 58,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    Home = 74,
    PageUp,
    Delete,
    End,
    PageDown,
    Right,
    Left,
    Down,
    Up,
    LeftCtrl = 224,
    LeftShift,
    LeftAlt,
    LeftGui,
    RightCtrl,
    RightShift,
    RightAlt,
    RightGui,
}

/// <summary>
/// The state of this frame, made of window events alone. Positions are logical pixels from the bottom left. The left mouse button
/// also appears as touch 0, and a first real touch as the mouse.
/// </summary>
public static class Input
{
    /// <summary>Axis units for a pixel of pointer motion, and for a notch of the wheel.</summary>
    const float MotionScale = 0.1f,
        WheelScale = 0.1f;

    public static Vector2 MousePosition => InputFrame.Position;

    /// <summary>Left, right, middle.</summary>
    public static bool MouseDown(int button) => InputFrame.Buttons.Went(button, true);

    public static bool MouseHeld(int button) => InputFrame.Buttons.IsHeld(button);

    public static bool MouseUp(int button) => InputFrame.Buttons.Went(button, false);

    /// <summary>1 a notch.</summary>
    public static Vector2 ScrollDelta => InputFrame.Wheel;

    /// <summary>"Mouse X", "Mouse Y", "Mouse ScrollWheel".</summary>
    public static float Axis(string name) =>
        name switch
        {
            "Mouse X" => InputFrame.Motion.X * MotionScale,
            "Mouse Y" => InputFrame.Motion.Y * MotionScale,
            "Mouse ScrollWheel" => InputFrame.Wheel.Y * WheelScale,
            _ => 0,
        };

    public static float AxisRaw(string name) => Axis(name);

    public static int TouchCount => Touches.Count;
    public static IReadOnlyList<Touch> Touches => InputFrame.Touches;

    public static bool KeyDown(Key key) => InputFrame.Keys.Went((int)key, true);

    public static bool KeyHeld(Key key) => InputFrame.Keys.IsHeld((int)key);

    public static bool KeyUp(Key key) => InputFrame.Keys.Went((int)key, false);

    public static bool AnyKeyDown => InputFrame.Keys.AnyDown || InputFrame.Buttons.AnyDown;

    /// <summary>None on a desktop. Any gravity but zero would turn the scenes that follow it.</summary>
    public static class Gyro
    {
        public static bool Supported => Reading != null;
        public static bool Enabled { get; set; }
        public static Vector3 Gravity => Reading ?? default;

        /// <summary>Null without a gyroscope.</summary>
        internal static Vector3? Reading { get; set; }
    }
}
