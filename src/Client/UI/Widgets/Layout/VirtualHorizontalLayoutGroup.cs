namespace uiext;

public sealed class VirtualHorizontalLayoutGroup() : VirtualHorizontalOrVerticalLayoutGroup(RectAxis.Horizontal);
