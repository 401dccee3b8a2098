namespace uiext;

[LuaVisible("HorizontalLayoutGroupOffset")]
public sealed class HorizontalLayoutGroupOffset : HorizontalOrVerticalLayoutGroupOffset
{
    public override void CalculateInputHorizontal()
    {
        base.CalculateInputHorizontal();
        CalcAlongAxis(RectAxis.Horizontal, false);
    }

    public override void CalculateInputVertical() => CalcAlongAxis(RectAxis.Vertical, false);

    public override void SetLayoutHorizontal() => SetChildrenAlongAxis(RectAxis.Horizontal, false);

    public override void SetLayoutVertical() => SetChildrenAlongAxis(RectAxis.Vertical, false);

    public void TransformDimensionsChange() => OnRectChanged();

    /// <summary>Does not lay the row out anew: lists that snap change their own size all the time.</summary>
    protected override void OnRectChanged() { }
}
