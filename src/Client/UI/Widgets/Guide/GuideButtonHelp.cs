using kq.ui.ext;

/// <summary>Lifts a control above the shade of the newcomers' guide, and plays the guide's small animations.</summary>
[LuaVisible("GuideButtonHelp")]
public class GuideButtonHelp : Component
{
    const int LiftedOrder = 1001;
    const string PointerClip = "xinshou";

    Canvas? c;
    UICanvas? uc;
    GraphicRaycaster? gr;

    /// <summary>The rectangle that was last given to a size tween.</summary>
    public RectTransform? trm { get; set; }

    /// <summary>
    /// Lifts the control: it draws and takes touches at the guide's sorting order, also when the dialogs are ordered anew.
    /// </summary>
    public void AddComp()
    {
        c = GameObject.GetOrAdd<Canvas>();
        gr = GameObject.GetOrAdd<GraphicRaycaster>();
        uc = GameObject.GetOrAdd<UICanvas>();
        uc.ignore = true;
        c.SortAt(LiftedOrder);
        GameObject.Layer = Layers.UI;
    }

    /// <summary>Removes the components that <see cref="AddComp"/> of this component added.</summary>
    public void RemoveComp() => Lower(c, gr, uc);

    /// <summary>Lowers the control like <see cref="RemoveComp"/>, when somebody else has lifted it.</summary>
    public void RemoveSelfComp() => Lower(GetComponent<Canvas>(), GetComponent<GraphicRaycaster>(), GetComponent<UICanvas>());

    public void SetUISortingOrder(GameObject parentGo, int addOrder) =>
        CanvasOf(GameObject).SortingOrder = CanvasOf(parentGo).SortingOrder + addOrder;

    /// <summary>Types the text, with its tags kept whole.</summary>
    public TweenHandle DoText(Text txt, string content, float duration) => TweenUtil.Type(txt, content, duration);

    public void AddTweenWidth(RectTransform trm, float startValue, float endValue, float duration) =>
        Resize(trm, width => trm.SizeDelta = trm.SizeDelta with { X = width }, startValue, endValue, duration)
            .Ease(Ease.InExpo)
            .Only("width");

    public TweenHandle AddTweenHeight(RectTransform trm, float startValue, float endValue, float duration, int ease) =>
        Resize(trm, height => trm.SizeDelta = trm.SizeDelta with { Y = height }, startValue, endValue, duration).Ease(ease).Only("height");

    /// <summary>Fills the ring, the image of <paramref name="quanGo"/>, from nothing.</summary>
    public void PlayAnimQuan(GameObject? biGo, GameObject quanGo, float duration)
    {
        var ring = quanGo.GetComponent<Image>() ?? throw new ArgumentException($"'{quanGo.Name}' has no image");
        Tween.Value(static () => 0f, amount => ring.FillAmount = amount, 1, duration).Owner(ring).Only("fill");
    }

    /// <summary>Plays the pointer's clip from its beginning.</summary>
    public void PlayAnimBi(GameObject biGo)
    {
        var player = biGo.GetComponent<ClipPlayer>() ?? throw new ArgumentException($"'{biGo.Name}' has no clip player");
        player.Stop();
        player.Play(PointerClip);
    }

    protected override void OnStart()
    {
        if (c != null)
            c.OverrideSorting = true;
    }

    TweenHandle Resize(RectTransform rect, Action<float> set, float from, float to, float duration)
    {
        trm = rect;
        return Tween.Value(() => from, set, to, duration).Owner(rect);
    }

    static void Lower(Canvas? canvas, GraphicRaycaster? raycaster, UICanvas? mark)
    {
        if (canvas == null || raycaster == null || mark == null)
            return;
        Destroy(raycaster);
        Destroy(mark);
        canvas.OverrideSorting = false;
        Destroy(canvas);
    }

    static Canvas CanvasOf(GameObject owner) =>
        owner.GetComponent<Canvas>() ?? throw new ArgumentException($"'{owner.Name}' has no canvas");
}
