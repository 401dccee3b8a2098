/// <summary>Shrinks its element while the pointer presses it, and lets it spring back.</summary>
[Authored, LuaVisible("ButtonAnimator")]
public sealed class ButtonAnimator : Component, IPointerDownHandler, IPointerUpHandler, IPointerExitHandler, IHearsEndWhileHidden
{
    /// <summary>The scale of the pressed element.</summary>
    public float scale = 0.9f;
    /// <summary>
    /// The three flags are read at the moment of the event; clearing one does not stop a tween that
    /// already runs.
    /// </summary>
    public bool play_downani = true;
    public bool play_upani = true;
    public bool play_exitani = true;

    /// <summary>
    /// Kept so that the next press can stop a spring that is still running.
    /// </summary>
    TweenHandle? upTween;
    TweenHandle? exitTween;

    [LuaHidden]
    public void OnPointerDown(PointerEventData e)
    {
        if (!play_downani)
            return;
        // Both springs must end first, or they would go on pulling the scale to 1 while the press
        // pulls it down.
        upTween?.Kill();
        exitTween?.Kill();
        Tween.Scale(Transform, new Vector3(scale, scale, 1), 0.15f);
    }

    [LuaHidden]
    public void OnPointerUp(PointerEventData e)
    {
        if (play_upani)
            upTween = SpringBack();
    }

    [LuaHidden]
    public void OnPointerExit(PointerEventData e)
    {
        if (play_exitani)
            exitTween = SpringBack();
    }

    /// <summary>
    /// Goes back to scale 1, whatever scale the element had before the press.
    /// </summary>
    TweenHandle SpringBack() => Tween.Scale(Transform, 1, 1).Ease(Ease.OutElastic);
}
