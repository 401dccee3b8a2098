/*
 * Holds a system's particles and carries them from birth to drawing. Living particles fill the
 * array from index 0 up to count; what lies beyond is leftover. Each playback step calls Age
 * first, which sets the direction of gravity, moves the particles, drops the dead and measures the
 * bounds, and only then Bear, which relies on that direction. Places and velocities are in world
 * space if WorldSpace is set, otherwise in the object's space, and Draw converts them.
 */
namespace Engine;

// The particles themselves: birth, movement and drawing.
public sealed partial class ParticleSystem
{
    const float Gravity = 9.81f;

    struct Particle
    {
        public Vector3 Place;
        public Vector3 Velocity;
        public float Age;
        public float Life;
        public float Size;
        public float Angle;
        public float Fall;
        public int Frame;
    }

    Particle[] particles = [];
    int count;
    /// <summary>
    /// State of the random sequence; 0 means that it is not seeded yet.
    /// </summary>
    uint random;
    Vector3 down = -Vector3.UnitY; // the direction of gravity, in the space of the particles
    /// <summary>
    /// Centre and radius in world space, as Measure last left them.
    /// </summary>
    Vector3 middle;
    float reach;

    public override Bounds Bounds => new(middle, new Vector3(reach));

    /// <summary>
    /// Adds a particle that was born age seconds before the end of the step. Four births in a step
    /// of 0.032 s come with ages 0.004, 0.012, 0.020 and 0.028, and so start spaced out along their
    /// path.
    /// </summary>
    void Bear(float age)
    {
        if (count >= MaxParticles)
            return;
        // With MaxParticles at 100 the array grows 16, 32, 64, 100. The inner Max keeps the upper
        // limit from falling below 16, for which Clamp would throw.
        if (count == particles.Length)
            Array.Resize(ref particles, Math.Clamp(count * 2, 16, Math.Max(16, MaxParticles)));
        var (place, way) = Birthplace();
        float speed = Between(StartSpeed, StartSpeedMax);
        if (WorldSpace)
        {
            // The direction is not normalized again, so the object's scale also changes the speed.
            var world = Transform.LocalToWorld;
            way = Vector3.TransformNormal(way, world);
            place = Vector3.Transform(place, world);
        }
        // The lower limit on Life keeps Draw from dividing by zero.
        var p = new Particle
        {
            Place = place,
            Velocity = way * speed,
            Life = Math.Max(0.001f, Between(StartLifetime, StartLifetimeMax)),
            Size = Between(StartSize, StartSizeMax),
            Angle = Between(StartRotation, StartRotationMax) * Rotations.ToRadians,
            Fall = Between(GravityMin, GravityMax) * Gravity,
            Frame = SheetFrame,
        };
        Move(ref p, age);
        if (p.Age < p.Life)
            particles[count++] = p;
    }

    (Vector3 Place, Vector3 Way) Birthplace()
    {
        float turn = Random() * MathF.Tau;
        Vector3 place;
        Vector3 way;
        switch (Shape)
        {
            case ParticleShape.Sphere:
                // An even z between -1 and 1 spreads directions evenly over the sphere. The cube
                // root does the same for the volume: only an eighth of the particles start within
                // half the radius.
                float z = Random() * 2 - 1;
                float r = MathF.Sqrt(1 - z * z);
                way = new(r * MathF.Cos(turn), r * MathF.Sin(turn), z);
                place = way * (ShapeRadius * MathF.Cbrt(Random()));
                break;
            case ParticleShape.Circle:
                way = new(MathF.Cos(turn), MathF.Sin(turn), 0);
                // Area grows with the square of the radius, hence the square root: a quarter start
                // within half the radius.
                place = way * (ShapeRadius * MathF.Sqrt(Random()));
                break;
            case ParticleShape.Box:
                way = Vector3.UnitZ;
                place = new(Random() - 0.5f, Random() - 0.5f, Random() - 0.5f);
                break;
            case ParticleShape.Cone:
                // the farther out a particle starts, the more its direction leans
                float part = MathF.Sqrt(Random());
                var outward = new Vector3(MathF.Cos(turn), MathF.Sin(turn), 0);
                place = outward * (ShapeRadius * part);
                // At the centre the way is straight along Z, at the rim it leans by the full
                // ShapeAngle. The limit of 89 degrees keeps the tangent from growing without
                // bound.
                way = Vector3.Normalize(outward * (MathF.Tan(Math.Clamp(ShapeAngle, 0, 89) * Rotations.ToRadians) * part) + Vector3.UnitZ);
                break;
            default:
                place = Vector3.Zero;
                way = Vector3.UnitZ;
                break;
        }
        return (place * ShapeScale, way);
    }

    void Age(float seconds)
    {
        down = WorldSpace ? -Vector3.UnitY : Transform.InverseTransformDirection(-Vector3.UnitY);
        // Stepping i back after a removal visits the particle just moved in, which has not been
        // advanced yet in this step.
        for (int i = 0; i < count; i++)
        {
            Move(ref particles[i], seconds);
            // the last particle takes the place of a dead one: their order means nothing
            if (particles[i].Age >= particles[i].Life)
                particles[i--] = particles[--count];
        }
        Measure();
    }

    /// <summary>
    /// The system's Velocity is added to the movement only, never to the particle's own velocity,
    /// so it does not build up from step to step.
    /// </summary>
    void Move(ref Particle p, float seconds)
    {
        p.Age += seconds;
        p.Velocity += down * (p.Fall * seconds);
        p.Place += (p.Velocity + Velocity) * seconds;
        p.Angle += Spin * Rotations.ToRadians * seconds;
    }

    void Measure()
    {
        if (count == 0)
        {
            middle = Transform.Position;
            reach = 0;
            return;
        }
        Vector3 min = particles[0].Place;
        Vector3 max = min;
        float largest = 0;
        for (int i = 0; i < count; i++)
        {
            ref readonly var p = ref particles[i];
            min = Vector3.Min(min, p.Place);
            max = Vector3.Max(max, p.Place);
            largest = Math.Max(largest, p.Size);
        }
        // Places are centres, so the box is widened by the largest size to take in the pictures'
        // edges.
        var bounds = Bounds.FromMinMax(min - new Vector3(largest), max + new Vector3(largest));
        if (!WorldSpace)
            bounds = bounds.Transformed(Transform.LocalToWorld);
        middle = bounds.Center;
        reach = bounds.Extents.Length() * (1 + LengthScale);
    }

    internal override void Collect(DrawList list, in CameraView view)
    {
        if (count > 0 && RendererEnabled)
            AddPicture(list, view, middle, reach);
    }

    internal override void Draw(Painter painter, int part)
    {
        // Flat pictures lie in the object's plane, the others face the camera; overlay canvases
        // have no camera.
        var turn = Flat ? Transform.Rotation : painter.Camera?.Transform.Rotation ?? Quaternion.Identity;
        Vector3 right = Vector3.Transform(Vector3.UnitX, turn);
        Vector3 up = Vector3.Transform(Vector3.UnitY, turn);
        Vector3 forward = Vector3.Transform(Vector3.UnitZ, turn);
        var world = WorldSpace ? Matrix4x4.Identity : Transform.LocalToWorld;
        var scale = Transform.LossyScale;
        // Halved because x and y below reach from the centre to the sides.
        float zoom = Math.Max(MathF.Abs(scale.X), MathF.Abs(scale.Y)) / 2;
        var material = SharedMaterial ?? DefaultMaterial;
        var texture = material.MainTexture;

        for (int i = 0; i < count; i++)
        {
            ref readonly var p = ref particles[i];
            float t = p.Age / p.Life;
            float size = p.Size * zoom * (SizeOverLife?.Evaluate(t) ?? 1);
            uint color = DrawVertex.Pack(ColorAt(t));
            var at = WorldSpace ? p.Place : Vector3.Transform(p.Place, world);
            Vector3 x;
            Vector3 y;
            if (LengthScale > 0)
            {
                // stretched along the direction of flight as the camera sees it
                var way = Vector3.TransformNormal(p.Velocity + Velocity, world);
                // Removes the part of the motion along the view. Flying straight at the camera
                // leaves almost nothing to normalize, so up stands in.
                var flat = way - forward * Vector3.Dot(way, forward);
                y = flat.LengthSquared() > 1e-8f ? Vector3.Normalize(flat) : up;
                x = Vector3.Cross(y, forward) * size;
                y *= size * (1 + LengthScale);
            }
            else
            {
                var (sin, cos) = MathF.SinCos(p.Angle);
                x = (right * cos + up * sin) * size;
                y = (up * cos - right * sin) * size;
            }
            var uv = FrameUv(p.Frame, t);
            var q = painter.Quad(texture, material);
            q[0] = new(at - x - y, new(uv.X, uv.Y), color);
            q[1] = new(at - x + y, new(uv.X, uv.W), color);
            q[2] = new(at + x + y, new(uv.Z, uv.W), color);
            q[3] = new(at + x - y, new(uv.Z, uv.Y), color);
        }
    }

    Color ColorAt(float partOfLife)
    {
        // EndColor multiplies StartColor rather than replacing it. AlphaOverLife, if set,
        // overrides the blended alpha, including EndColor's share.
        var color = Color.Lerp(StartColor, StartColor * EndColor, partOfLife);
        return AlphaOverLife == null ? color : color with { A = StartColor.A * Math.Clamp(AlphaOverLife.Evaluate(partOfLife), 0, 1) };
    }

    /// <summary>Returns the texture coordinates of a frame of the sheet; frames run from the upper left to the lower right.</summary>
    Vector4 FrameUv(int frame, float t)
    {
        int columns = Math.Max(1, SheetColumns);
        int rows = Math.Max(1, SheetRows);
        int all = columns * rows;
        if (all == 1)
            return new(0, 0, 1, 1);
        // A negative frame plays the whole sheet once over the particle's life. On 4 columns and 2
        // rows, t = 0.5 gives frame 4, the lower left one, with u = 0 and v = 0.
        if (frame < 0)
            frame = (int)(t * all);
        frame = Math.Clamp(frame, 0, all - 1);
        float w = 1f / columns;
        float h = 1f / rows;
        float u = frame % columns * w;
        float v = 1 - (frame / columns + 1) * h;
        return new(u, v, u + w, v + h);
    }

    /// <summary>
    /// Without a higher upper value the result is simply low, and no random number is used up.
    /// </summary>
    float Between(float low, float high) => high > low ? low + (high - low) * Random() : low;

    /// <summary>
    /// Returns a random number from 0 to 1 out of the system's own sequence, so that particles take none from the game's.
    /// </summary>
    float Random()
    {
        // Zero would stay zero through the shifts below, so the seed is forced to be odd.
        if (random == 0)
            random = (uint)InstanceId * 2654435761u | 1;
        random ^= random << 13;
        random ^= random >> 17;
        random ^= random << 5;
        // The upper 24 bits fit a float exactly, so the result stays below 1.
        return (random >> 8) / 16777216f;
    }
}

/// <summary>The default material of particles: a soft dot.</summary>
internal static class ParticleLook
{
    public static Material Material => field ??= new(Shader.Find("Effect/Blend")) { Name = "Soft dot", MainTexture = Dot() };

    static Texture2D Dot()
    {
        const int Size = 32;
        var dot = new Texture2D(Size, Size) { Name = "dot" };
        for (int y = 0; y < Size; y++)
        for (int x = 0; x < Size; x++)
        {
            // Distance from the centre, 1 at the middle of each side. Corners lie beyond 1 and are
            // clamped to transparent; halfway out, alpha is about 0.35.
            float r = Vector2.Distance(new(x + 0.5f, y + 0.5f), new(Size / 2f)) / (Size / 2f);
            dot.SetPixel(x, y, new(1, 1, 1, MathF.Pow(Math.Clamp(1 - r, 0, 1), 1.5f)));
        }
        return dot;
    }
}
