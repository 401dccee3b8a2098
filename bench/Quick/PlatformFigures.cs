/*
 * Times two jobs of the main thread: taking a batch of chat lines, and storing one icon in a cache
 * that knows many. Both run inside InNewFolder, which points Folders.Persistent at a new temporary
 * folder before the work begins, and empties the world before it restores the path and deletes the
 * folder. The samples are gathered with ToList inside that call, so that no work is left over for
 * a time when the folder is gone.
 */
using System.Diagnostics;
using Engine;

namespace Bench.Quick;

/// <summary>What chat lines and head icons cost on the main thread when there are many.</summary>
internal static class PlatformFigures
{
    const int Lines = 1000;

    public static readonly Figure[] Figures =
    [
        new("1,000 private chat lines in a frame, with a history of 2,000", 100, "ms", TakeChatLines),
        new("keep a new head icon beside 20,000 others", 1, "ms", KeepIcon),
    ];

    static Reading TakeChatLines() =>
        InNewFolder(_ =>
        {
            var chats = ChatManager.GetInst();
            chats.maxchatnum = 2 * Lines;
            return Reading.Of(Enumerable.Range(0, 7).Select(_ => Milliseconds(() => TakeLines(chats))).Skip(2).ToList());
        });

    /// <summary>Takes the lines, and runs the next frame: it may have to write what has come.</summary>
    static void TakeLines(ChatManager chats)
    {
        for (int i = 0; i < Lines; i++)
            chats.SetChatInfo(new ChatInfo(i, "friend", 1, "a line of usual length, with 林泽 in it", "12:00"));
        World.Step(0.01f);
    }

    static Reading KeepIcon() =>
        InNewFolder(folder =>
        {
            const int Kept = 20_000;
            Directory.CreateDirectory(folder + "/img");
            // A lazy query: it runs once for the index and again for the files, and builds equal
            // entries both times.
            var entries = Enumerable.Range(0, Kept).Select(i => new IconCofng($"?userid={i}&zoneid=1&myid=9", i + ".png", "1"));
            File.WriteAllText(folder + "/index", string.Concat(entries.Select(Format)));
            foreach (var entry in entries)
                File.WriteAllText($"{folder}/img/{entry.fileName}", "");
            var cache = new PictureCache(folder + "/img/", folder + "/index", Parse, Format);
            // Waits until the cache has opened, so that the samples time Store alone.
            cache.Open().Wait();
            byte[] picture = new byte[10_000];
            return Reading.Of(
                Enumerable
                    .Range(Kept, 100)
                    .Select(i => Milliseconds(() => cache.Store(new IconCofng("?userid=" + i, i + ".png", "1"), picture)))
                    .ToList()
            );
        });

    static string Format(IconCofng entry) => $"{entry.msg},{entry.fileName},{entry.tm}\n";

    /// <summary>
    /// Splits at the newline and commas that Format writes, so "?userid=5,5.png,1" gives three
    /// fields. The empty piece after the last newline has one field, and the length check drops it.
    /// </summary>
    static IEnumerable<IconCofng> Parse(string index) =>
        index.Split('\n').Select(line => line.Split(',')).Where(fields => fields.Length == 3).Select(f => new IconCofng(f[0], f[1], f[2]));

    static double Milliseconds(Action work)
    {
        long start = Stopwatch.GetTimestamp();
        work();
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    static Reading InNewFolder(Func<string, Reading> measure)
    {
        string before = Folders.Persistent;
        string folder = Directory.CreateTempSubdirectory().FullName;
        Folders.Persistent = folder;
        Reading reading = measure(folder);
        Figure.EmptyWorld();
        Folders.Persistent = before;
        Directory.Delete(folder, true);
        return reading;
    }
}
