using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

/// <summary>More than the game ever shows at once: what a frame costs.</summary>
sealed class Load : GalleryScene
{
    const int Sprites = 20_000, Models = 50, Labels = 200;

    public override string Name => "load";
    public override string Shows => $"{Sprites:N0} sprites, {Models} models, {Labels} labels and a panel; measure it with --bench";

    public override void Build()
    {
        var root = Open();
        var camera = root.GameObject.GetComponent<Canvas>()!.Camera!;
        camera.Transform.Position = new(0, 0, -20);
        float width = 3.2f * camera.Aspect;
        var picture = Sprite.Of(Card.Texture);
        for (int i = 0; i < Sprites; i++)
        {
            var s = new GameObject("sprite").AddComponent<SpriteRenderer>();
            (s.Sprite, s.SortingOrder) = (picture, 1);
            s.Color = (i % 3) switch { 0 => new(0.62f, 0.7f, 0.42f), 1 => new(0.5f, 0.6f, 0.36f), _ => new(0.36f, 0.37f, 0.53f) };
            s.Transform.Position = new((i * 0.61803f % 1 * 2 - 1) * width, i / (float)Sprites * 6.4f - 3.2f, 0);
            s.Transform.LocalScale = new(0.25f);
        }
        for (int i = 0; i < Models; i++)
        {
            var block = new Clay().Box(new(0, 0.3f, 0), new(0.3f, 0.5f, 0.3f), i % 2 == 0 ? Red : Gold).Box(new(0, 0.7f, 0), new(0.24f, 0.22f, 0.24f), Paper)
                .Place("model", new((i % 10 - 4.5f) * 1.1f, i / 10 * 1.1f - 2.6f, 0));
            block.Transform.LocalEulerAngles = new(10, i * 20, 0);
            block.GetComponent<Renderer>()!.SortingOrder = 2;
        }
        var front = GameObject.NewElement("Front", root).AddComponent<Canvas>();
        front.GameObject.Rect!.Stretch();
        (front.OverrideSorting, front.SortingOrder) = (true, 3);
        for (int i = 0; i < Labels; i++) Label(front.Transform, "雁回关 " + i, 10 + i % 10 * 112, 8 + i / 10 * 31, 110, 28, 18, Paper);
        var sheet = Box(front.Transform, "Sheet", 380, 200, 380, 240, Paper);
        Label(sheet.Transform, "Panel", 0, 20, 380, 40, 30, Red, TextAlignment.MiddleCenter);
        for (int i = 0; i < 4; i++) Button(sheet.Transform, $"{i + 1}", 30 + i * 82, 150, 74, 54);
    }
}
