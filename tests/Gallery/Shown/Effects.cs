/*
 * Fills one view with particle fountains, six shader looks on a puppet, a dashed line and a
 * circling trail. Build places the camera first, then one fountain for each ParticleShape, the row
 * of puppets, the line and the comet. The textures are computed pixel by pixel in Glow and Dashes,
 * so the scene loads no picture files for them. After Build, the comet is moved by its Circling
 * component, and the trail follows from that motion.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class Effects : GalleryScene
{
    public override string Name => "effects";
    public override string Shows => "particles of all shapes, a trail, a march, and what shaders do to a puppet";
    public override float SettleTime => 1.5f;

    public override void Build()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.FieldOfView, camera.Background) = (40, new(0.2f, 0.22f, 0.27f));
        camera.Transform.Position = new(0, 0, -14);

        int i = 0;
        // Steps of 3.4 from -6.8 put the third shape at x = 0. A further enum value would get the
        // next place to the right.
        foreach (var shape in Enum.GetValues<ParticleShape>()) Fountain(shape, new(i++ * 3.4f - 6.8f, 2.4f, 0));
        Looks();

        var march = new GameObject("March").AddComponent<LineRenderer>();
        (march.Points, march.StartWidth, march.EndWidth) = ([new(-7, -4.2f, 0), new(2, -4.2f, 0)], 0.3f, 0.3f);
        march.SharedMaterial = new Material(Shader.Find("Line/March")) { MainTexture = Dashes(), Color = new(1, 0.8f, 0.3f) };
        march.SharedMaterial.SetTextureScale("_MainTex", new(18, 1));
        march.SharedMaterial.SetFloat("_Pos", 0.4f);

        var comet = new GameObject("Comet");
        var trail = comet.AddComponent<TrailRenderer>();
        (trail.Time, trail.StartWidth, trail.StartColor, trail.EndColor) = (0.6f, 0.35f, new(0.6f, 0.9f, 1), new(0.2f, 0.4f, 1, 0));
        comet.AddComponent<Circling>();
    }

    static void Fountain(ParticleShape shape, Vector3 at)
    {
        var o = new GameObject(shape.ToString());
        // Inactive while it is set up and activated last, so that the particle system starts with
        // its final shape, rate and material.
        o.SetActive(false);
        o.Transform.Position = at;
        // Circle and sphere keep their default rotation; the other shapes are tipped a quarter
        // turn to spray upwards.
        o.Transform.EulerAngles = shape is ParticleShape.Circle or ParticleShape.Sphere ? default : new(-90, 0, 0);
        var p = o.AddComponent<ParticleSystem>();
        (p.Shape, p.Rate, p.StartLifetime, p.StartSpeed, p.StartSize, p.ShapeRadius, p.ShapeAngle) = (shape, 50, 1, 1.4f, 0.25f, 0.3f, 20);
        (p.StartColor, p.EndColor, p.GravityMin) = (new(1, 0.8f, 0.4f), new(1, 0.3f, 0.2f, 0), 0.1f);
        p.SharedMaterial = new Material(Shader.Find("Effect/Add")) { MainTexture = Glow() };
        o.SetActive(true);
    }

    static void Looks()
    {
        var puppet = Puppet.Make(new(0.66f, 0.17f, 0.13f));
        (string Shader, string Property, float Value)[] looks =
            [("Custom/role", "_Light", 1), ("Custom/role", "_RimLight", 0.5f), ("Custom/role", "_TeamColor", 1), ("Custom/TextureAlpha", "_Transparency", 0.4f), ("Custom/dissolve", "_BurnAmount", 0.45f), ("Custom/role", "_Alpha", 0.5f)];
        for (int i = 0; i < looks.Length; i++)
        {
            var r = Puppet.Place(puppet, new(i * 2.3f - 5.8f, -3.2f, 0), Rotations.Euler(0, 160, 0)).GetComponent<SkinnedMeshRenderer>()!;
            // A material for each puppet, so that setting a property for one look leaves the
            // others unchanged.
            r.SharedMaterial = new Material(Shader.Find(looks[i].Shader));
            r.SharedMaterial.SetFloat(looks[i].Property, looks[i].Value);
            r.SharedMaterial.SetColor("_To", new(0.4f, 0.7f, 1.5f));
        }
    }

    static Texture2D Glow()
    {
        var t = new Texture2D(32, 32);
        // Alpha is (1 - distance / 16) squared, measured from pixel centres: 8 pixels from the
        // middle gives 0.25. The clamp must come before the square, or the negative values in the
        // corners would turn positive and show.
        for (int i = 0; i < 1024; i++) t.SetPixel(i % 32, i / 32, new(1, 1, 1, MathF.Pow(Math.Clamp(1 - Vector2.Distance(new(i % 32 + 0.5f, i / 32 + 0.5f), new(16)) / 16, 0, 1), 2)));
        return t;
    }

    static Texture2D Dashes()
    {
        var t = new Texture2D(16, 4) { Wrap = TextureWrap.Repeat };
        // Ten opaque columns, then six clear ones.
        for (int i = 0; i < 64; i++) t.SetPixel(i % 16, i / 16, i % 16 < 10 ? Color.White : Color.Clear);
        return t;
    }

    sealed class Circling : Component
    {
        /// <summary>
        /// An ellipse around (5, -4) at 5 radians a second, about 1.26 s a turn, so the 0.6 s trail
        /// covers nearly half of it.
        /// </summary>
        protected override void OnUpdate() => Transform.Position = new(5 + MathF.Cos(Time.Now * 5) * 1.6f, -4 + MathF.Sin(Time.Now * 5) * 0.7f, 0);
    }
}
