/*
 * Builds a crowded map to put load on rendering: two layers of sprite tiles, walking puppets, name
 * labels and a canvas panel. Build makes the camera and atlases, lays the tiles, copies one
 * inactive puppet many times, adds the names, then the panel and the event system, and returns the
 * camera. The upper tiles, puppets and names all take sorting orders from 1000 up, so they
 * interleave instead of forming separate layers. Once built, only the Walk components move
 * anything.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

/// <summary>A full map: two layers of sprites, walking puppets and their names in between, and a panel over it.</summary>
static class LoadedWorld
{
    static readonly Color[] colors = [new(0.75f, 0.2f, 0.17f), new(0.2f, 0.45f, 0.42f), new(0.85f, 0.65f, 0.25f), new(0.35f, 0.3f, 0.5f)];

    public static Camera Build(int sprites = 20_000, int models = 50, int labels = 200)
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.OrthographicSize = 3.6f;
        camera.Background = new(0.93f, 0.88f, 0.76f);
        camera.Transform.Position = new(0, 0, -20);

        // Each layer is a square, so the count is rounded down: 20,000 gives 100 a side and
        // exactly 20,000 tiles, while 1,000 gives 22 a side and 968. Below 2 there are no tiles.
        int side = (int)MathF.Sqrt(sprites / 2f);
        float cell = 12.7f / side;
        Texture2D[] atlases = [Atlas(1), Atlas(2), Atlas(3), Atlas(4)];
        for (int layer = 0; layer < 2; layer++)
        for (int y = 0; y < side; y++)
        for (int x = 0; x < side; x++)
            AddSprite(atlases, layer, x, y, side, cell);

        var puppet = Puppet();
        // The fixed seed puts the puppets in the same places on each run.
        var random = new Random(5);
        for (int i = 0; i < models; i++)
        {
            float y = 3.2f - i * 6.6f / models;
            var place = new Vector3(random.NextSingle() * 12 - 6, y, 0);
            var model = GameObject.Instantiate(puppet, place, Rotations.Euler(-35, 130 + i * 20, 0));
            model.Transform.LocalScale = new(0.55f);
            model.SetActive(true);
            // Lower puppets are drawn later. The step of 4 matches the upper tiles at the default
            // counts: puppet 25 stands at y = -0.1 with order 1100, and tile row 50 lies at y = 0
            // with the same order.
            model.GetComponent<SkinnedMeshRenderer>()!.SortingOrder = 1000 + i * 4;
            model.AddComponent<Walk>().Phase = i * 0.13f;
        }
        for (int i = 0; i < labels; i++)
        {
            var label = new GameObject("Name").AddComponent<WorldText>();
            // Cuts one of five two-character names out of the string: i = 7 takes characters 4 and
            // 5, and the number is 7 * 37 = 259. The numbers do not repeat below 1,000 labels, so
            // each text is different.
            label.Text =
                $"<color=#9c2b22>{"关羽张飞赵云马超黄忠"[i % 5 * 2]}{"关羽张飞赵云马超黄忠"[i % 5 * 2 + 1]}</color> {i * 37 % 1000}";
            label.FontSize = 11;
            label.SortingOrder = 1000 + i;
            label.Color = new(0.15f, 0.12f, 0.1f);
            label.Transform.Position = new(i % 20 * 0.62f - 6, i / 20 * 0.7f - 3.2f, 0);
        }
        AddPanel(camera);
        new GameObject("EventSystem").AddComponent<EventSystem>();
        return camera;
    }

    static void AddSprite(Texture2D[] atlases, int layer, int x, int y, int side, float cell)
    {
        // For x = 3, y = 2, layer 1 this is 50, so column 2 and row 6 of the atlas, at pixel (64,
        // 192).
        int picture = (x * 7 + y * 13 + layer * 3) % 64;
        var r = new GameObject("Tile").AddComponent<SpriteRenderer>();
        r.Sprite = new Sprite(
            atlases[layer * 2 + (x + y) % 2],
            new(picture % 8 * 32, picture / 8 * 32, 32, 32),
            new(0.5f, 0.5f),
            32 / (layer == 0 ? cell : cell * 0.4f)
        );
        r.SortingOrder = layer == 0 ? y : 1000 + 2 * y;
        // Rows are half a cell apart while lower tiles are a full cell high, so they overlap; the
        // sorting order rises with y to put the nearer row in front.
        r.Transform.Position = new((x - side / 2f) * cell, (side / 2f - y) * cell * 0.5f, 0);
    }

    static void AddPanel(Camera camera)
    {
        var canvas = GameObject.NewElement("Panel").AddComponent<Canvas>();
        canvas.Camera = camera;
        canvas.ReferenceHeight = 640;
        canvas.SortingOrder = 1100;
        for (int i = 0; i < 40; i++)
        {
            var part = GameObject.NewElement("Part", canvas.Transform);
            part.Rect!.SizeDelta = i == 0 ? new(420, 210) : new(34, 34);
            // Part 0 is the background. The other 39 form rows of ten, 40 apart: part 1 is at
            // (-180, 60), part 39 at (140, -60).
            part.Rect.AnchoredPosition = i == 0 ? default : new((i - 1) % 10 * 40 - 180, 60 - (i - 1) / 10 * 40);
            part.AddComponent<Image>().Color = i == 0 ? new(0.98f, 0.95f, 0.86f, 0.9f) : colors[i % 4];
        }
    }

    static Texture2D Atlas(int seed)
    {
        var t = new Texture2D(256, 256);
        for (int y = 0; y < 256; y++)
        for (int x = 0; x < 256; x++)
        {
            int dx = Math.Abs(x % 32 - 16);
            int dy = Math.Abs(y % 32 - 16);
            int which = x / 32 * 5 + y / 32 * 3 + seed;
            // A diamond twice as wide as high in each 32-pixel field, with a dark rim where the
            // sum is 15 or 16. Pixels outside it are not written.
            if (dx + dy * 2 < 17)
                t.SetPixel(x, y, dx + dy * 2 > 14 ? new(0.15f, 0.12f, 0.1f) : Color.Lerp(colors[which % 4], Color.White, which % 7 / 10f));
        }
        return t;
    }

    /// <summary>Makes a puppet with legs, arms, body and head as blocks.</summary>
    static GameObject Puppet()
    {
        var puppet = new GameObject("Puppet");
        var hips = Joint("Bip001", puppet.Transform, new(0, 0.9f, 0), default, default, default);
        var spine = Joint("Spine", hips, new(0, 0.1f, 0), new(0, 0.3f, 0), new(0.5f, 0.65f, 0.3f), colors[0]);
        var head = Joint("Head", spine, new(0, 0.7f, 0), new(0, 0.15f, 0), new(0.32f, 0.34f, 0.32f), new(0.95f, 0.8f, 0.65f));
        Joint("Hair", head, new(0, 0.36f, 0), default, new(0.38f, 0.12f, 0.38f), new(0.2f, 0.17f, 0.15f));
        foreach (int side in new[] { -1, 1 })
        {
            string name = side < 0 ? "L_" : "R_";
            Joint(name + "Arm", spine, new(0.3f * side, 0.5f, 0), new(0, -0.25f, 0), new(0.14f, 0.55f, 0.16f), colors[2]);
            Joint(name + "Leg", hips, new(0.13f * side, 0, 0), new(0, -0.45f, 0), new(0.2f, 0.9f, 0.22f), colors[3]);
        }
        // Switched off before the renderer is added, so the template itself does not appear; Build
        // activates each copy.
        puppet.SetActive(false);
        puppet.AddComponent<SkinnedMeshRenderer>();
        return puppet;
    }

    /// <summary>
    /// Places the joint by "place" and its block by "at", relative to the joint. A leg block 0.9
    /// high at -0.45 hangs from the hip, so turning the joint swings it from its top. A default
    /// size gives a joint without a mesh.
    /// </summary>
    static Transform Joint(string name, Transform parent, Vector3 place, Vector3 at, Vector3 size, Color color)
    {
        var joint = new GameObject(name).Transform;
        joint.SetParent(parent, false);
        joint.LocalPosition = place;
        if (size != default)
            joint.GameObject.AddComponent<MeshFilter>().Mesh = Mesh.Box(at, size, color);
        return joint;
    }

    sealed class Walk : Component
    {
        public float Phase;
        Transform[] limbs = [];

        /// <summary>
        /// The paths must match the joint names in Puppet. The order matters too: even entries
        /// swing one way and odd ones the other, so the left leg moves with the right arm.
        /// </summary>
        protected override void OnStart() =>
            limbs = [.. new[] { "L_Leg", "R_Leg", "Spine/R_Arm", "Spine/L_Arm" }.Select(n => Transform.Find("Bip001/" + n)!)];

        protected override void OnUpdate()
        {
            // Swings up to 35 degrees either way, about once a second; Phase keeps the puppets out
            // of step.
            float swing = MathF.Sin((Time.Now + Phase) * 6) * 35;
            for (int i = 0; i < limbs.Length; i++)
                limbs[i].LocalRotation = Rotations.Euler(i % 2 == 0 ? swing : -swing, 0, 0);
        }
    }
}
