using Engine;

namespace Walks;

/// <summary>What a walk says into the microphone: one note, for as long as it is recorded.</summary>
sealed class Tone : IRecording
{
    const double Hertz = 440;

    readonly float started = Time.UnscaledNow;

    public short[] Stop()
    {
        var samples = new short[(int)((Time.UnscaledNow - started) * Microphone.SampleRate)];
        for (int i = 0; i < samples.Length; i++)
            samples[i] = (short)(6000 * Math.Sin(Math.Tau * Hertz * i / Microphone.SampleRate));
        return samples;
    }
}
