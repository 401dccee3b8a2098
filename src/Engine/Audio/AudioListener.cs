namespace Engine;

/// <summary>The volume and the pause switch for all sounds together.</summary>
public sealed class AudioListener : Component
{
    public static float Volume { get; set; } = 1;
    public static bool Paused { get; set; }
}
