/// <summary>How code below the interface speaks to the player. The start-up connects it to the message boxes.</summary>
public static class PlayerNotices
{
    public static Action<string>? ShowTip { get; set; }

    /// <summary>A box with one button: its text, and what follows the click.</summary>
    public static Action<string, Action<object?>>? ShowOK { get; set; }
}
