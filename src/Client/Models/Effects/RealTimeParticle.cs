/// <summary>Keeps the particles and animators below this object moving while the game's clock stands.</summary>
[LuaVisible("RealTimeParticle")]
public partial class RealTimeParticle : Component
{
    ParticleSystem[] particle = [];
    Animator[] animator = [];
    float timeAtLastFrame;

    protected override void OnCreated()
    {
        particle = GetComponentsInChildren<ParticleSystem>();
        animator = GetComponentsInChildren<Animator>();
    }

    protected override void OnUpdate()
    {
        if (Time.Scale > 0 || particle.Length == 0)
            return;
        float now = Time.RealNow;
        float seconds = now - timeAtLastFrame;
        timeAtLastFrame = now;
        if (Time.Scale > -1e-6f)
            Advance(seconds);
        foreach (var animator in this.animator)
            animator.UnscaledTime = true;
    }

    void Advance(float seconds)
    {
        foreach (var system in particle)
        {
            system.Simulate(seconds, withChildren: false, restart: false);
            system.Play(withChildren: false);
        }
    }
}
