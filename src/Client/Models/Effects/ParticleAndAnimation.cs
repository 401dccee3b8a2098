/// <summary>Starts the whole effect below its object, hidden parts included.</summary>
public partial class ParticleAndAnimation : Component
{
    [Callable]
    public void PlayOnce()
    {
        RestartAnimators(GameObject);
        PlayClips(GameObject);
        PlayParticles(GameObject);
        BeginDelays(GameObject);
    }

    /// <summary>
    /// Each animator's object is switched off before it is switched on, because switching on an
    /// object that is already active would change nothing. An animator object that was hidden ends
    /// up active too.
    /// </summary>
    internal static void RestartAnimators(GameObject effect)
    {
        foreach (var animator in effect.GetComponentsInChildren<Animator>(includeInactive: true))
        {
            animator.GameObject.SetActive(false);
            animator.GameObject.SetActive(true);
        }
    }

    internal static void PlayClips(GameObject effect)
    {
        foreach (var player in effect.GetComponentsInChildren<ClipPlayer>(includeInactive: true))
            player.Play();
    }

    internal static void PlayParticles(GameObject effect)
    {
        // The list already holds the nested systems, hidden ones included, so each is played by
        // itself. With children included, a system two levels down would be started again by each
        // system above it.
        foreach (var particles in effect.GetComponentsInChildren<ParticleSystem>(includeInactive: true))
            particles.Play(withChildren: false);
    }

    internal static void BeginDelays(GameObject effect)
    {
        foreach (var delay in effect.GetComponentsInChildren<Delay>(includeInactive: true))
            delay.begin();
    }
}
