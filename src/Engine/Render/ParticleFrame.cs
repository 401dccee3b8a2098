namespace Engine;

/// <summary>Particles and trails of a frame.</summary>
internal static class ParticleFrame
{
    public static void Run() { }
    public static void Reset() { }
}
