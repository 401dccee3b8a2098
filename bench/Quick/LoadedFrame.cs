using Engine;
using Gallery;
using Gallery.Shown;

namespace Bench.Quick;

/// <summary>Whole frames of a full map. What the graphics driver takes is left out: without a card it draws by itself.</summary>
internal static class LoadedFrame
{
    public static (Reading Milliseconds, long Bytes) Measure()
    {
        if (
            GameWindow.Open(
                new GameOptions
                {
                    Offscreen = true,
                    Width = 320,
                    Height = 180,
                }
            ) is
            { } fault
        )
            throw new InvalidOperationException(fault);
        var cost = FrameCost.Of(() => LoadedWorld.Build());
        GameWindow.Close();
        return (new Reading(cost.Own, cost.OwnSlow), cost.Bytes);
    }
}
