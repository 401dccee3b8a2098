namespace uiext;

/// <summary>Virtual entries in one column. Nothing here uses it; kept for templates, which can name it.</summary>
public sealed class VirtualVerticalLayoutGroup() : VirtualHorizontalOrVerticalLayoutGroup(RectAxis.Vertical);
