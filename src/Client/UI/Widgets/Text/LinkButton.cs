using uiext;

/// <summary>A label with links, as notices have them. A tap on one is announced on the event bus.</summary>
public class LinkButton : Text, IPointerClickHandler
{
    readonly LinkMarkup markup = new();

    /// <summary>A signal that templates may wire but that is never raised: taps go to the event bus only.</summary>
    [Authored]
    public Signal<string> onHrefClick { get; set; } = new();

    /// <summary>The text with every link replaced by its words.</summary>
    public string GetOutputText() => markup.Read(text);

    public void OnPointerClick(PointerEventData e)
    {
        if (markup.LinkAt(Rect, e) is { } link)
            Messenger.Broadcast(UIEventType.NOTICE_LINK, link.name);
    }

    protected override bool HasLinks => true;
    protected override string ShownText => GetOutputText();

    protected override void PopulateMesh(UiMesh mesh)
    {
        base.PopulateMesh(mesh);
        markup.Place(Layout);
    }
}
