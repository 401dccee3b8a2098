namespace Engine;

/// <summary>Uniform random numbers from one source with a settable seed.</summary>
public static class Rng
{
    static Random source = new();

    public static void Seed(int seed) => source = new Random(seed);

    /// <summary>Returns a random float; both ends are included.</summary>
    public static float Range(float min, float max) => min + (max - min) * (source.Next(1 << 24) / (float)((1 << 24) - 1));

    /// <summary>Returns a random integer; the upper end is excluded.</summary>
    public static int Range(int min, int max) => max > min ? source.Next(min, max) : min;
}
