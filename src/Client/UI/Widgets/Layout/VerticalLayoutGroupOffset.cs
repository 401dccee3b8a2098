namespace uiext;

/// <summary>A column whose elements bring margins of their own. Nothing here uses it; kept for templates, which can name it.</summary>
public sealed class VerticalLayoutGroupOffset : HorizontalOrVerticalLayoutGroupOffset
{
    public override void CalculateInputHorizontal()
    {
        base.CalculateInputHorizontal();
        CalcAlongAxis(RectAxis.Horizontal, true);
    }

    public override void CalculateInputVertical() => CalcAlongAxis(RectAxis.Vertical, true);

    public override void SetLayoutHorizontal() => SetChildrenAlongAxis(RectAxis.Horizontal, true);

    public override void SetLayoutVertical() => SetChildrenAlongAxis(RectAxis.Vertical, true);
}
