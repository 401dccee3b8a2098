/*
 * Renders one note through Tune.Render and checks its pitch and its mean level, using Strength to
 * measure how much of a given frequency the samples hold.
 */
using System.Runtime.InteropServices;

namespace ContentBuilder.Tests;

public class TuneTests : ContentTest
{
    const int Rate = 22050;
    const int WaveHeader = 44;

    [Theory]
    [InlineData("pluck", "D3", 146.83)]
    [InlineData("pluck", "B4", 493.88)]
    [InlineData("pluck", "E5", 659.26)]
    [InlineData("blown", "A3", 220)]
    public void A_note_is_in_tune_and_swings_around_zero(string voice, string note, double hertz)
    {
        Write("note.sound.txt", $"voice {voice}\n0 {note} 1 4");
        byte[] wave = Tune.Render(Path.Combine(Content, "note.sound.txt"));
        // Skips the header and the first 0.2 s (4410 samples), then keeps the next half second
        // (11025 samples).
        short[] held = MemoryMarshal.Cast<byte, short>(wave.AsSpan(WaveHeader)).Slice(Rate / 5, Rate / 2).ToArray();

        // Tries a semitone either way in steps of one cent; 1200 cents double the frequency.
        int centsOff = Enumerable.Range(-100, 201).MaxBy(cents => Strength(held, hertz * Math.Pow(2, cents / 1200.0)));
        Assert.InRange(centsOff, -5, 5);
        Assert.InRange(held.Average(sample => sample), -100, 100);
    }

    static double Strength(short[] samples, double hertz)
    {
        var sum = Complex.Zero;
        foreach (var (i, sample) in samples.Index())
            sum += Complex.FromPolarCoordinates(sample, Math.Tau * hertz * i / Rate);
        return sum.Magnitude;
    }
}
