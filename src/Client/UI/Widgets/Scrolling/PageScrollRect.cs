/// <summary>A scroll view of pages. At debug level it logs where a drag leaves its content.</summary>
public sealed class PageScrollRect : ScrollView
{
    /// <summary>The size of a page. Templates set it; the scroll view itself does not snap to pages.</summary>
    [Authored]
    public float pageSize;

    /// <summary>The content's extent in the view's space; empty without a content.</summary>
    public Bounds GetBounds() =>
        Content == null ? default : new(new Vector3(ContentBounds.Center, 0), new Vector3(ContentBounds.Size / 2, 0));

    public override void OnEndDrag(PointerEventData e)
    {
        base.OnEndDrag(e);
        if (e.Button == 0 && Content != null)
            LoggerHelper.Debug($"position:{Content.AnchoredPosition},size:{GetBounds().Size}");
    }
}
