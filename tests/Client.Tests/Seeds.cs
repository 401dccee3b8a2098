using Xunit;

/// <summary>The seeds of tests that play random orders.</summary>
static class Seeds
{
    /// <summary>
    /// Returns the seeds from 1 to <paramref name="usual"/>. The environment variable can ask for another number of them, such as 500, or for a
    /// range, such as 279-279.
    /// </summary>
    public static TheoryData<int> Wanted(string variable, int usual)
    {
        int[] wanted = [.. (Environment.GetEnvironmentVariable(variable) ?? $"{usual}").Split('-').Select(int.Parse)];
        int first = wanted.Length > 1 ? wanted[0] : 1;
        return [.. Enumerable.Range(first, wanted[^1] - first + 1)];
    }
}
