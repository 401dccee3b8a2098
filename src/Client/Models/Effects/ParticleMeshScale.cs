/// <summary>Divides the start size of particles by the world scale of this object. The particles wait while that scale is 0.</summary>
public partial class ParticleMeshScale : Component
{
    [Authored]
    public ParticleSystem?[] particles = [];

    (float Min, float Max)[] origVal = [];
    WorldScaleWatch watch = new();
    bool playing;

    protected override void OnCreated()
    {
        // Sizes are read once, so every later division starts from them: size 2 gives 0.5 at scale
        // 4, then 1 at scale 2. A null entry becomes (0, 0), which keeps both arrays on the same
        // index.
        origVal = Array.ConvertAll(particles, system => (system?.StartSize ?? 0, system?.StartSizeMax ?? 0));
        foreach (var system in particles)
            system?.Stop();
    }

    protected override void OnStart() => FollowScale();

    protected override void OnUpdate() => FollowScale();

    void FollowScale()
    {
        // Zero is tested first, so the watch does not record it and nothing is divided by it.
        if (Transform.LossyScale.X == 0 || !watch.HasChanged(Transform, out float scale))
            return;
        for (int i = 0; i < origVal.Length; i++)
        {
            if (particles[i] is not { } system)
                continue;
            system.StartSize = origVal[i].Min / scale;
            system.StartSizeMax = origVal[i].Max / scale;
            // Only the first pass starts the systems; later passes just change sizes.
            if (!playing)
                system.Play();
        }
        playing = true;
    }
}
