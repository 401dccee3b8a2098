/*
 * Measures how fast a word filter loads its dictionary, what that allocates, and how fast it masks
 * a line. Words seeds its random generator with 1, so the three figures work on the same words.
 * Load and Allocated fill new filters, while Mask fills one and reuses it.
 */
using kq.game.wordfilter;

namespace Bench.Quick;

/// <summary>The word filter with 10,000 words of 3,000 different Chinese characters.</summary>
internal static class WordFigures
{
    public static readonly Figure[] Figures =
    [
        new("word filter: load 10,000 words", 100, "ms", Load),
        new("  allocated by it", 20, "MB", () => Allocated()),
        new("word filter: mask 60 characters", 1000, "ns", Mask),
    ];

    static string[] Words()
    {
        var random = new Random(1);
        char[] alphabet = [.. Enumerable.Range(0x4E00, 20_000).Select(c => (char)c)];
        random.Shuffle(alphabet);
        // Words have 2 to 6 characters, since the upper bound 7 is exclusive, and a character may
        // repeat within a word.
        return [.. Enumerable.Range(0, 10_000).Select(_ => new string(random.GetItems(alphabet.AsSpan(0, 3000), random.Next(2, 7))))];
    }

    static Reading Load()
    {
        string[] words = Words();
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                    new WordFilter().LoadDict(words);
            }) / 1e6;
    }

    static double Allocated()
    {
        string[] words = Words();
        long before = GC.GetAllocatedBytesForCurrentThread();
        new WordFilter().LoadDict(words);
        return (GC.GetAllocatedBytesForCurrentThread() - before) / 1e6;
    }

    static Reading Mask()
    {
        string[] words = Words();
        var filter = new WordFilter();
        filter.LoadDict(words);
        // Starts with a whole word, so there is something to mask, and goes on with the last
        // characters of 60 words. That makes 62 to 66 characters, always enough for the cut to 60.
        string line = (words[0] + string.Concat(words.Take(60).Select(word => word[^1])))[..60];
        return Figure.Nanoseconds(n =>
        {
            while (n-- > 0)
                filter.replace(line);
        });
    }
}
