/*
 * Fills a world with many objects of one kind to load the renderer. Army copies two inactive
 * puppet templates into a grid and gives each copy a March that swings its legs. Swarm makes
 * sprites and hands them to one Swarming component, which moves them and switches some off and on
 * in each frame.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

/// <summary>Worlds with very many of one thing, for measuring.</summary>
static class Crowds
{
    /// <summary>Marching puppets with shadows, each drawn in one go.</summary>
    public static void Army(int figures = 120)
    {
        const int Columns = 15;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.FieldOfView = 30;
        camera.Background = new(0.62f, 0.7f, 0.42f);
        camera.Transform.Position = new(0, 17, -22);
        camera.Transform.LookAt(Vector3.Zero);
        LightMaps.Shadows = true;
        // Two templates, one per cloth colour; they stay inactive themselves, so just their copies
        // are seen.
        GameObject[] sides = [Puppet(Panel.Red), Puppet(Panel.Gold)];
        for (int i = 0; i < figures; i++)
        {
            // Columns / 2 is 7 in whole numbers, so columns 0 to 6 are red and 7 to 14 gold,
            // turned towards each other.
            int side = i % Columns < Columns / 2 ? 0 : 1;
            // Centres 15 columns and 8 rows, which fits 120 figures. Figure 17 is in column 2 and
            // row 1, at x = -7 and z = -4.25.
            var place = new Vector3((i % Columns - 7) * 1.4f, 0, (i / Columns - 3.5f) * 1.7f);
            var figure = GameObject.Instantiate(sides[side], place, Rotations.Euler(0, side == 0 ? 110 : 250, 0));
            // A copy of an inactive template starts inactive too.
            figure.SetActive(true);
            figure.AddComponent<March>().Phase = i * 0.13f;
        }
    }

    /// <summary>Sprites that all move; in each frame some go to a pool, and those of the frame before come back.</summary>
    public static void Swarm(int sprites = 20_000, int changing = 100)
    {
        const int Columns = 200;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.Transform.Position = new(0, 0, -20);
        var dot = new Sprite(Texture2D.White, new(0, 0, 1, 1), new(0.5f, 0.5f), 25);
        var swarm = new GameObject("Swarm").AddComponent<Swarming>();
        swarm.Changing = changing;
        for (int i = 0; i < sprites; i++)
        {
            var member = new GameObject("Dot");
            member.AddComponent<SpriteRenderer>().Sprite = dot;
            // A grid with steps of 0.08: 20,000 sprites make 100 rows, from -8 to 7.92 across and
            // from -4 to 3.92 up.
            member.Transform.Position = new(i % Columns * 0.08f - 8, i / Columns * 0.08f - 4, 0);
            swarm.Members.Add(member.Transform);
        }
    }

    /// <summary>
    /// Replaces the separate renderers of a soldier's parts with a single one at the root, so that
    /// a figure is drawn in one go. The parts remain as joints.
    /// </summary>
    static GameObject Puppet(Color cloth)
    {
        var puppet = Clay.Soldier(cloth, default);
        puppet.SetActive(false);
        var parts = new List<MeshRenderer>();
        // The true includes inactive objects, needed because the puppet was switched off just
        // before.
        puppet.GetComponentsInChildren(parts, true);
        parts.ForEach(EngineObject.DestroyImmediate);
        puppet.AddComponent<SkinnedMeshRenderer>().SharedMaterial = Clay.Look;
        return puppet;
    }

    sealed class March : Component
    {
        public float Phase;
        Transform left = null!;
        Transform right = null!;

        protected override void OnStart()
        {
            // Needs the object names that Clay.Soldier gives.
            left = Transform.Find("Bip001/Bip001 L Thigh")!;
            right = Transform.Find("Bip001/Bip001 R Thigh")!;
        }

        protected override void OnUpdate()
        {
            // Up to 30 degrees each way, with the legs opposed. Phase is in seconds; a step of
            // 0.13 puts neighbours 0.78 radians apart, so they do not march as one.
            float swing = MathF.Sin((Time.Now + Phase) * 6) * 30;
            left.LocalRotation = Rotations.Euler(swing, 0, 0);
            right.LocalRotation = Rotations.Euler(-swing, 0, 0);
        }
    }

    sealed class Swarming : Component
    {
        public readonly List<Transform> Members = [];
        public int Changing;
        readonly List<GameObject> pooled = [];
        /// <summary>
        /// A fixed seed, so each run picks the same members and measurements can be compared.
        /// </summary>
        readonly Random random = new(5);

        protected override void OnUpdate()
        {
            var step = new Vector3(MathF.Cos(Time.Now) * Time.Delta * 0.3f, 0, 0);
            foreach (var member in Members)
                member.LocalPosition += step;
            // Last frame's members return before new ones are picked, so the pool does not grow.
            foreach (var member in pooled)
                member.SetActive(true);
            pooled.Clear();
            for (int i = 0; i < Changing; i++)
            {
                // Needs at least one member. The same one may be drawn twice, and then fewer than
                // Changing are hidden. The pool was just cleared, so index i is the entry added
                // here.
                pooled.Add(Members[random.Next(Members.Count)].GameObject);
                pooled[i].SetActive(false);
            }
        }
    }
}
