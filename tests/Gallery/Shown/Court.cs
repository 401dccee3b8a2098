/*
 * Builds a courtyard from plain blocks, with three stepped halls and two rows of puppets under a
 * shadow-casting sun. Build makes everything once; after that Flight, which sits on the camera's
 * object, moves the view and draws the fade. Its one clock, seconds, drives both the path and the
 * darkness.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class Court : GalleryScene
{
    public override string Name => "court";
    public override string Shows => "a 3D scene: shadows, a camera on its path, a fade at the start";
    /// <summary>
    /// Longer than the one second that the fade takes.
    /// </summary>
    public override float SettleTime => 1.5f;

    static readonly Color sand = new(0.87f, 0.78f, 0.6f), stone = new(0.7f, 0.66f, 0.6f), wood = new(0.62f, 0.2f, 0.15f), tiles = new(0.24f, 0.36f, 0.36f);

    public override void Build()
    {
        LightMaps.Shadows = true;
        var sun = new GameObject("Sun").AddComponent<Light>();
        sun.Transform.EulerAngles = new(50, 30, 0);

        Block("Ground", new(0, -0.1f, 0), new(60, 0.2f, 60), sand);
        Hall(new(0, 0, 14), 12);
        Hall(new(-13, 0, 4), 7);
        Hall(new(13, 0, 4), 7);
        for (int i = 0; i < 12; i++)
        {
            // Two rows of six that face each other: i = 7 stands at x = -2.4 and z = 1, turned by
            // 180 degrees.
            var puppet = Puppet.Place(Puppet.Make(i < 6 ? wood : tiles), new(i % 6 * 1.6f - 4, 0, i / 6 * 5 - 4), Rotations.Euler(0, i < 6 ? 0 : 180, 0));
            puppet.GetComponent<SkinnedMeshRenderer>()!.SharedMaterial = new Material(Shader.Find("Custom/role_battle"));
        }

        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.FieldOfView, camera.Background) = (40, new(0.72f, 0.82f, 0.86f));
        camera.GameObject.AddComponent<Flight>();
    }

    static void Hall(Vector3 at, float width)
    {
        // The parts rest on one another: the base ends at 0.8, where the walls begin, and the
        // walls end at 3.6, just inside the lowest roof block.
        Block("Base", at + new Vector3(0, 0.4f, 0), new(width + 2, 0.8f, 7), stone);
        Block("Walls", at + new Vector3(0, 2.2f, 0), new(width, 2.8f, 5), wood);
        // Four shrinking steps make the slope. For a width of 12 they are 14, 12.6, 11.2 and 9.8
        // wide.
        for (int i = 0; i < 4; i++) Block("Roof", at + new Vector3(0, 3.8f + i * 0.45f, 0), new(width + 2 - i * 1.4f, 0.45f, 7 - i * 1.7f), tiles);
    }

    static void Block(string name, Vector3 at, Vector3 size, Color color)
    {
        var block = new GameObject(name);
        block.Transform.Position = at;
        block.AddComponent<MeshFilter>().Mesh = Mesh.Box(default, size, color);
        block.AddComponent<MeshRenderer>();
    }

    /// <summary>Circles over the court; the picture comes out of the dark.</summary>
    sealed class Flight : Component
    {
        readonly Material fade = new(Shader.Find("Camera/Fade"));
        float seconds;

        protected override void OnUpdate()
        {
            seconds += Time.Delta;
            // Swings between -0.7 and 0.7 radians, about 40 degrees to each side, and takes some
            // 21 seconds to go there and back.
            float turn = MathF.Sin(seconds * 0.3f) * 0.7f;
            // Stays 26 from the middle and 13 high; a turn of 0 puts it at (0, 13, -26), in front
            // of the court.
            Transform.Position = new(MathF.Sin(turn) * 26, 13, -MathF.Cos(turn) * 26);
            Transform.LookAt(new(0, 1, 3));
        }

        protected override void OnPostRender()
        {
            // The darkness falls evenly, with _A at 0.75 after a quarter of a second, and nothing
            // is drawn once the second is over.
            if (seconds > 1) return;
            fade.SetFloat("_A", 1 - seconds);
            ScreenEffects.Blit(null, null, fade);
        }
    }
}
