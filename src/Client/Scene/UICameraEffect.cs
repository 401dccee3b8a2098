/// <summary>Covers the interface with black or white around scene changes.</summary>
public partial class UICameraEffect : CameraEffectBase
{
    /// <summary>
    /// In means the colour is covering the picture, Out that it is being taken back. In stays set
    /// after the cover is complete, so the screen remains covered until StartFadeOut or OnRestart.
    /// </summary>
    public enum ColorFadeType
    {
        None,
        In,
        Out,
    }

    public static UICameraEffect? Instance { get; private set; }

    /// <summary>Seconds of a whole fade.</summary>
    const float fadeMaxTime = 2;

    /// <summary>
    /// Gates the drawing in OnPostRender; stays true while a finished cover is held.
    /// </summary>
    bool isAddColor;
    ColorFadeType fadeType;
    Color fadeColor;

    /// <summary>The progress of the fade: 0 uncovered, 1 covered.</summary>
    float fadeNum;

    public void StartFadeIn() => Cover(Color.Black);

    public void StartFadeInWhite() => Cover(Color.White);

    /// <summary>Takes back what <see cref="StartFadeIn"/> covered.</summary>
    public void StartFadeOut()
    {
        // Without a cover to take back, going on would flash the full colour.
        if (fadeType != ColorFadeType.In)
            return;
        fadeType = ColorFadeType.Out;
        // Starts from full cover even if the fade in was still under way, so a partial cover jumps
        // to full first.
        fadeNum = 1;
        isAddColor = true;
        CalcColor(1);
    }

    protected override void OnStart()
    {
        base.OnStart();
        Instance = EffectUtil.uiCameraEffect = this;
        OnRestart();
    }

    /// <summary>Ends any fade and subscribes again: a restart empties the event bus, but keeps the camera.</summary>
    [Callable]
    public void OnRestart()
    {
        fadeType = ColorFadeType.None;
        isAddColor = false;
        Messenger.AddListener(SceneEventType.SCENE_FIRST_BATTLE_QUIT_BEGIN, StartFadeIn);
        Messenger.AddListener(SceneEventType.SCENE_FIRST_BATTLE_QUIT_END, StartFadeOut);
        Messenger.AddListener(SceneEventType.SCENE_STARTFADEINWHITE_BEGIN, StartFadeInWhite);
    }

    protected override void OnUpdate()
    {
        float step = Time.Delta / fadeMaxTime;
        if (fadeType == ColorFadeType.In)
        {
            fadeNum = Math.Min(1, fadeNum + step);
            // Halfway, after one second, the factor is only 0.5^6, about 0.016; at 1 it is exactly
            // 1, which matches the start of the fade out.
            CalcColor(MathF.Pow(fadeNum, 6)); // slowly at first
        }
        else if (fadeType == ColorFadeType.Out)
        {
            fadeNum = Math.Max(0, fadeNum - step);
            // The exact comparison works because Math.Max clamps the last step to 0.
            if (fadeNum == 0)
            {
                fadeType = ColorFadeType.None;
                isAddColor = false;
            }
            CalcColor(fadeNum);
        }
    }

    protected override void OnPostRender()
    {
        if (isAddColor)
            DrawOver(2);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Messenger.RemoveListener(SceneEventType.SCENE_FIRST_BATTLE_QUIT_BEGIN, StartFadeIn);
        Messenger.RemoveListener(SceneEventType.SCENE_FIRST_BATTLE_QUIT_END, StartFadeOut);
        Messenger.RemoveListener(SceneEventType.SCENE_STARTFADEINWHITE_BEGIN, StartFadeInWhite);
    }

    void Cover(Color color)
    {
        fadeColor = color;
        fadeType = ColorFadeType.In;
        fadeNum = 0;
        isAddColor = true;
        CalcColor(0);
    }

    /// <summary>
    /// The factor scales the colour channels as well as alpha: white at 0.5 gives 0.5 in all four,
    /// while black changes only in alpha.
    /// </summary>
    void CalcColor(float factor) =>
        mat?.SetColor("_AddColor", new Color(fadeColor.R * factor, fadeColor.G * factor, fadeColor.B * factor, factor));
}
