/// <summary>Ready-made tweens for scripts. Each starts at once.</summary>
[LuaVisible("TweenUtil")]
public static class TweenUtil
{
    /// <summary>Types the text into the label, character by character.</summary>
    public static void DoText(Text txt, string content, float duration) => Tween.Type(txt, content, duration);

    /// <summary>Makes the label count from one value to another in whole numbers.</summary>
    public static TweenHandle PlayTextAnim(Text txt, float oldValue, float newValue, float duration) =>
        Count(txt, oldValue, newValue, duration, value => txt.text = MathF.Floor(value).ToString("F0"));

    public static void StopTween(TweenHandle tw) => tw.Pause();

    public static void PauseTween(TweenHandle tw) => tw.Pause();

    public static void DoTo(float endValue, float dur, MTweenAlpha mTween) =>
        Count(mTween, mTween.alpha, endValue, dur, value => mTween.alpha = value);

    public static void DoShakePos(Transform? trm, float time, Vector3 vec)
    {
        if (trm != null)
            Tween.Shake(trm, time, vec);
    }

    public static void DORectTo(RectTransform trans, Vector2 start, Vector2 endValue, float durTime, int easeType)
    {
        trans.SizeDelta = start;
        Tween.Size(trans, endValue, durTime).Ease(easeType);
    }

    /// <summary>Fades a model.</summary>
    public static void DoAlpha(GameObject go, float startValue, float endValue, float dur)
    {
        if (go.GetComponentInChildren<SkinnedMeshRenderer>()?.Material is not { } material)
            return;
        material.SetFloat("_Alpha", 0);
        Count(material, startValue, endValue, dur, value => material.SetFloat("_Alpha", value));
    }

    public static void DoAlphaGroup(GameObject go, float startValue, float endValue, float dur)
    {
        if (go.GetComponent<CanvasGroup>() is { } group)
            Count(group, startValue, endValue, dur, value => group.Alpha = value);
    }

    static TweenHandle Count(EngineObject owner, float from, float to, float seconds, Action<float> set) =>
        Tween.Value(() => from, set, to, seconds).Owner(owner);
}
