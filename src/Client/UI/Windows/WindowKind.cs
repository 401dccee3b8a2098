/// <summary>The values of <see cref="UICtrlConfig.winType"/>, as scripts write them. Any other number is a plain window.</summary>
static class WindowKind
{
    public const int Plain = 1;

    /// <summary>A window behind which the scene is blurred.</summary>
    public const int Glass = 2;

    /// <summary>A window that dims what lies behind it, and that a click beside it closes.</summary>
    public const int Popup = 3;
    public const int SlideIn = 4;

    /// <summary>A window that dims like a pop-up, but that only its own buttons close.</summary>
    public const int Modal = 5;
}
