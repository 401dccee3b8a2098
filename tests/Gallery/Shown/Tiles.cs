using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class Tiles : GalleryScene
{
    const int Side = 71;

    public override string Name => "tiles";
    public override string Shows => "5,000 tiles: drag to move, turn the wheel to come near";

    public override void Build()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize, camera.Background) = (true, 5, new(0.55f, 0.68f, 0.72f));
        camera.Transform.Position = new(0, 0, -20);
        camera.GameObject.AddComponent<Hand>();

        Texture2D page = Diamonds();
        var sprites = Enumerable.Range(0, 4).Select(i => new Sprite(page, new(i * 128, 0, 128, 64), new(0.5f, 0.5f), 100)).ToArray();
        for (int y = 0; y < Side; y++)
            for (int x = 0; x < Side; x++)
            {
                float height = MathF.Sin(x * 0.23f) + MathF.Cos(y * 0.19f) + MathF.Sin((x + y) * 0.11f);
                var tile = new GameObject("Tile").AddComponent<SpriteRenderer>();
                (tile.Sprite, tile.SortingOrder) = (sprites[height < -0.9f ? 0 : height < 0 ? 1 : height < 1.1f ? 2 : 3], x + y);
                tile.Transform.Position = new((x - y) * 0.64f, (Side - x - y) * 0.32f, 0);
            }
    }

    /// <summary>Four grounds side by side, with a darker lower edge.</summary>
    static Texture2D Diamonds()
    {
        Color[] colors = [new(0.36f, 0.55f, 0.6f), new(0.8f, 0.72f, 0.5f), new(0.56f, 0.64f, 0.38f), new(0.42f, 0.5f, 0.32f)];
        var t = new Texture2D(512, 64);
        for (int y = 0; y < 64; y++)
            for (int x = 0; x < 512; x++)
            {
                float edge = 64.5f - Math.Abs(x % 128 + 0.5f - 64) - Math.Abs(y + 0.5f - 32) * 2, shade = edge < 3 ? 0.88f : 1;
                var c = colors[x / 128];
                t.SetPixel(x, y, new(c.R * shade, c.G * shade, c.B * shade, Math.Clamp(edge, 0, 1)));
            }
        return t;
    }

    sealed class Hand : Component
    {
        Vector2 before;

        protected override void OnUpdate()
        {
            var camera = GetComponent<Camera>()!;
            if (Input.MouseHeld(0) && !Input.MouseDown(0))
            {
                var way = (before - Input.MousePosition) * (camera.OrthographicSize * 2 / Screen.Height);
                camera.Transform.Position += new Vector3(way, 0);
            }
            before = Input.MousePosition;
            camera.OrthographicSize = Math.Clamp(camera.OrthographicSize * MathF.Pow(0.9f, Input.ScrollDelta.Y), 1.5f, 14);
        }
    }
}
