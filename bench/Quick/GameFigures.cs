using System.Diagnostics;
using Gallery;
using Walks;

namespace Bench.Quick;

/// <summary>
/// Measures every place of the sample in the real game, at 1280 x 720: the first transition to the place, and its frames. Each place gets a
/// new process.
/// </summary>
internal static class GameFigures
{
    const string Shown = "GameObject.Find('Loading') == nil";
    const int OpeningFlightFrames = 40;

    public static readonly Figure[] All =
    [
        .. Of("court", 0.5, "Place.Back()", "Place.name == 'court'"),
        .. Of("trail", 0.5, "Place.Go('trail')", "Place.name == 'trail' and TrailPlace.HeroCell() ~= nil"),
        .. Of("battle", 2, "Battle.Challenge()", "Battle.running and Battle.units() == 8"),
        .. Of("home town", 0.5, "Place.Go('home')", "Place.name == 'home'"),
        .. Of("world map", 0.5, "Place.Go('world')", "Place.name == 'world'"),
        .. Of("campaign", 0.5, "Place.Go('campaign')", "Place.name == 'campaign'"),
        .. Of("hexagonal map", 0.5, "Place.Go('march')", "Place.name == 'march'"),
        .. Of("siege", 1, "Place.Go('fort')", "GameObject.Find('Building4') ~= nil", LandTroops),
    ];

    /// <param name="own">The most milliseconds of own work in a frame.</param>
    /// <param name="go">The Lua code that a tap on the place's building runs.</param>
    /// <param name="there">A Lua condition that is true once the place is loaded.</param>
    /// <param name="stir">Starts some activity in the place before its frames are measured.</param>
    static IEnumerable<Figure> Of(string place, double own, string go, string there, Action? stir = null)
    {
        double way = 0;
        var cost = new Lazy<FrameCost>(() =>
        {
            using var home = new Home(packaged: false, TimeProvider.System);
            return LoadedFrame.Measure(Enter, 1280, 720);
        });
        Figure[] figures =
        [
            new($"{place}: own work of a frame", own, "ms", () => new(cost.Value.Own, cost.Value.OwnSlow)),
            new("  its 99th percentile", 8, "ms", () => cost.Value.OwnSlowest),
            new("  the whole frame", 33, "ms", () => cost.Value.Whole),
            new("  allocated in a steady frame", null, "B", () => cost.Value.SteadyBytes),
            new("  draw calls", null, "", () => cost.Value.DrawCalls),
            new("  from the tap until it is shown", 1000, "ms", () => cost.IsValueCreated ? way : double.NaN),
        ];
        return figures.Select(figure => figure with { Process = place });

        void Enter()
        {
            Sample.EnterCourt();
            Sample.PlayUntil(Shown);
            var clock = Stopwatch.StartNew();
            Sample.Run(go);
            Sample.PlayUntil($"{there} and {Shown}");
            way = clock.Elapsed.TotalMilliseconds;
            stir?.Invoke();
        }
    }

    static void LandTroops()
    {
        // while the camera still flies in, press and release on the same cell are so far apart that they count as a drag
        Sample.PlayFrames(OpeningFlightFrames);
        foreach (string button in new[] { "b1", "b2" })
        {
            Tap("PlaceHud:" + button);
            Tap("@fort:landing");
        }
        Sample.PlayUntil("Siege.soldiers == 8");
    }

    static void Tap(string place)
    {
        foreach (bool down in new[] { true, false })
        {
            Engine.PushedInput.Button(Places.OnScreen(place)!.Value, down);
            Sample.PlayFrames(10);
        }
    }
}
