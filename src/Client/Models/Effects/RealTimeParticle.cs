/// <summary>Keeps the particles and animators below this object moving while the game's clock stands.</summary>
[LuaVisible("RealTimeParticle")]
public partial class RealTimeParticle : Component
{
    ParticleSystem[] _particle = [];
    Animator[] _animator = [];
    float _timeAtLastFrame;

    protected override void OnCreated()
    {
        _particle = GetComponentsInChildren<ParticleSystem>();
        _animator = GetComponentsInChildren<Animator>();
    }

    protected override void OnUpdate()
    {
        if (Time.Scale > 0 || _particle.Length == 0)
            return;
        float now = Time.RealNow;
        float seconds = now - _timeAtLastFrame;
        _timeAtLastFrame = now;
        if (Time.Scale > -1e-6f)
            Advance(seconds);
        foreach (var animator in _animator)
            animator.UnscaledTime = true;
    }

    void Advance(float seconds)
    {
        foreach (var system in _particle)
        {
            system.Simulate(seconds, withChildren: false, restart: false);
            system.Play(withChildren: false);
        }
    }
}
