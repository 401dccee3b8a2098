namespace uiext;

public sealed class VirtualVerticalLayoutGroup() : VirtualHorizontalOrVerticalLayoutGroup(RectAxis.Vertical);
