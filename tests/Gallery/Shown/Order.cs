using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class Order : GalleryScene
{
    public override string Name => "order";
    public override string Shows => "a rider, sprites and sparks between two panels";
    public override float SettleTime => 1;

    static readonly Color paper = new(0.98f, 0.95f, 0.86f), red = new(0.66f, 0.17f, 0.13f), teal = new(0.2f, 0.45f, 0.42f);

    public override void Build()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Background) = (true, 320, new(0.86f, 0.78f, 0.64f));
        (camera.Near, camera.Far) = (1, 5000);
        camera.Transform.Position = new(0, 0, -1000);

        Panel(camera, 100, new(-160, 40), new(560, 400), paper, "100");
        var rider = Puppet.Place(Puppet.Make(red), new(-40, -150, -200), Rotations.Euler(0, 150, 0), 150);
        rider.GetComponent<SkinnedMeshRenderer>()!.SortingOrder = 110;
        var horse = new GameObject("Horse");
        horse.Transform.Position = new(-40, -60, -200);
        horse.Transform.EulerAngles = new(0, 60, 0);
        horse.AddComponent<MeshFilter>().Mesh = Mesh.Box(default, new(230, 90, 70), new(0.5f, 0.35f, 0.25f));
        horse.AddComponent<MeshRenderer>().SortingOrder = 110;

        var shield = new GameObject("Shield").AddComponent<SpriteRenderer>();
        (shield.Sprite, shield.Color, shield.SortingOrder) = (new Sprite(Disc(), new(0, 0, 64, 64), new(0.5f, 0.5f), 0.5f), teal, 115);
        shield.Transform.Position = new(-130, -20, 0);

        var sparks = new GameObject("Sparks");
        sparks.SetActive(false);
        sparks.Transform.Position = new(30, -120, 0);
        sparks.Transform.EulerAngles = new(-90, 0, 0);
        var p = sparks.AddComponent<ParticleSystem>();
        (p.Rate, p.StartLifetime, p.StartLifetimeMax, p.StartSpeed, p.StartSpeedMax, p.StartSize, p.StartSizeMax) = (60, 0.8f, 1.4f, 150, 320, 12, 34);
        (p.ShapeRadius, p.ShapeAngle, p.StartColor, p.EndColor, p.SortingOrder) = (40, 20, new(1, 0.75f, 0.25f), new(1, 0.2f, 0.1f, 0), 120);
        sparks.SetActive(true);

        Panel(camera, 130, new(180, -110), new(420, 230), new(0.25f, 0.2f, 0.18f, 0.85f), "130");
    }

    static void Panel(Camera camera, int order, Vector2 at, Vector2 size, Color color, string title)
    {
        var canvas = GameObject.NewElement("Panel").AddComponent<Canvas>();
        (canvas.Camera, canvas.ReferenceHeight, canvas.SortingOrder) = (camera, 640, order);
        var box = GameObject.NewElement("Box", canvas.Transform);
        (box.Rect!.AnchoredPosition, box.Rect.SizeDelta) = (at, size);
        box.AddComponent<Image>().Color = color;
        var label = GameObject.NewElement("Title", box.Transform);
        (label.Rect!.AnchoredPosition, label.Rect.SizeDelta) = (new(0, size.Y / 2 - 30), new(size.X - 40, 40));
        var text = label.AddComponent<Text>();
        (text.text, text.FontSize, text.Color) = (title, 28, color.R > 0.5f ? red : paper);
    }

    static Texture2D Disc()
    {
        var t = new Texture2D(64, 64);
        for (int y = 0; y < 64; y++)
            for (int x = 0; x < 64; x++)
            {
                float r = Vector2.Distance(new(x + 0.5f, y + 0.5f), new(32));
                float shade = r is > 22 and < 26 || r < 6 ? 0.55f : 1;
                t.SetPixel(x, y, new(shade, shade, shade, Math.Clamp(31 - r, 0, 1)));
            }
        return t;
    }
}
