/// <summary>
/// Lets code below the interface show messages to the player. The start-up connects these delegates to the message boxes.
/// </summary>
public static class PlayerNotices
{
    public static Action<string>? ShowTip { get; set; }

    /// <summary>Shows a box with one button. Takes the text and the callback for the click.</summary>
    public static Action<string, Action<object?>>? ShowOK { get; set; }
}
