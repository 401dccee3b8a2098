/*
 * Lines up particles, a trail, a line and world-space text in front of an orthographic camera,
 * with captions below. Build sets everything up once; later motion comes from the particle systems
 * and from one looping tween that carries the comet. The smoke and the burst begin as the same
 * sparks as the fountain and are then changed property by property, so what is not set here stays
 * as Order.Sparks made it.
 */
using System.Numerics;
using Engine;
using static Gallery.Shown.Panel;

namespace Gallery.Shown;

sealed class Flying : GalleryScene
{
    public override string Name => "particles";
    public override string Shows => "particles, trails, lines and text in the world";
    public override float SettleTime => 2.4f; // in the middle of a burst

    public override void Build()
    {
        var camera = new GameObject("Main Camera").AddComponent<Camera>();
        camera.IsMain = true;
        camera.Orthographic = true;
        camera.OrthographicSize = 3.6f;
        camera.Background = new(0.2f, 0.17f, 0.22f);
        camera.Transform.Position = new(0, 0, -20);

        Order.Sparks(new(-5, -2, 0), 0);
        Title("fountain", -5);
        var smoke = Order.Sparks(new(-2.5f, -2, 0), 0);
        smoke.StartSize = 0.4f;
        smoke.StartSizeMax = 0.8f;
        // Both ends of the gravity range are zero, so the smoke drifts instead of falling like the
        // sparks.
        smoke.GravityMin = 0;
        smoke.GravityMax = 0;
        smoke.StartSpeed = 0.7f;
        smoke.StartSpeedMax = 1;
        smoke.Rate = 18;
        smoke.StartColor = new(0.6f, 0.6f, 0.65f, 0.6f);
        smoke.EndColor = new(0.3f, 0.3f, 0.35f, 0);
        smoke.StartLifetime = 2;
        smoke.StartLifetimeMax = 3;
        // Grows each puff from half to one and a half times its size during its life.
        smoke.SizeOverLife = Curve.Linear(0, 0.5f, 1, 1.5f);
        Title("smoke", -2.5f);

        var burst = Order.Sparks(new(0, -0.8f, 0), 0);
        // No steady stream: particles come only from the burst of 60. They live 1 s at most, so a
        // burst is gone when the 1 s duration ends.
        burst.Rate = 0;
        burst.Burst = 60;
        burst.Duration = 1;
        burst.Shape = ParticleShape.Sphere;
        burst.ShapeRadius = 0.05f;
        burst.GravityMin = 0;
        burst.GravityMax = 0;
        burst.StartLifetime = 0.5f;
        burst.StartLifetimeMax = 1;
        burst.LengthScale = 2;
        Title("bursts, stretched", 0);

        var comet = new GameObject("comet");
        comet.Transform.Position = new(2.6f, 0.4f, 0);
        var trail = comet.AddComponent<TrailRenderer>();
        trail.Time = 0.9f;
        trail.StartWidth = 0.25f;
        trail.StartColor = Gold;
        trail.EndColor = Red.WithAlpha(0);
        // The angle runs from 0 to a full turn, so the end of a loop meets its start without a
        // jump. A quarter turn gives (3.6, -0.6).
        Tween
            .Value(() => 0f, a => comet.Transform.Position = new(2.6f + MathF.Sin(a), -0.6f + MathF.Cos(a) * 1.1f, 0), MathF.Tau, 1.6f)
            .Ease(1)
            .Loops(-1)
            .Owner(comet);
        Title("trail", 2.6f);

        var line = new GameObject("line").AddComponent<LineRenderer>();
        // 40 points from x = 4.2 to 5.955; the sine covers 15.6 radians, about two and a half
        // waves.
        line.Points = [.. Enumerable.Range(0, 40).Select(i => new Vector3(4.2f + i * 0.045f, -0.7f + MathF.Sin(i * 0.4f) * 0.7f, 0))];
        line.StartWidth = 0.04f;
        line.EndWidth = 0.16f;
        line.StartColor = Red;
        line.EndColor = Gold;
        Title("line", 5.1f);
        Text("天下大势，分久必合  0123456789", new(0, 2.2f, 0), 48, Paper);
        Text("世界里的字", new(0, 1.5f, 0), 30, Gold).Transform.LocalEulerAngles = new(0, 0, 5);
    }

    /// <summary>
    /// The camera shows heights from -3.6 to 3.6, so captions at -2.9 stay in view near the bottom.
    /// </summary>
    static void Title(string text, float x) => Text(text, new(x, -2.9f, 0), 24, Shade);

    static WorldText Text(string text, Vector3 at, int size, Color color)
    {
        var t = new GameObject(text).AddComponent<WorldText>();
        t.Text = text;
        t.FontSize = size;
        t.Color = color;
        t.Transform.Position = at;
        return t;
    }
}
