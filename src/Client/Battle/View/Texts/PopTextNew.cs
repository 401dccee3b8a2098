using kq.anim;

/// <summary>
/// One floating text: a row of glyph images over a point of the world or at a point of a panel. The text pops in, stays for a second,
/// fades, and goes back to its owner; without an owner it destroys itself. Images and tweens are kept, so the next text allocates nothing.
/// </summary>
public class PopTextNew : Component
{
    // the alignment of the row against the origin; any other number centres the row too
    public const int ALIGN_LEFT = 1;
    public const int ALIGN_CENTER = 2;
    public const int ALIGN_RIGHT = 3;

    const float POP_SECONDS = 0.5f;
    const float OPAQUE_SECONDS = 1;
    const float FADED = 0.01f;

    static readonly Vector3 TextPopStart = new(0.5f);
    static readonly Vector3 DigitsPopStart = new(0.9f, 0.8f, 1);

    /// <summary>The template of one glyph.</summary>
    [Authored]
    public Image img;

    /// <summary>Holds the glyphs; its x aligns the row.</summary>
    [Authored]
    public Transform cont;

    /// <summary>The transform that pops in and fades.</summary>
    [Authored]
    public Transform root;

    /// <summary>Holds the digits, which can pop by themselves.</summary>
    public Transform? fontNumRoot;
    public readonly List<Image> imgList = [];

    // set by the owner
    public Action<PopTextNew>? disposeHandler;
    public PopTextPlayer? popTextPlayer;
    public uint unitId;
    public int type;
    public bool m_bPause;

    /// <summary>The size that the last font row asked for.</summary>
    public float scale = 1;

    CanvasGroup group;
    TweenHandle? alphaTweener;
    TweenHandle? scaleTweener;
    TweenHandle? scaleTweener2;
    bool isNeedChange;
    Vector3 orgPos;
    Camera? worldCam;
    Camera? uiCam;
    Canvas? canvas;
    float endScale;
    float endAlpha;
    float fadeSeconds;

    /// <summary>The offset of the text in its unit's stack of texts, in interface units.</summary>
    public float offsetX { get; private set; }
    public float offsetY { get; private set; }

    /// <param name="_id">A row of <see cref="FightFloatingFontConfig"/>.</param>
    /// <param name="_scale">The size at the end of a pop, in hundredths; below 1, the font row's size is used.</param>
    /// <param name="_needChange">
    /// True follows <paramref name="_pos"/> as a world point; false takes it as the text's local position.
    /// </param>
    /// <param name="_playEffect">The whole text pops in.</param>
    /// <param name="_numPlayEffect">The digits pop.</param>
    /// <param name="_playAlpha">False keeps the text opaque to its end.</param>
    /// <param name="_duration">The duration of the fade in seconds. With 0 or less, the text stays.</param>
    public void AddPopText(
        int _id,
        string? _txt,
        int _scale,
        Vector3 _pos,
        Camera? _worldCam,
        Camera? _uiCam,
        bool _needChange,
        bool _playEffect,
        int _alignType,
        bool _numPlayEffect,
        bool _playAlpha,
        float _duration
    )
    {
        orgPos = _pos;
        isNeedChange = _needChange;
        worldCam = _worldCam;
        uiCam = _uiCam;
        if (!isNeedChange)
            Transform.LocalPosition = _pos;
        CreateFont(_id, _txt, _alignType);
        StartFade(_playAlpha ? FADED : 1, _duration);
        endScale = _scale >= 1 ? _scale / 100f : scale;
        if (_playEffect)
            StartPop(ref scaleTweener, root, TextPopStart, "PopTextScale");
        if (_numPlayEffect && fontNumRoot != null)
            StartPop(ref scaleTweener2, fontNumRoot, DigitsPopStart, "PopTextScale2");
    }

    /// <summary>Places the text over its world point, moved by interface units.</summary>
    public void SetOffset(float _offsetX, float _offsetY)
    {
        offsetX = _offsetX;
        offsetY = _offsetY;
        if (worldCam == null || uiCam == null)
            return;
        var point = UGUIUtil.Project(orgPos, worldCam, uiCam, Transform.Parent);
        var position = new Vector3(point.X + offsetX, point.Y + offsetY, 0);
        if (position != Transform.LocalPosition) // setting the position has the meshes of all glyphs placed anew
            Transform.LocalPosition = position;
    }

    /// <summary>Lays the glyphs out. An unknown font row leaves the glyphs of the last text.</summary>
    public void CreateFont(int _id, string? _txt, int _alignType)
    {
        if (FightFont.LayoutOf(_id) is not { } layout)
            return;
        scale = layout.Scale;
        if (fontNumRoot == null)
            fontNumRoot = NewDigitContainer();

        int width = 0;
        int index = 0;
        foreach (var part in layout.Parts)
        {
            if (part.Sign != null)
                width = CreateImage(part.Sign, index++, width + layout.Space, cont);
            else
                foreach (char digit in FightFont.DigitsOf(_txt))
                    width = CreateNum(part.ImageType, digit - '0', index++, width + layout.Space);
        }
        for (; index < imgList.Count; index++)
            imgList[index].GameObject.SetActive(false);

        int x = _alignType switch
        {
            ALIGN_LEFT => 0,
            ALIGN_RIGHT => -width,
            _ => -(width / 2),
        };
        cont.LocalPosition = cont.LocalPosition with { X = x };
    }

    /// <summary>Places a digit. Returns the width of the row so far, or 0 when there is no such glyph.</summary>
    public int CreateNum(int _imgType, int _signType, int _index, int _offsetX) =>
        CreateImage(FightFont.SignOfDigit(_imgType, _signType), _index, _offsetX, fontNumRoot ?? cont);

    /// <summary>
    /// Places a sign. Returns the width of the row so far, or 0 when there is no such glyph. The first glyph stands at 0 and still
    /// counts its offset, so the gap behind it is twice as wide as the others; the font tables are tuned to that.
    /// </summary>
    public int CreateImage(string? _sign, int _index, int _offsetX, Transform _parent)
    {
        var image = ImageAt(_index);
        string? sprite = FightFont.SpriteOf(_sign);
        image.GameObject.SetActive(sprite != null);
        if (sprite == null)
            return 0;
        if (image.Transform.Parent != _parent)
            image.Transform.SetParent(_parent, false);
        image.Transform.LocalScale = Vector3.One;
        LuaUtil.SetImage(image, FightFont.ATLAS, sprite);
        image.SetNativeSize();
        float width = image.Rect.SizeDelta.X;
        image.Transform.LocalPosition = new Vector3((int)(width * 0.5f) + (_index != 0 ? _offsetX : 0), 0, 0);
        return _offsetX + (int)width;
    }

    /// <summary>Hands the text back to its owner, or destroys it. Called when the fade is over and when the object is destroyed.</summary>
    public void OnEnd()
    {
        if (popTextPlayer != null)
        {
            Destroy(canvas);
            canvas = null;
            popTextPlayer.RemovePopText(unitId, this);
            if (disposeHandler != null)
            {
                disposeHandler(this);
                return;
            }
        }
        Destroy(GameObject);
    }

    protected override void OnStart() => canvas = GetComponent<Canvas>();

    // in the late update, so that the text is placed after the camera has moved
    protected override void OnLateUpdate()
    {
        if (isNeedChange)
            SetOffset(offsetX, offsetY);
    }

    protected override void OnDestroyed() => OnEnd();

    Transform NewDigitContainer()
    {
        var digits = GameObject.NewElement("Num", cont);
        digits.Layer = cont.GameObject.Layer;
        digits.Transform.LocalPosition = Vector3.Zero;
        return digits.Transform;
    }

    Image ImageAt(int index)
    {
        while (imgList.Count <= index)
        {
            var copy = GameObject.Instantiate(img.GameObject);
            copy.SetActive(false);
            copy.Transform.SetParent(cont, false);
            imgList.Add(copy.GetComponent<Image>()!);
        }
        return imgList[index];
    }

    void StartFade(float alpha, float seconds)
    {
        if (group == null)
            group = root.GameObject.GetOrAdd<CanvasGroup>();
        group.Alpha = 1;
        endAlpha = alpha;
        if (seconds == fadeSeconds && alphaTweener is { IsAlive: true })
        {
            alphaTweener.Restart();
            return;
        }
        alphaTweener?.Kill();
        fadeSeconds = seconds;
        alphaTweener = seconds > 0 ? NewFade() : null;
    }

    void StartPop(ref TweenHandle? tween, Transform target, Vector3 start, string curveName)
    {
        if (tween is { IsAlive: true })
            tween.Restart();
        else
            tween = NewPop(target, start, curveName);
        target.LocalScale = start;
    }

    TweenHandle NewFade() =>
        NewProgress(part => group.Alpha = float.Lerp(1, endAlpha, part), fadeSeconds).Delay(OPAQUE_SECONDS).OnComplete(OnEnd);

    TweenHandle NewPop(Transform target, Vector3 start, string curveName)
    {
        var tween = NewProgress(part => target.LocalScale = Vector3.Lerp(start, new Vector3(endScale), part), POP_SECONDS);
        return kq.res.AssetLoader2.Instance?.getCurve(curveName) is { } curve ? tween.Ease(curve) : tween;
    }

    /// <summary>Creates a tween from 0 to 1, so that one tween serves every text, whatever the text's end values.</summary>
    TweenHandle NewProgress(Action<float> show, float seconds) => Tween.Value(static () => 0f, show, 1, seconds).Owner(this).Keep();
}
