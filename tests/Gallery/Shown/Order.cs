/*
 * Builds a scene where sprites, models and particles stand at depth 0 and take sorting orders 2 to
 * 5 between two canvases. Build gets the rear canvas from Open, adds the world objects and ends
 * with a nested canvas of order 6. Square and Sparks take the order as an argument and return
 * their component, so Build can change it after the common set-up.
 */
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

/// <summary>This scene is drawn by one camera in one order: 1 canvas, 2 sprites, 3 models, 4 a sprite, 5 particles, 6 canvas.</summary>
sealed class Order : GalleryScene
{
    public override string Name => "order";
    public override string Shows => "sprites, models and particles between two canvases";
    public override float SettleTime => 1.5f;

    public override void Build()
    {
        var root = Open();
        // Open returns the canvas's rectangle, so the camera is read back from the canvas. It
        // moves to z -20 because the world objects stand at z 0.
        var camera = root.GameObject.GetComponent<Canvas>()!.Camera!;
        camera.Transform.Position = new(0, 0, -20);
        Box(root, "Back", 60, 60, 620, 400, Paper);
        Label(root, "1  the canvas behind", 90, 75, 500, 40, 24, Red);

        for (int i = 0; i < 6; i++)
        {
            Square(
                "2 tile",
                new(-2.4f + i * 0.9f, -0.6f - i % 2 * 0.35f),
                1.15f,
                i % 2 == 0 ? new(0.62f, 0.7f, 0.42f) : new(0.5f, 0.6f, 0.36f),
                2
            );
            // Tile and soldier share x and the stagger: for i = 3 both have x 0.3, with the tile
            // at y -0.95 and the soldier's origin at -1.25.
            var soldier = Clay.Soldier(i % 2 == 0 ? Red : new(0.36f, 0.37f, 0.53f), new(-2.4f + i * 0.9f, -0.9f - i % 2 * 0.35f, 0));
            soldier.Transform.LocalEulerAngles = new(10, 150 + i * 20, 0);
            // A model can have several renderers and each holds its own order, so the whole tree
            // is visited.
            foreach (var part in soldier.GetComponentsInChildren<Renderer>())
                part.SortingOrder = 3;
        }
        // Square first makes this 1 by 0.7; the new size stretches it from x -3.7 to 3.3, past the
        // soldiers at -2.4 to 2.1.
        Square("4 fence", new(-0.2f, -1.05f), 1, Gold, 4).Size = new(7, 0.3f);
        Sparks(new(1.1f, -1.2f, 0), 5).StartColor = new(1, 0.45f, 0.1f);

        var front = GameObject.NewElement("Front", root).AddComponent<Canvas>();
        // A nested canvas sorts with its parent unless it overrides that, so the 6 depends on this
        // flag.
        front.OverrideSorting = true;
        front.SortingOrder = 6;
        // Filling the root lets the positions below count from the same corner as those on the
        // rear canvas.
        front.Transform.GameObject.Rect!.Stretch();
        Box(front.Transform, "Sheet", 700, 330, 400, 220, Paper);
        Label(front.Transform, "6  the canvas in front", 725, 345, 360, 40, 24, Red);
        Label(
            front.Transform,
            "covers models, fence and sparks;\nthe fence covers the models' feet",
            725,
            390,
            360,
            80,
            18,
            Ink,
            TextAlignment.UpperLeft
        );
    }

    static SpriteRenderer Square(string name, Vector2 at, float size, Color color, int order)
    {
        var r = new GameObject(name).AddComponent<SpriteRenderer>();
        r.Sprite = Card;
        r.Color = color;
        r.SortingOrder = order;
        r.DrawMode = SpriteDrawMode.Sliced;
        r.Size = new(size, size * 0.7f);
        r.Transform.Position = new(at, 0);
        return r;
    }

    public static ParticleSystem Sparks(Vector3 at, int order)
    {
        var p = new GameObject("sparks").AddComponent<ParticleSystem>();
        p.Transform.Position = at;
        p.Transform.LocalEulerAngles = new(-90, 0, 0);
        p.StartLifetime = 0.8f;
        p.StartLifetimeMax = 1.6f;
        p.StartSpeed = 1.5f;
        p.StartSpeedMax = 3;
        p.StartSize = 0.08f;
        p.StartSizeMax = 0.22f;
        p.Rate = 80;
        p.GravityMin = 0.3f;
        p.GravityMax = 0.4f;
        p.ShapeRadius = 0.15f;
        p.ShapeAngle = 20;
        p.StartColor = Gold;
        p.EndColor = Red.WithAlpha(0);
        p.SortingOrder = order;
        return p;
    }
}
