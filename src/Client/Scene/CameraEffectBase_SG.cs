/// <summary>Covers and uncovers a camera's whole picture. Map scenes and the interface have one each.</summary>
[LuaHandle]
public partial class CameraEffectBase_SG : CameraEffectBase
{
    // the types of fade
    const int Covering = 1;
    const int Uncovering = 2;

    /// <summary>Whether the effect draws. A finished fade goes on drawing until its owner clears this flag.</summary>
    public bool run { get; set; }

    int type = Covering;
    float colorFadeTime;
    float colorFadeMax = 0.5f;
    TweenHandle? switchOff;

    /// <summary>Starts a fade over a time in seconds: type 1 covers the picture, 2 uncovers it, other types hold it covered.</summary>
    public void ToAlphaEffect(int _type, float tm)
    {
        type = _type;
        colorFadeMax = tm;
        run = true;
        colorFadeTime = _type == Covering ? 0 : tm;
        alpha = _type == Covering ? 0 : 1;
    }

    public void FadeOut(float seconds)
    {
        switchOff?.Kill();
        ToAlphaEffect(Covering, seconds);
    }

    /// <summary>Uncovers the picture, and then ends the effect unless another fade has begun.</summary>
    public void FadeIn(float seconds)
    {
        switchOff?.Kill();
        ToAlphaEffect(Uncovering, seconds);
        switchOff = Tween.Call(seconds, () => run = false).Owner(this);
    }

    protected override void OnPostRender()
    {
        if (!run)
            return;
        if (type == Covering)
            colorFadeTime += Time.Delta;
        if (type == Uncovering)
            colorFadeTime -= Time.Delta;
        alpha =
            colorFadeMax > 0 ? Math.Clamp(colorFadeTime / colorFadeMax, 0, 1)
            : type == Uncovering ? 0
            : 1;
        DrawOver(0);
    }
}
