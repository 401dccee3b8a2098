using uiext;

/// <summary>One banner of <see cref="MessageBox4"/>.</summary>
[Authored]
public sealed class ItemUIPop : Component
{
    const string EFFECT = "effect/E_UI_huodedaojupiaochuang";
    const float SECONDS_APART = 0.5f;
    const float FAINT = 0.01f;
    const float BANNER_SCALE = 1.2f;

    public Text text;

    /// <summary>The banner's background.</summary>
    public Image image;
    public int LineSpace = 35;
    public MTweenAlpha mTween;

    /// <summary>The quality frame.</summary>
    public Image? bg;
    public Image? Icon;
    public Transform? effectRoot;

    /// <summary>Waits for its turn, unfolds, rests, and rises to the height y. The text keeps the template's colour.</summary>
    public IEnumerator Show(string str, Color c, GameObject target, int order, int y, int tp, string icon, string quality)
    {
        LuaUtil.SetImage(bg, "tongyong", quality);
        if (AtlasOf(tp) is { } atlas)
            LuaUtil.SetImage(Icon, atlas, icon);
        Transform.Position = target.Transform.Position;
        text.text = str;
        image.Rect.SizeDelta = new(2 * text.PreferredWidth + 50, 45);
        mTween.alpha = FAINT;
        Transform.LocalScale = Vector3.Zero;
        effectRoot?.GameObject.SetActive(false);
        yield return Wait.Seconds(MessageBox4.GetCacheNumByActive() * SECONDS_APART);

        Transform.LocalScale = Vector3.One;
        mTween.alpha = 1;
        effectRoot?.GameObject.SetActive(true);
        image.Transform.LocalScale = new(0.1f);
        Tween.Scale(image.Transform, BANNER_SCALE, 0.1f).Ease(Ease.OutExpo).Owner(this).OnComplete(() => Rise(y));
    }

    public void showend() => GameObject.SetActive(false);

    /// <summary>
    /// Runs the banner's animation, after stopping the previous one. The animation goes on in a hidden panel: else the banner would never
    /// be free again.
    /// </summary>
    internal void Run(IEnumerator show)
    {
        StopAllTasks();
        Tween.KillAll(this);
        StartTask(show, TaskLife.UntilDestroyed);
    }

    protected override void OnStart()
    {
        if (effectRoot != null)
            UIEffectLayer.instance.Add(EFFECT, effectRoot.GameObject, Vector3.Zero, Vector3.One, Quaternion.Identity);
    }

    void Rise(float y) =>
        Tween.MoveLocal(Transform, new(0, y, 0), 0.6f).Delay(0.5f).Ease(Ease.Linear).Unscaled().Owner(this).OnComplete(showend);

    static string? AtlasOf(int tp) =>
        tp switch
        {
            1 or 6 => "icon",
            2 or 3 or 4 => "resicon",
            5 => "mainui",
            _ => null,
        };
}
