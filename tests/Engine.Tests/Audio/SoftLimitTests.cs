/*
 * Sends sine notes through a SoftLimit and compares what comes out with pure notes. The limiter
 * keeps state between calls, so a test's second note shows how it recovers from the first.
 */
namespace Engine.Tests;

public class SoftLimitTests
{
    const int Rate = 48_000;

    readonly SoftLimit limit = new();

    /// <summary>Returns one second of a stereo note, half as loud on the right.</summary>
    static float[] Note(float peak) =>
        [.. Enumerable.Range(0, 2 * Rate).Select(i => peak * MathF.Sin(MathF.Tau * (i / 2 % 120) / 120) / (1 + i % 2))];

    float[] Limited(float[] samples)
    {
        float[] result = [.. samples];
        limit.Apply(result, 2, Rate);
        return result;
    }

    [Theory]
    [InlineData(1.05f)]
    [InlineData(3)]
    [InlineData(40)]
    public void A_loud_note_stays_below_full_scale_and_keeps_its_shape(float peak)
    {
        float[] heard = Limited(Note(peak));
        float loudest = heard.Max(Math.Abs);
        Assert.InRange(loudest, 0.9f, 0.99f);
        // The first 480 samples, 5 ms of stereo, are left out, as the limiter is still settling
        // there.
        var settled = heard.Zip(Note(loudest), (sample, pure) => Math.Abs(sample - pure)).Skip(Rate / 100);
        Assert.InRange(settled.Max(), 0, 0.02f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(5)]
    [InlineData(float.NaN)]
    [InlineData(float.PositiveInfinity)]
    public void A_quiet_note_passes_untouched_soon_after_any_other(float earlierPeak)
    {
        Assert.All(Limited(Note(earlierPeak)), sample => Assert.InRange(sample, -1, 1));
        // The first half second may still be quieter; after it the samples must be exactly equal.
        Assert.Equal(Note(0.6f)[Rate..], Limited(Note(0.6f))[Rate..]);
    }
}
