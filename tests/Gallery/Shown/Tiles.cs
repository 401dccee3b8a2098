/*
 * Fills a square grid with sprites that share one generated diamond texture and differ only in
 * tint and place. Build sets up the camera, then lays the tiles once. After that only the Mover on
 * the camera's object works: each frame it changes the view, never the tiles.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

/// <summary>A map of diamond tiles. Drag to move, turn the wheel to zoom.</summary>
sealed class Tiles : GalleryScene
{
    const int Side = 71; // 5,041 tiles
    /// <summary>
    /// Has the 2:1 shape of the 128 by 64 texture from Diamond; the two must change together, or
    /// the tiles no longer meet.
    /// </summary>
    static readonly Vector2 cell = new(1.28f, 0.64f);

    public override string Name => "tiles";
    public override string Shows => "5,000 tiles that pan and zoom";

    public override void Build()
    {
        var camera = new GameObject("Main Camera").AddComponent<Camera>();
        camera.IsMain = true;
        camera.Orthographic = true;
        camera.OrthographicSize = 6;
        camera.Background = new(0.36f, 0.37f, 0.53f);
        // The middle tile (35, 35) lies at y = -22.4, and this gives -22.72, so the view opens
        // near the middle of the map.
        camera.Transform.Position = new(0, -Side * cell.Y / 2, -10);
        camera.GameObject.AddComponent<Mover>();
        var diamond = Diamond();
        Color grass = Color.FromBytes(0x9D, 0xB3, 0x6A);
        Color other = Color.FromBytes(0x7F, 0x9A, 0x55);
        Color road = Panel.Shade;
        Color water = Color.FromBytes(0x5B, 0x7F, 0x9A);
        for (int y = 0; y < Side; y++)
        for (int x = 0; x < Side; x++)
        {
            var tile = new GameObject("tile").AddComponent<SpriteRenderer>();
            // The river is three tiles wide and drifts one column every two rows, with a sine
            // wobble. In row 0 it covers x = 19 to 21, in row 10 x = 24 to 26.
            bool river = Math.Abs(x - y / 2 - 20 - (int)(3 * MathF.Sin(y * 0.3f))) < 2;
            tile.Sprite = diamond;
            // The road is tested first, so it runs across the river unbroken.
            tile.Color =
                x == 35 || y == 35 ? road
                : river ? water
                : (x * 7 + y * 13) % 5 < 2 ? other
                : grass;
            // A step in x goes half a cell right and down, a step in y half a cell left and down:
            // tile (1, 0) sits at (0.64, -0.32).
            tile.Transform.Position = new((x - y) * cell.X / 2, -(x + y) * cell.Y / 2, 0);
        }
    }

    static Sprite Diamond()
    {
        const int w = 128;
        const int h = 64;
        var texture = new Texture2D(w, h);
        for (int y = 0; y < h; y++)
        for (int x = 0; x < w; x++)
        {
            // Counts pixel rows from the slanted edge: about 31 in the centre, 0 on the edge,
            // negative outside. Below 2 the pixel is darkened as a rim, and alpha falls from 1 to
            // 0 between 0 and -1, which smooths the edge.
            float inside = (1 - Math.Abs(x + 0.5f - w / 2) / (w / 2) - Math.Abs(y + 0.5f - h / 2) / (h / 2)) * h / 2;
            float shade = inside < 2 ? 0.82f : 1;
            texture.SetPixel(x, y, new(shade, shade, shade, Math.Clamp(inside + 1, 0, 1)));
        }
        texture.Apply();
        return Sprite.Of(texture);
    }

    sealed class Mover : Component
    {
        protected override void OnUpdate()
        {
            var camera = GetComponent<Camera>()!;
            // Zoom multiplies, so each step changes the view by the same share: one step up takes
            // 6 to 5.4.
            camera.OrthographicSize = Math.Clamp(camera.OrthographicSize * MathF.Pow(0.9f, Input.ScrollDelta.Y), 2, 30);
            if (Input.TouchCount == 0 || Input.Touches[0].Phase != TouchPhase.Moved)
                return;
            // The view is twice OrthographicSize high, so this turns pixels into world units: at
            // size 6 and 600 pixels, 0.02 each. Subtracting it makes the map follow the finger.
            var move = Input.Touches[0].Delta * (camera.OrthographicSize * 2 / Screen.Height);
            Transform.Position -= new Vector3(move, 0);
        }
    }
}
