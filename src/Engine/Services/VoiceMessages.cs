/*
 * Holds the voice service in use, a WebVoiceService until another is set.
 */
namespace Engine;

public static class VoiceMessages
{
    public static IVoiceService Service { get; set; } = new WebVoiceService();
}
