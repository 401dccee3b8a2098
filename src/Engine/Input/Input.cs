namespace Engine;

public enum TouchPhase { Began, Moved, Stationary, Ended, Cancelled }
public readonly record struct Touch(int FingerId, Vector2 Position, Vector2 Delta, TouchPhase Phase);

/// <summary>Keys by the names that people give them; values are the platform's scan codes.</summary>
public enum Key
{
    None = 0, A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Alpha1 = 30, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7, Alpha8, Alpha9, Alpha0,
    Return = 40, Escape, Backspace, Tab, Space,
    F1 = 58, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Home = 74, PageUp, Delete, End, PageDown, Right, Left, Down, Up,
    LeftCtrl = 224, LeftShift, LeftAlt, LeftGui, RightCtrl, RightShift, RightAlt, RightGui,
}

/// <summary>
/// The state of this frame, made of window events alone. Positions are logical pixels from the bottom left. The left mouse button
/// also appears as touch 0, and a first real touch as the mouse.
/// </summary>
public static class Input
{
    public static Vector2 MousePosition => throw new NotImplementedException();
    public static bool MouseDown(int button) => throw new NotImplementedException();
    public static bool MouseHeld(int button) => throw new NotImplementedException();
    public static bool MouseUp(int button) => throw new NotImplementedException();
    public static Vector2 ScrollDelta => throw new NotImplementedException();
    /// <summary>"Mouse X", "Mouse Y", "Mouse ScrollWheel".</summary>
    public static float Axis(string name) => throw new NotImplementedException();
    public static float AxisRaw(string name) => throw new NotImplementedException();
    public static int TouchCount => Touches.Count;
    public static IReadOnlyList<Touch> Touches => throw new NotImplementedException();
    public static bool KeyDown(Key key) => throw new NotImplementedException();
    public static bool KeyHeld(Key key) => throw new NotImplementedException();
    public static bool KeyUp(Key key) => throw new NotImplementedException();
    public static bool AnyKeyDown => throw new NotImplementedException();
    public static Gyro Gyro => throw new NotImplementedException();
}

public readonly record struct Gyro(bool Supported, bool Enabled, Vector3 Gravity);
