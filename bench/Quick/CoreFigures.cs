/*
 * Measures World.Step on worlds filled with many objects, and the copying of one object tree.
 * Frame empties the world, runs a fill action and times the steps; Allocated builds on Frame and
 * then counts bytes instead. Both are also used by other figures, which pass their own fill
 * action. The world is shared static state, so a fill action must not empty it.
 */
using System.Numerics;
using Engine;

namespace Bench.Quick;

/// <summary>Whole frames of a world without a window, at 30 frames a second.</summary>
internal static class CoreFigures
{
    public static readonly Figure[] Figures =
    [
        new("frame with 10,000 idle components", 0.16, "ms", () => Frame(Idlers)),
        new("frame with 5,000 running tweens", 0.35, "ms", () => Frame(Moving)),
        new(
            "  bytes allocated a frame by both",
            0,
            "B",
            () =>
                Allocated(() =>
                {
                    // The two fills add to the same world, so 15,000 objects are live while the
                    // bytes are counted.
                    Idlers();
                    Moving();
                })
        ),
        new("copy of a template of 50 objects", 100, "µs", Copying),
    ];

    public static Reading Frame(Action fill)
    {
        Figure.EmptyWorld();
        fill();
        return Figure.Nanoseconds(n =>
            {
                // Runs exactly n times, and not at all for zero, because n is compared before it
                // is decremented.
                while (n-- > 0)
                    World.Step(1 / 30f);
            }) / 1e6;
    }

    public static Reading Allocated(Action fill)
    {
        // The reading is dropped on purpose. The call fills the world and steps it for a while, so
        // one-time allocations are over before bytes are counted.
        Frame(fill);
        return Figure.Bytes(frames =>
        {
            for (int i = 0; i < frames; i++)
                World.Step(1 / 30f);
        });
    }

    static Reading Copying()
    {
        Figure.EmptyWorld();
        var template = new GameObject("item");
        // Starts at 1 because the template's root is the first object: 1 + 49 children make 50.
        for (int i = 1; i < 50; i++)
            GameObject.NewElement("part", template.Transform).AddComponent<Idler>();
        return Figure.Nanoseconds(n =>
            {
                while (n-- > 0)
                    EngineObject.DestroyImmediate(GameObject.Instantiate(template));
                World.Step(0); // a frame drops destroyed components from its lists
            }) / 1000;
    }

    static void Idlers()
    {
        for (int i = 0; i < 10_000; i++)
            new GameObject().AddComponent<Idler>();
    }

    static void Moving()
    {
        // The tweens have a duration of 1, about 30 steps; looping back and forth keeps them
        // running however long the measurement takes.
        for (int i = 0; i < 5_000; i++)
            Tween.MoveLocal(new GameObject().Transform, new Vector3(1, 2, 3), 1).Loops(-1, yoyo: true);
    }

    public sealed class Idler : Component
    {
        int frames;

        protected override void OnUpdate() => frames++;
    }
}
