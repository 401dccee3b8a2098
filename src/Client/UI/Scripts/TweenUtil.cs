/// <summary>
/// Ready-made tweens for scripts. Each starts at once, and first completes the one that is changing the same value of the same object: most
/// of these calls return nothing by which a script could end it.
/// </summary>
[LuaVisible("TweenUtil")]
public static class TweenUtil
{
    const string TEXT = "text";
    const string SIZE = "size";
    const string ALPHA = "alpha";
    const string PLACE = "place";

    /// <summary>Types the text into the label, character by character.</summary>
    public static void DoText(Text txt, string content, float duration) => Type(txt, content, duration);

    /// <summary>Makes the label count from one value to another in whole numbers.</summary>
    public static TweenHandle PlayTextAnim(Text txt, double oldValue, double newValue, float duration) =>
        Tween.Floor(() => oldValue, value => txt.text = value.ToString("F0"), newValue, duration).Owner(txt).Only(TEXT);

    public static void StopTween(TweenHandle tw) => tw.Pause();

    public static void PauseTween(TweenHandle tw) => tw.Pause();

    public static void DoTo(float endValue, float dur, MTweenAlpha mTween) =>
        Fade(mTween, mTween.alpha, endValue, dur, value => mTween.alpha = value);

    public static void DoShakePos(Transform? trm, float time, Vector3 vec)
    {
        if (trm != null)
            Tween.Shake(trm, time, vec).Only(PLACE);
    }

    public static void DORectTo(RectTransform trans, Vector2 start, Vector2 endValue, float durTime, int easeType)
    {
        trans.SizeDelta = start;
        Tween.Value(() => start, size => trans.SizeDelta = size, endValue, durTime).Ease(easeType).Owner(trans).Only(SIZE);
    }

    /// <summary>Fades a model.</summary>
    public static void DoAlpha(GameObject go, float startValue, float endValue, float dur)
    {
        if (go.GetComponentInChildren<SkinnedMeshRenderer>()?.Material is not { } material)
            return;
        material.SetFloat("_Alpha", 0);
        Fade(material, startValue, endValue, dur, value => material.SetFloat("_Alpha", value));
    }

    public static void DoAlphaGroup(GameObject go, float startValue, float endValue, float dur)
    {
        if (go.GetComponent<CanvasGroup>() is { } group)
            Fade(group, startValue, endValue, dur, value => group.Alpha = value);
    }

    internal static TweenHandle Type(Text txt, string content, float duration) => Tween.Type(txt, content, duration).Only(TEXT);

    static void Fade(EngineObject owner, float from, float to, float seconds, Action<float> set) =>
        Tween.Value(() => from, set, to, seconds).Owner(owner).Only(ALPHA);
}
