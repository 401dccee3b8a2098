/// <summary>
/// Keeps stretched particles unseen until the effect has its place and scale. Their length is a multiple of their size, which follows the
/// world scale, so it stays in proportion without being changed.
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
