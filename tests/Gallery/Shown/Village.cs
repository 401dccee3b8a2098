/*
 * Builds a small 3D village from Clay models and flies a camera into it while a black layer fades.
 * Build places everything in one go; two tweens then do the moving, one along the camera path and
 * one on the fade material. The fade removes its own command from the camera when it ends.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

/// <summary>A camera flies along a path through a village; the picture comes out of black.</summary>
sealed class Village : GalleryScene
{
    public override string Name => "village";
    public override string Shows => "a 3D scene with a camera path, shadows and fades; one house is a mirror image";
    /// <summary>
    /// Longer than the camera path (2.5) and the fade (1.5), so a picture taken after this wait
    /// shows the finished view.
    /// </summary>
    public override float SettleTime => 3;

    public override void Build()
    {
        var camera = new GameObject("Main Camera").AddComponent<Camera>();
        camera.IsMain = true;
        camera.FieldOfView = 40;
        camera.Background = Color.FromBytes(0xF6, 0xD9, 0xA8);
        // A static switch that outlives the scene; Showroom.Show turns it off before it builds the
        // next one.
        LightMaps.Shadows = true;
        Shader.SetGlobalFloat("_H", 0.02f);
        Ground();
        Clay.House(Panel.Red, new(0, 0, 6), 1.6f);
        Clay.House(new(0.36f, 0.37f, 0.53f), new(-6, 0, 3)).Transform.LocalEulerAngles = new(0, 35, 0);
        var mirrored = Clay.House(new(0.3f, 0.55f, 0.47f), new(6, 0, 2)).Transform;
        mirrored.LocalEulerAngles = new(0, -40, 0);
        // A negative scale on one axis reverses the winding of the triangles, so this house puts
        // culling and lighting to the test.
        mirrored.LocalScale = new(-1, 1, 1);
        // Sine and cosine of the index scatter the trees without a random source, so each run
        // gives the same wood. Depth stays between 3 and 13, and the sizes cycle through 1, 1.3
        // and 1.6.
        for (int i = 0; i < 14; i++)
            Clay.Tree(new(MathF.Sin(i * 2.4f) * (8 + i % 3), 0, 8 + MathF.Cos(i * 1.7f) * 5), 1 + i % 3 * 0.3f);
        for (int i = 0; i < 8; i++)
            Clay.Soldier(i % 2 == 0 ? Panel.Red : Panel.Gold, new(-3.5f + i, 0, -0.5f - i % 2)).Transform.LocalEulerAngles = new(0, 180, 0);

        camera.Transform.Position = new(-14, 5, -14);
        // Holds only the points after the start, which is the position set just above. The camera
        // is aimed anew at each step, since moving alone would let the village slide out of view.
        Vector3[] way = [new(-6, 4, -13), new(0, 3.6f, -11)];
        Tween.Path(camera.Transform, way, 2.5f, true).OnStep(() => camera.Transform.LookAt(new(0, 1.2f, 1)));
        FadeIn(camera);
    }

    static void Ground()
    {
        // The second box, the road, lies 0.01 higher than the ground, so their top faces do not
        // share a plane and flicker.
        var ground = new Clay()
            .Box(new(0, -0.05f, 0), new(60, 0.1f, 60), new(0.62f, 0.7f, 0.42f))
            .Box(new(0, -0.04f, 0), new(4, 0.1f, 58), Panel.Shade)
            .Place("ground", default);
        ground.GetComponent<MeshRenderer>()!.SharedMaterial = new Material(Shader.Find("Custom/Lightmap/Unlit"));
    }

    /// <summary>Lays black over all that the camera drew, and fades the black out.</summary>
    static void FadeIn(Camera camera)
    {
        var dark = new Material(Shader.Find("Camera/Fade"));
        dark.SetFloat("_A", 1);
        var fade = new CameraCommands("fade");
        fade.Blit(null, null, dark);
        camera.Attach(CameraPoint.AfterEverything, fade);
        // Detach needs the same point and the same command object that were attached.
        Tween.Float(dark, "_A", 0, 1.5f).Owner(camera).OnComplete(() => camera.Detach(CameraPoint.AfterEverything, fade));
    }
}
