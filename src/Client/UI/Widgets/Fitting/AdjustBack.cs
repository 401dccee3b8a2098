/// <summary>
/// Enlarges a background image once, at its start, to the height or else the width of the interface. The image keeps its aspect ratio.
/// </summary>
[Authored]
public class AdjustBack : Component
{
    /// <summary>The image to enlarge: that of the same object, unless the template names another.</summary>
    public Image? background;

    /// <summary>Measures the image by its sprite instead of its rectangle.</summary>
    public bool sameper;

    [Callable]
    public void ResetBGSize()
    {
        if (background == null)
            return;
        var size = sameper ? new Vector2(background.PreferredWidth, background.PreferredHeight) : background.Rect.Size;
        if (size.X <= 0 || size.Y <= 0)
            return;
        float width = UGUIUtil.getScreenWidth();
        float height = UGUIUtil.getScreenHeight();
        if (size.Y < height)
            Resize(size * height / size.Y);
        else if (size.X < width)
            Resize(size * width / size.X);
    }

    protected override void OnStart()
    {
        if (background == null)
            background = GetComponent<Image>();
        ResetBGSize();
    }

    void Resize(Vector2 size)
    {
        background!.Rect.SetSize(RectAxis.Horizontal, size.X);
        background.Rect.SetSize(RectAxis.Vertical, size.Y);
    }
}
