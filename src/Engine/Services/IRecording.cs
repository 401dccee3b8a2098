namespace Engine;

public interface IRecording
{
    /// <summary>Ends it and returns all that was heard, at <see cref="Microphone.SampleRate"/>.</summary>
    short[] Stop();
}
