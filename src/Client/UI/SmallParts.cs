/// <summary>Fits its content, up to a greatest width.</summary>
public partial class ContentFitterWithMax : ContentSizeFitter
{
    /// <summary>0 is no limit.</summary>
    [Authored]
    public float maxWidth;

    public override void SetLayoutHorizontal()
    {
        base.SetLayoutHorizontal();
        if (HorizontalFit != FitMode.PreferredSize)
            return;
        var rect = (RectTransform)Transform;
        float width = LayoutUtility.Preferred(rect, RectAxis.Horizontal);
        rect.SetSize(RectAxis.Horizontal, maxWidth > 0 ? Math.Min(width, maxWidth) : width);
    }
}

/// <summary>Draws nothing and catches touches.</summary>
[LuaVisible("Empty4Raycast")]
public partial class Empty4Raycast : Graphic
{
    protected override void PopulateMesh(UiMesh mesh) => mesh.Clear();
}

/// <summary>Makes a piece of a panel practically invisible; it stays in place and still catches touches.</summary>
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

    /// <summary>The same through the colours of every text and image below.</summary>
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

/// <summary>Two texts by which the newcomers' guide knows a panel.</summary>
public partial class GuideInfOut : Component
{
    public string IsOn = "1";
    public string CurTp = "0";

    [Callable]
    public void SetOn(string text) => IsOn = text;

    [Callable]
    public void SetTp(string text) => CurTp = text;

    [Callable]
    public void SetNone() => IsOn = CurTp = "0";

    public string GetGuideInfo() => IsOn + "_" + CurTp;
}
