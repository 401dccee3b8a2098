/// <summary>The dimmed layer behind a dialog. A click on it closes the dialog that it is bound to.</summary>
[Authored]
public sealed class CapTexture : Component
{
    const float DIM_START = 0.1f;
    const float DIM_END = 0.7f;
    const float DIM_TIME = 0.7f;

    /// <summary>Room for a picture of the screen, which templates may have; the host does not fill it.</summary>
    public RawImage? img;
    public Button btn;
    public Canvas cas;
    public Image bg;
    IUIController? bindwin;

    /// <summary>
    /// Binds the dialog that a click closes, and sets the sorting order. Without a dialog, clicks are caught and do nothing.
    /// </summary>
    public void BindWin(IUIController? ctrl, int order)
    {
        bindwin = ctrl;
        cas.SortAt(order);
    }

    public void RemoveCtrl() => bindwin = null;

    public void SetActive(bool bo) => GameObject.SetActive(bo);

    /// <summary>Darkens the screen slowly.</summary>
    public void DoCapTexture()
    {
        DoCapTextureTP();
        Tween.Alpha(bg, DIM_END, DIM_TIME);
    }

    public void DoCapTextureTP()
    {
        Tween.KillAll(bg);
        bg.Enabled = true;
        bg.Color = bg.Color.WithAlpha(DIM_START);
    }

    protected override void OnStart() => btn.OnClick.AddListener(() => bindwin?.Hide());
}
