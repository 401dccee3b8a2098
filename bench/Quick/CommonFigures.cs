/*
 * Times the static services Messenger, TimerManager2 and ConfigAsset in one list of figures.
 * Nothing is measured when the list is created: each entry holds a delegate that prepares its
 * state first, then hands a loop to Figure.Nanoseconds, which supplies the repeat count. Results
 * are in nanoseconds per repeat and are divided down to the unit named in the entry. The table
 * figures go through WithTables, which builds a database in a temporary folder, opens the shared
 * ConfigAsset.Instance on it and tears both down afterwards.
 */
using ContentBuilder;
using kq.config;

namespace Bench;

/// <summary>The basic services: event bus, timers and game tables.</summary>
internal static class CommonFigures
{
    public static Figure[] Figures =
    [
        new(
            "broadcast to 10 listeners",
            150,
            "ns",
            () =>
            {
                int sum = 0;
                for (int i = 0; i < 10; i++)
                {
                    // A copy declared inside the loop gives each listener its own value. Capturing
                    // i itself would make all ten listeners add 10, its value after the loop.
                    int own = i;
                    Messenger.AddListener<int>("bench", x => sum += x + own);
                }
                Reading time = Figure.Nanoseconds(count =>
                {
                    for (int i = 0; i < count; i++)
                        Messenger.Broadcast("bench", i);
                });
                Figure.EmptyWorld();
                return time;
            }
        ),
        new(
            "frame with 10,000 armed timers",
            700,
            "ns",
            () =>
            {
                for (int i = 0; i < 10_000; i++)
                {
                    // Belongs to one pass of the loop, so 10,000 separate closures are registered,
                    // each with its own counter.
                    int own = i;
                    TimerManager2.AddTimer(100_000_000, 0, () => own++);
                }
                Reading time = Figure.Nanoseconds(count =>
                {
                    for (int i = 0; i < count; i++)
                        TimerManager2.Tick();
                });
                Figure.EmptyWorld();
                return time;
            }
        ),
        new(
            "16,000 calls for the next frame",
            10,
            "ms",
            () =>
                Figure.Nanoseconds(count =>
                {
                    int sum = 0;
                    for (int i = 0; i < count; i++)
                    {
                        // One repeat is the whole batch: 16,000 calls are queued, then a single
                        // Tick follows. Dividing by 1e6 gives milliseconds per batch, so 10 ms
                        // would be 625 ns for each call.
                        for (int k = 0; k < 16_000; k++)
                        {
                            int own = k;
                            TimerManager2.CallNextFrame(() => sum += own);
                        }
                        TimerManager2.Tick();
                    }
                }) / 1e6
        ),
        new(
            "kept table row by key",
            50,
            "ns",
            () =>
                WithTables(assets =>
                {
                    // Stands outside the timed lambda and before it, so the loop times GetById
                    // alone with this setting already in force.
                    assets.SetCachableCfg(["SkillConfig", "SkillShowConfig", "EffectConfig"]);
                    return Figure.Nanoseconds(count =>
                    {
                        // The mask cycles through keys 1 to 8: i = 7 gives 8 and i = 8 gives 1
                        // again. All of them exist, as the tables hold ids 1 to 1000.
                        for (int i = 0; i < count; i++)
                            assets.GetById<SkillConfig>(1 + (i & 7));
                    });
                })
        ),
        new(
            "WordIdConfig row from the file",
            30,
            "µs",
            () =>
                WithTables(assets =>
                    Figure.Nanoseconds(count =>
                    {
                        // Walks ids 1 to 1000 and wraps: i = 999 asks for 1000, i = 1000 for 1. A
                        // key therefore comes back only after 999 others, and it always names a
                        // row that was written.
                        for (int i = 0; i < count; i++)
                            assets.GetById<WordIdConfig>(1 + i % 1000);
                    }) / 1000
                )
        ),
        new(
            "HeroConfig row from the file",
            250,
            "µs",
            () =>
                WithTables(assets =>
                    Figure.Nanoseconds(count =>
                    {
                        for (int i = 0; i < count; i++)
                            assets.GetById<HeroConfig>(1 + i % 1000);
                    }) / 1000
                )
        ),
        new(
            "all of HeroConfig, 1,000 rows",
            50,
            "ms",
            () =>
                WithTables(assets =>
                    Figure.Nanoseconds(count =>
                    {
                        // A repeat covers both GetAll calls, so the result is the time of the
                        // pair.
                        for (int i = 0; i < count; i++)
                        {
                            assets.GetAll<HeroConfig>();
                            assets.GetAll<Name1Config>();
                        }
                    }) / 1e6
                )
        ),
    ];

    /// <summary>Measures with game tables of 1,000 rows and all their columns.</summary>
    static Reading WithTables(Func<ConfigAsset, Reading> measure)
    {
        // Holds the CSV files and the database alike, so deleting this one folder removes
        // everything the measurement wrote.
        string folder = Directory.CreateTempSubdirectory("bench").FullName;
        try
        {
            foreach (var table in Tables.Catalogue().Where(t => t.Name is "HeroConfig" or "WordIdConfig" or "SkillConfig"))
            {
                // The query is lazy and runs when the file is written. Column 0 is the id, which
                // keeps keys unique. For id 7 and column 2, a text cell becomes "text 7 2", while
                // a number cell becomes "9", because id + i is added as integers before the empty
                // string makes it text. No value contains a comma, so no quoting is needed.
                var lines = Enumerable
                    .Range(1, 1000)
                    .Select(id =>
                        string.Join(
                            ',',
                            table.Columns.Select(
                                (c, i) =>
                                    i == 0 ? id + ""
                                    : c.Type.EndsWith("list") ? "1|20|300"
                                    : c.Type == "text" ? $"text {id} {i}"
                                    : id + i + ""
                            )
                        )
                    );
                // The column names form the first line, and the 1,000 rows follow in the same
                // column order.
                File.WriteAllLines($"{folder}/{table.Name}.csv", [string.Join(',', table.Columns.Select(c => c.Name)), .. lines]);
            }
            // The database is built from the CSV files just written, so this has to come after the
            // loop and before Open.
            Tables.Build(folder, folder + "/data.db");
            ConfigAsset.Instance.Open(folder + "/data.db");
            return measure(ConfigAsset.Instance);
        }
        finally
        {
            // Closes the database before its folder goes, since some systems refuse to delete an
            // open file. The finally block does this even when the measurement throws.
            ConfigAsset.Instance.Dispose();
            Directory.Delete(folder, true);
        }
    }
}
