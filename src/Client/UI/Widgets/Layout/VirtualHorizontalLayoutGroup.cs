namespace uiext;

/// <summary>Virtual entries in one row. Nothing here uses it; kept for templates, which can name it.</summary>
public sealed class VirtualHorizontalLayoutGroup() : VirtualHorizontalOrVerticalLayoutGroup(RectAxis.Horizontal);
