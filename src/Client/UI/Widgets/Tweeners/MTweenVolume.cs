/// <summary>
/// Tweens the volume of the object's audio source, which is off while nothing could be heard.
/// Nothing here uses it; kept for templates, which can name it.
/// </summary>
public partial class MTweenVolume : MTweenValue<float>
{
    AudioSource? audioSource;

    public MTweenVolume() => from = to = 1;

    public override float value
    {
        get => Source?.Volume ?? 0;
        set
        {
            if (Source is { } source)
                source.Volume = value;
        }
    }

    public static MTweenVolume Begin(GameObject go, float duration, float targetVolume) => Begin<MTweenVolume>(go, duration, targetVolume);

    protected override void OnUpdate(float factor, bool isFinished)
    {
        value = float.Lerp(from, to, factor);
        if (audioSource != null)
            audioSource.Enabled = audioSource.Volume > 0.01f;
    }

    AudioSource? Source
    {
        get
        {
            if (audioSource != null)
                return audioSource;
            audioSource = GetComponent<AudioSource>();
            if (audioSource != null)
                return audioSource;
            Log.Error($"TweenVolume needs an AudioSource to work with ({Name})");
            Enabled = false;
            return null;
        }
    }
}
