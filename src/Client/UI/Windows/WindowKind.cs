/// <summary>The values of <see cref="UICtrlConfig.winType"/>, as scripts write them. Any other number is a plain window.</summary>
static class WindowKind
{
    public const int Plain = 1;

    /// <summary>The scene behind it is blurred.</summary>
    public const int Glass = 2;

    /// <summary>What lies behind it is dimmed, and a click beside it closes it.</summary>
    public const int Popup = 3;
    public const int SlideIn = 4;

    /// <summary>Dimmed like a pop-up, but only its own buttons close it.</summary>
    public const int Modal = 5;
}
