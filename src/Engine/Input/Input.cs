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

/// <summary>
/// The state of this frame, made of window events alone. Positions are logical pixels from the bottom left. The left mouse button
/// also appears as touch 0, and a first real touch as the mouse.
/// </summary>
public static class Input
{
    /// <summary>Axis units for a pixel of pointer motion, and for a notch of the wheel.</summary>
    const float MotionScale = 0.1f;
    const float WheelScale = 0.1f;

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
