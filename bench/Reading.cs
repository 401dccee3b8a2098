namespace Bench;

/// <summary>The result of a measurement. A single sample or a count has no percentile.</summary>
internal readonly record struct Reading(double Median, double? Percentile95 = null)
{
    public static Reading Of(IEnumerable<double> samples)
    {
        double[] sorted = [.. samples.Order()];
        return new(sorted[sorted.Length / 2], sorted[(int)Math.Ceiling(sorted.Length * 0.95) - 1]);
    }

    public static implicit operator Reading(double single) => new(single);

    public static Reading operator /(Reading reading, double by) => new(reading.Median / by, reading.Percentile95 / by);
}
