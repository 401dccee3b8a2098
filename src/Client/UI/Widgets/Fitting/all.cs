/// <summary>Base of what depends on the side of the screen's notch: it watches the orientation, and the event that announces a change.</summary>
public abstract class OrientationWatcher : Component
{
    /// <summary>The orientation that was last acted on; none before the first frame.</summary>
    [Authored]
    public ScreenOrientation screenOrientationKind;

    protected abstract void OnOrientation();

    protected override void OnStart()
    {
        Messenger.AddListener(UIEventType.CHANGE_LIUHAI_ORIENTATION, OnOrientation);
        OnOrientation();
    }

    protected override void OnUpdate()
    {
        if (screenOrientationKind == Screen.Orientation)
            return;
        screenOrientationKind = Screen.Orientation;
        OnOrientation();
    }

    protected override void OnDestroyed() => Messenger.RemoveListener(UIEventType.CHANGE_LIUHAI_ORIENTATION, OnOrientation);
}

/// <summary>The side of the screen that an element is anchored to.</summary>
public enum EAdjustDir
{
    Left = 1,
    Right = 2,
}

/// <summary>Moves an element at the edge of the screen inwards while the notch is on its side.</summary>
[Authored]
public class AdjustLiuhaiPos : OrientationWatcher
{
    /// <summary>The shift of an element on the right; one on the left goes the other way.</summary>
    public Vector2 deathvalue = new(-58, 0);
    public EAdjustDir objdir = EAdjustDir.Left;

    // templates fill these; they have no effect
    public bool isAdjust = true;
    public List<GameObject> childs = [];
    public Texture? guiTexture;

    /// <summary>The anchored position without a notch.</summary>
    Vector2 curpos;

    public void ResetArea()
    {
        bool isOnRight = objdir == EAdjustDir.Right;
        var notchOnItsSide = isOnRight ? ScreenOrientation.LandscapeRight : ScreenOrientation.LandscapeLeft;
        var shift = isOnRight ? deathvalue : -deathvalue;
        GameObject.Rect!.AnchoredPosition = GameConfig.isLiuHai && screenOrientationKind == notchOnItsSide ? curpos + shift : curpos;
    }

    protected override void OnOrientation() => ResetArea();

    protected override void OnStart()
    {
        curpos = GameObject.Rect!.AnchoredPosition;
        base.OnStart();
    }
}

/// <summary>Records the size and position that an element has at its start. It never moves the element.</summary>
[Authored]
public class AdjustPos : OrientationWatcher
{
    public Vector2 cursize;
    public Vector3 curpos;

    /// <summary>Records <see cref="fixpos"/> in place of the element's position.</summary>
    public bool useFixpos;
    public Vector3 fixpos;

    // templates fill these; they have no effect
    public Vector2 deathvalue = new(-30, 0);
    public List<adjustChild> childs = [];
    public Texture? guiTexture;

    public void ResetArea() { }

    protected override void OnOrientation() => ResetArea();

    protected override void OnStart()
    {
        cursize = GameObject.Rect!.SizeDelta;
        curpos = useFixpos ? fixpos : Transform.LocalPosition;
        base.OnStart();
    }
}

/// <summary>How an element gives way to a notch.</summary>
public enum adjusetype
{
    Size = 1,
    Center = 2,
    Stretch = 3,
    Left = 4,
    Right = 5,
}

/// <summary>An element below an <see cref="AdjustPos"/>, and the measure that it had when it was first asked for.</summary>
[Authored]
public class adjustChild
{
    public adjusetype type = adjusetype.Stretch;
    public RectTransform root;
    public bool firstget = true;
    public Vector2 _curpos;

    /// <summary>The size of a centred or stretched element, the position of any other.</summary>
    public Vector2 curpos
    {
        get
        {
            if (firstget)
                curpos = type is adjusetype.Center or adjusetype.Stretch ? root.SizeDelta : root.LocalPosition.AsVector2();
            return _curpos;
        }
        set
        {
            firstget = false;
            _curpos = value;
        }
    }
}

/// <summary>Enlarges a background image once, at its start, to the height or else the width of the interface. It keeps its shape.</summary>
[Authored]
public class AdjustBack : Component
{
    /// <summary>The image beside it, unless the template names another.</summary>
    public Image? background;

    /// <summary>Measures the image by its sprite instead of its rectangle.</summary>
    public bool sameper;

    [Callable]
    public void ResetBGSize()
    {
        if (background == null)
            return;
        var size = sameper ? new Vector2(background.PreferredWidth, background.PreferredHeight) : background.Rect.Size;
        if (size.X <= 0 || size.Y <= 0)
            return;
        float width = UGUIUtil.getScreenWidth();
        float height = UGUIUtil.getScreenHeight();
        if (size.Y < height)
            Resize(size * height / size.Y);
        else if (size.X < width)
            Resize(size * width / size.X);
    }

    protected override void OnStart()
    {
        if (background == null)
            background = GetComponent<Image>();
        ResetBGSize();
    }

    void Resize(Vector2 size)
    {
        background!.Rect.SetSize(RectAxis.Horizontal, size.X);
        background.Rect.SetSize(RectAxis.Vertical, size.Y);
    }
}

/// <summary>Scales an animated background down to the height of the interface, or else up to its width.</summary>
[Authored]
public class AdjustSpineAniBack : Component
{
    /// <summary>The scale at which it has its design size; taken from the object at the start.</summary>
    public Vector3 scale = new(100, 100, 1);

    /// <summary>The design size.</summary>
    public Vector2 defaultbg = new(1386, 640);

    /// <summary>Templates fill it; it has no effect.</summary>
    public bool sameper;

    [Callable]
    public void ResetBGSize()
    {
        float width = UGUIUtil.getScreenWidth();
        float height = UGUIUtil.getScreenHeight();
        if (defaultbg.X <= 0 || defaultbg.Y <= 0)
            return;
        if (defaultbg.Y > height)
            Transform.LocalScale = scale * (height / defaultbg.Y);
        else if (defaultbg.X < width)
            Transform.LocalScale = scale * (width / defaultbg.X);
    }

    protected override void OnStart()
    {
        scale = Transform.LocalScale;
        ResetBGSize();
    }

    protected override void OnUpdate() => ResetBGSize();
}

/// <summary>Shows developers a mock notch on the side where a real one would be.</summary>
[Authored]
public class LiuHaiDemo : OrientationWatcher
{
    public GameObject LeftLiuhai;
    public GameObject RightLiuhai;
    public bool isShowliuhai;

    public void SetLiuHai()
    {
        if (!isShowliuhai)
            return;
        bool isOnLeft = screenOrientationKind == ScreenOrientation.LandscapeLeft;
        LeftLiuhai.SetActive(isOnLeft);
        RightLiuhai.SetActive(!isOnLeft);
    }

    /// <summary>Both overlays, until the orientation next changes.</summary>
    public void isShowLiuHai(bool show)
    {
        LeftLiuhai.SetActive(show);
        RightLiuhai.SetActive(show);
        isShowliuhai = show;
    }

    protected override void OnOrientation() => SetLiuHai();

    protected override void OnStart()
    {
        base.OnStart();
        Messenger.AddListener<bool>(UIEventType.SHOW_LIUHAI_ORIENTATION, isShowLiuHai);
        isShowLiuHai(isShowliuhai);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Messenger.RemoveListener<bool>(UIEventType.SHOW_LIUHAI_ORIENTATION, isShowLiuHai);
    }
}
