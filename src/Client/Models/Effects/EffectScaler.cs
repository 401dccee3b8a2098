/// <summary>
/// Starts an effect anew when its scale changes, and scales its object when asked to. Particles grow with their object by themselves, so
/// their values are left alone.
/// </summary>
public class EffectScaler
{
    readonly bool alsoScaleGameobject;
    GameObject? gameObject;
    float prevScale = 1;

    public EffectScaler(GameObject? gameObject, float scale, bool alsoScaleGameobject)
    {
        this.gameObject = gameObject;
        this.alsoScaleGameobject = alsoScaleGameobject;
        SetScale(scale, false);
    }

    /// <summary>The scale last asked for, also one that was refused.</summary>
    public float particleScale { get; private set; } = 1;

    public static EffectScaler Create(GameObject? gameObject, float scale, bool alsoScaleGameobject) =>
        new(gameObject, scale, alsoScaleGameobject);

    public static EffectScaler Scale(GameObject? gameObject, float scale, bool alsoScaleGameobject) =>
        new(gameObject, scale, alsoScaleGameobject);

    /// <param name="forceHide">The object stays hidden after a change.</param>
    public void SetScale(float scale, bool forceHide)
    {
        if (gameObject == null)
            return;
        particleScale = scale;
        if (scale <= 0 || scale == prevScale)
            return;
        prevScale = scale;
        bool shown = gameObject.ActiveSelf;
        gameObject.SetActive(false);
        if (alsoScaleGameobject)
            gameObject.Transform.LocalScale = new Vector3(scale);
        gameObject.SetActive(shown && !forceHide);
    }

    public void Despawn() => SetScale(1, true);

    public void Dispose() => gameObject = null;
}
