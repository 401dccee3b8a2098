namespace Engine;

public interface IRecording
{
    /// <summary>Ends the recording and returns all its samples, at <see cref="Microphone.SampleRate"/>.</summary>
    short[] Stop();
}
