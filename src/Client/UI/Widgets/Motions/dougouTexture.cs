/// <summary>A picture over the whole screen that fades out behind a particle effect.</summary>
[Authored]
public class dougouTexture : Component
{
    const float FaintestAlpha = 0.01f;

    /// <summary>Particles live this many times as long as the fade.</summary>
    const float ParticleLifetimes = 100;

    public RawImage image;
    public Canvas? cas;

    /// <summary>Seconds of the fade.</summary>
    public float tm = 1;
    public ParticleSystem effect;

    /// <summary>The ease of the fade.</summary>
    public int e = Ease.InQuart;

    [Callable]
    public void DOFade()
    {
        Tween.KillAll(image); // the end of an earlier fade would hide the picture too soon
        image.GameObject.SetActive(true);
        image.Color = image.Color.WithAlpha(1);
        effect.StartLifetime = tm * ParticleLifetimes;
        effect.GameObject.SetActive(false);
        effect.GameObject.SetActive(true);
        Tween.Alpha(image, FaintestAlpha, tm).Ease(e).OnComplete(() => image.GameObject.SetActive(false));
    }
}
