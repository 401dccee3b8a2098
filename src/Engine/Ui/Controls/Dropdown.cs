namespace Engine;

/// <summary>
/// A control that chooses one option from a list. The open list is "Dropdown List/Viewport/Content": child 0 is the item template, then
/// comes a toggle for each item. In the template a text and an image named "Item Icon" show the option.
/// </summary>
public class Dropdown : Selectable, IPointerClickHandler, ISubmitHandler
{
    [Authored]
    public RectTransform? Template { get; set; }

    [Authored]
    public Text? CaptionText { get; set; }

    [Authored]
    public Image? CaptionImage { get; set; }

    /// <summary>
    /// The options to choose from. Declared before <see cref="Value"/>, so that a template's options are there to limit the value.
    /// </summary>
    [Authored]
    public List<DropdownOption> Options { get; } = [];

    [Authored]
    public int Value
    {
        get;
        set
        {
            value = Options.Count == 0 ? Math.Max(0, value) : Math.Clamp(value, 0, Options.Count - 1);
            if (field == value)
                return;
            field = value;
            RefreshShownValue();
            if (IsInWorld)
                OnValueChanged.Raise(value);
        }
    }

    [Authored]
    public Signal<int> OnValueChanged { get; } = new();
    public bool IsOpen => list != null;

    public void AddOptions(IEnumerable<string> texts)
    {
        foreach (string text in texts)
            Options.Add(new(text));
        RefreshShownValue();
    }

    /// <summary>Shows the chosen option in the caption. Call after changing the options.</summary>
    public void RefreshShownValue()
    {
        var option = Value < Options.Count ? Options[Value] : null;
        if (CaptionText != null)
            CaptionText.text = option?.Text ?? "";
        if (CaptionImage == null)
            return;
        CaptionImage.Sprite = option?.Image;
        CaptionImage.Enabled = option?.Image != null;
    }

    public virtual void Show()
    {
        if (!IsActive || !IsInteractable || IsOpen || Template == null)
            return;
        list = GameObject.Instantiate(Template.GameObject, Transform);
        list.Name = "Dropdown List";
        list.SetActive(true);
        var content = OpenItems;
        if (content is null || content.ChildCount == 0)
        {
            Log.Warning($"dropdown '{Name}': its template has no Viewport/Content with an item");
            Hide();
            return;
        }
        Fill(content);
        StayInSight((RectTransform)list.Transform);
        PutOnTop(list);
        MakeBlocker();
    }

    public virtual void Hide()
    {
        foreach (var part in (ReadOnlySpan<GameObject?>)[list, blocker])
        {
            if (part == null)
                continue;
            part.SetActive(false);
            GameObject.Destroy(part);
        }
        list = blocker = null;
    }

    public virtual void OnPointerClick(PointerEventData e)
    {
        if (e.Button == MouseButton.Left)
            Show();
    }

    public virtual void OnSubmit(PointerEventData e) => Show();

    /// <summary>The parent of the items; null while the list is closed.</summary>
    protected RectTransform? OpenItems => list != null ? list.Transform.Find("Viewport/Content") as RectTransform : null;

    protected override void OnStart()
    {
        if (Template != null)
            Template.GameObject.SetActive(false);
        RefreshShownValue();
    }

    protected override void OnDisabled()
    {
        Hide();
        base.OnDisabled();
    }

    /// <summary>The sorting order of the open list: above all windows.</summary>
    const int ListOrder = 30000;
    GameObject? list;
    GameObject? blocker;

    void Fill(RectTransform content)
    {
        var template = (RectTransform)content.GetChild(0);
        float height = template.Size.Y;
        template.GameObject.SetActive(false);
        for (int i = 0; i < Options.Count; i++)
        {
            var item = GameObject.Instantiate(template.GameObject, content);
            item.Name = $"Item {i}: {Options[i].Text}";
            item.SetActive(true);
            if (item.GetComponentInChildren<Text>(true) is { } text)
                text.text = Options[i].Text;
            if (item.Transform.Find("Item Icon")?.GameObject.GetComponent<Image>() is { } icon)
            {
                icon.Sprite = Options[i].Image;
                icon.Enabled = Options[i].Image != null;
            }
            var place = (RectTransform)item.Transform;
            place.SetInset(RectEdge.Top, i * height, height);
            if (item.GetComponentInChildren<Toggle>(true) is not { } toggle)
                continue;
            toggle.SetSilently(i == Value);
            int index = i;
            toggle.OnValueChanged.AddListener(_ => Choose(index));
        }
        if (!LayoutRebuilder.HasGroup(content))
            content.SetSize(RectAxis.Vertical, height * Options.Count);
        // a short list needs no more room than its items and the rim around them
        var frame = (RectTransform)list!.Transform;
        float needed = height * Options.Count + frame.Size.Y - ((RectTransform)content.Parent!).Size.Y;
        if (needed < frame.Size.Y)
            frame.SetSize(RectAxis.Vertical, needed);
    }

    /// <summary>Opens the list upwards if it would leave the screen at the bottom.</summary>
    void StayInSight(RectTransform frame)
    {
        if (Canvas.Above(Transform)?.Root.Transform is not RectTransform root)
            return;
        var own = ((RectTransform)Transform).Rect;
        float bottom = frame.LocalPosition.Y + frame.Rect.Y;
        float gap = own.Y - bottom - frame.Rect.Height;
        if (root.InverseTransformPoint(Transform.TransformPoint(new(0, bottom, 0))).Y < root.Rect.Y)
            frame.AnchoredPosition += new Vector2(0, own.Height + frame.Rect.Height + 2 * gap);
    }

    void Choose(int index)
    {
        Value = index;
        Hide();
    }

    static void PutOnTop(GameObject part, int below = 0)
    {
        var canvas = part.GetComponent<Canvas>() ?? part.AddComponent<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingOrder = ListOrder - below;
        if (part.GetComponent<GraphicRaycaster>() == null)
            part.AddComponent<GraphicRaycaster>();
    }

    /// <summary>Covers the screen with an invisible button, so that a click outside the list closes the list.</summary>
    void MakeBlocker()
    {
        if (Canvas.Above(Transform)?.Root is not { } root)
            return;
        blocker = GameObject.NewElement("Blocker", root.Transform);
        blocker.Layer = GameObject.Layer;
        blocker.Rect!.Stretch();
        PutOnTop(blocker, 1);
        blocker.AddComponent<RawImage>().Color = Color.Clear;
        blocker.AddComponent<Button>().OnClick.AddListener(Hide);
    }
}
