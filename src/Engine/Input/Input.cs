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
/// The input state of this frame, made of window events alone. Positions are logical pixels from the bottom left. The left mouse button
/// also appears as touch 0, and a first real touch as the mouse.
/// </summary>
public static class Input
{
    /// <summary>Axis units for a pixel of pointer motion.</summary>
    const float MotionScale = 0.1f;

    /// <summary>Axis units for a notch of the wheel.</summary>
    const float WheelScale = 0.1f;

    public static Vector2 MousePosition => InputFrame.Position;

    /// <summary>Whether a mouse button went down in this frame: 0 is left, 1 right, 2 middle.</summary>
    public static bool MouseDown(int button) => InputFrame.Buttons.Went(button, true);

    public static bool MouseHeld(int button) => InputFrame.Buttons.IsHeld(button);

    public static bool MouseUp(int button) => InputFrame.Buttons.Went(button, false);

    /// <summary>How far the wheel turned in this frame, in notches.</summary>
    public static Vector2 ScrollDelta => InputFrame.Wheel;

    /// <summary>Returns this frame's value of the axis "Mouse X", "Mouse Y" or "Mouse ScrollWheel"; 0 for any other name.</summary>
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

    /// <summary>
    /// The gyroscope. A desktop has none and reads zero: any other gravity would turn the scenes that follow the gyroscope.
    /// </summary>
    public static class Gyro
    {
        public static bool Supported => Reading != null;
        public static bool Enabled { get; set; }
        public static Vector3 Gravity => Reading ?? default;

        /// <summary>The measured gravity; null without a gyroscope.</summary>
        internal static Vector3? Reading { get; set; }
    }
}
