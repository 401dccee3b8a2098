/// <summary>Makes a piece of a panel practically invisible; it stays in place and still catches touches.</summary>
[LuaVisible("GrayObject")]
public partial class GrayObject : Component
{
    bool _gray;

    [Callable]
    public void SetGray(bool gray)
    {
        if (_gray == gray)
            return;
        _gray = gray;
        updateGray2();
    }

    /// <summary>Hides or shows the piece through the alpha of every text and image below, instead of through a canvas group.</summary>
    [Callable]
    public void updateGray()
    {
        float alpha = _gray ? 0 : 1;
        foreach (var text in GetComponentsInChildren<Text>(true))
        {
            if (text.GetComponent<Outline>() is { } outline)
                outline.UseGraphicAlpha = !_gray;
            text.Color = text.Color.WithAlpha(alpha);
        }
        foreach (var image in GetComponentsInChildren<Image>(true))
            image.Color = image.Color.WithAlpha(alpha);
    }

    void updateGray2() => LuaUtil.SetGray(GameObject, _gray);
}
