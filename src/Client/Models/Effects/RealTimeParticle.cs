/// <summary>Keeps the particles and animators below this object moving while the game's clock stands.</summary>
[LuaVisible("RealTimeParticle")]
public partial class RealTimeParticle : Component
{
    ParticleSystem[] particles = [];
    Animator[] animators = [];
    float timeAtLastFrame;

    protected override void OnCreated()
    {
        // Both arrays are filled once, so parts added below this object later are not driven.
        particles = GetComponentsInChildren<ParticleSystem>();
        animators = GetComponentsInChildren<Animator>();
    }

    protected override void OnUpdate()
    {
        if (Time.Scale > 0 || particles.Length == 0)
            return;
        // The real clock is needed because the game's clock yields no elapsed time while it
        // stands.
        float now = Time.RealNow;
        float seconds = now - timeAtLastFrame;
        timeAtLastFrame = now;
        // The scale is 0 or less here, so this admits 0 and tiny negative values; at -1 the
        // particles are not advanced.
        if (Time.Scale > -1e-6f)
            Advance(seconds);
        foreach (var animator in animators)
            animator.UnscaledTime = true;
    }

    void Advance(float seconds)
    {
        foreach (var system in particles)
        {
            // Continues from the current state; nested systems have their own turn in the loop.
            system.Simulate(seconds, withChildren: false, restart: false);
            system.Play(withChildren: false);
        }
    }
}
