/// <summary>
/// Keeps stretched particles unseen until the effect has its position and scale. A particle's length is a multiple of its size, which
/// follows the world scale, so the length stays in proportion without being changed.
/// </summary>
[Authored]
public partial class ParticleLengthScale : Component
{
    public ParticleSystem?[] particles = [];

    protected override void OnCreated() => Show(false);

    protected override void OnStart() => Show(true);

    void Show(bool shown)
    {
        foreach (var system in particles)
            system?.RendererEnabled = shown;
    }
}
