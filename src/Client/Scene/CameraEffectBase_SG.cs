/// <summary>Covers and uncovers a camera's whole picture. Map scenes and the interface have one each.</summary>
[LuaHandle]
public partial class CameraEffectBase_SG : CameraEffectBase
{
    /// <summary>Draws until its owner ends it, also when the fade has come to its end.</summary>
    public bool run { get; set; }

    int type = 1;
    float colorFadeTime;
    float colorFadeMax = 0.5f;
    TweenHandle? switchOff;

    /// <summary>1 covers the picture in so many seconds, 2 uncovers it, others hold it covered.</summary>
    public void ToAlphaEffect(int _type, float tm)
    {
        type = _type;
        colorFadeMax = tm;
        run = true;
        colorFadeTime = _type == 1 ? 0 : tm;
        alpha = _type == 1 ? 0 : 1;
    }

    public void FadeOut(float seconds)
    {
        switchOff?.Kill();
        ToAlphaEffect(1, seconds);
    }

    /// <summary>Uncovers the picture, and then ends the effect unless another fade has begun.</summary>
    public void FadeIn(float seconds)
    {
        switchOff?.Kill();
        ToAlphaEffect(2, seconds);
        switchOff = Tween.Call(seconds, () => run = false).Owner(this);
    }

    protected override void OnPostRender()
    {
        if (!run)
            return;
        if (type == 1)
            colorFadeTime += Time.Delta;
        if (type == 2)
            colorFadeTime -= Time.Delta;
        alpha =
            colorFadeMax > 0 ? Math.Clamp(colorFadeTime / colorFadeMax, 0, 1)
            : type == 2 ? 0
            : 1;
        DrawOver(0);
    }
}
