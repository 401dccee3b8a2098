namespace Engine;

public enum ParticleShape
{
    Point,
    Sphere,
    Cone,
    Box,
    Circle,
}

/// <summary>
/// Small pictures that are born, move and fade. They leave along the object's z axis: within the angle of the cone, outwards from sphere
/// and circle. A "Max" setting at or below its base value is ignored. Switching the object off and on restarts the system. Pictures, shape
/// and speeds grow with the world scale of the object.
/// </summary>
[Authored]
public sealed partial class ParticleSystem : Renderer
{
    public override Material DefaultMaterial => ParticleLook.Material;

    [Authored]
    public float Duration { get; set; } = 5;

    [Authored]
    public bool Loop { get; set; } = true;

    [Authored]
    public bool PlayOnStart { get; set; } = true;

    [Authored]
    public int MaxParticles { get; set; } = 1000;

    [Authored]
    public bool WorldSpace { get; set; }

    [Authored]
    public bool UnscaledTime { get; set; }

    [Authored]
    public float StartDelay { get; set; }

    [Authored]
    public float StartLifetime { get; set; } = 5;

    [Authored]
    public float StartLifetimeMax { get; set; }

    [Authored]
    public float StartSpeed { get; set; } = 5;

    [Authored]
    public float StartSpeedMax { get; set; }

    [Authored]
    public float StartSize { get; set; } = 1;

    [Authored]
    public float StartSizeMax { get; set; }

    /// <summary>The start rotation in degrees.</summary>
    [Authored]
    public float StartRotation { get; set; }

    [Authored]
    public float StartRotationMax { get; set; }

    [Authored]
    public Color StartColor { get; set; } = Color.White;

    [Authored]
    public float GravityMin { get; set; }

    [Authored]
    public float GravityMax { get; set; }

    [Authored]
    public float Rate { get; set; } = 10;

    /// <summary>The number of particles emitted at once at the start of each round.</summary>
    [Authored]
    public int Burst { get; set; }

    [Authored]
    public ParticleShape Shape { get; set; } = ParticleShape.Cone;

    [Authored]
    public float ShapeRadius { get; set; } = 1;

    [Authored]
    public float ShapeAngle { get; set; } = 25;

    [Authored]
    public Vector3 ShapeScale { get; set; } = Vector3.One;

    [Authored]
    public Vector3 Velocity { get; set; }

    [Authored]
    public float Spin { get; set; }

    [Authored]
    public Curve? SizeOverLife { get; set; }

    /// <summary>What the start colour is multiplied by at the end of a life.</summary>
    [Authored]
    public Color EndColor { get; set; } = new(1, 1, 1, 0);

    /// <summary>What the opacity is multiplied by over a life, in place of the opacity of <see cref="EndColor"/>.</summary>
    [Authored]
    public Curve? AlphaOverLife { get; set; }

    /// <summary>The pictures lie in the plane of the object's x and y axes, instead of facing the camera.</summary>
    [Authored]
    public bool Flat { get; set; }

    [Authored]
    public int SheetColumns { get; set; } = 1;

    [Authored]
    public int SheetRows { get; set; } = 1;

    /// <summary>A fixed picture of the sheet; -1 runs through all of them.</summary>
    [Authored]
    public int SheetFrame { get; set; } = -1;

    [Authored]
    public bool RendererEnabled { get; set; } = true;

    /// <summary>How far particles stretch along their direction of flight; 0 for not at all.</summary>
    [Authored]
    public float LengthScale { get; set; }
}
