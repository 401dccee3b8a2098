/// <summary>Makes a piece of a panel practically invisible; it stays in place and still catches touches.</summary>
[LuaVisible("GrayObject")]
public partial class GrayObject : Component
{
    bool gray;

    [Callable]
    public void SetGray(bool gray)
    {
        if (this.gray == gray)
            return;
        this.gray = gray;
        updateGray2();
    }

    /// <summary>Hides or shows the piece through its canvas group.</summary>
    [Callable]
    public void updateGray2() => LuaUtil.SetGray(GameObject, gray);

    /// <summary>Hides or shows the piece through the alpha of every text and image below, instead of through a canvas group.</summary>
    [Callable]
    public void updateGray()
    {
        float alpha = gray ? 0 : 1;
        foreach (var text in GetComponentsInChildren<Text>(true))
        {
            if (text.GetComponent<Outline>() is { } outline)
                outline.UseGraphicAlpha = !gray;
            text.Color = text.Color.WithAlpha(alpha);
        }
        foreach (var image in GetComponentsInChildren<Image>(true))
            image.Color = image.Color.WithAlpha(alpha);
    }
}
