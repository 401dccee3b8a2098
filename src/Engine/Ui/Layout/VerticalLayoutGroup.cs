/*
 * Runs the shared row-or-column code of its base as a column, by passing true on both axes in all
 * four layout steps.
 */
namespace Engine;

public class VerticalLayoutGroup : HorizontalOrVerticalLayoutGroup
{
    public override void CalculateInputHorizontal()
    {
        // LayoutGroup collects RectChildren in this step, so it precedes measuring them.
        base.CalculateInputHorizontal();
        CalcAlongAxis(RectAxis.Horizontal, true);
    }

    public override void CalculateInputVertical() => CalcAlongAxis(RectAxis.Vertical, true);

    public override void SetLayoutHorizontal() => SetChildrenAlongAxis(RectAxis.Horizontal, true);

    public override void SetLayoutVertical() => SetChildrenAlongAxis(RectAxis.Vertical, true);
}
