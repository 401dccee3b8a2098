namespace Engine;

/// <summary>What reaches the ear: the loudness of everything.</summary>
public sealed class AudioListener : Component
{
    public static float Volume { get; set; } = 1;
    public static bool Paused { get; set; }
}
