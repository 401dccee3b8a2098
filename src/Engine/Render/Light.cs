namespace Engine;

/// <summary>A directional or point light.</summary>
public sealed class Light : Component
{
    /// <summary>The brightness that a light of intensity 1 adds to the ambient light on a surface that faces it.</summary>
    const float Strength = 0.5f;
    static readonly List<Light> lit = [];

    static readonly Vector4 ambient = new(0.6f, 0.6f, 0.6f, 0);

    // the default sun of a scene without lights, from above and behind the viewer's left shoulder
    static readonly Vector4 sunWay = new(Vector3.Normalize(new(0.4f, -0.7f, 0.6f)), 0);
    static readonly Vector4 sunColor = new(Strength, Strength, Strength, 0);

    LightRoom? room;
    LightRoom? chosenRoom;

    [Authored]
    public bool Directional { get; set; } = true;

    [Authored]
    public Color Color { get; set; } = Color.White;

    [Authored]
    public float Intensity { get; set; } = 1;

    [Authored]
    public float Range { get; set; } = 10;

    [Authored]
    public int CullingMask { get; set; } = -1;

    /// <summary>Assigns the light to a room, wherever the light hangs in the tree. Null undoes the assignment.</summary>
    public void ShineInto(LightRoom? room)
    {
        chosenRoom = room;
        FindRoom();
    }

    protected override void OnEnabled()
    {
        FindRoom();
        lit.Add(this);
    }

    protected override void OnParentChanged() => FindRoom();

    protected override void OnDisabled() => lit.Remove(this);

    internal static void Reset() => lit.Clear();

    /// <summary>
    /// Collects the lights of a room and layer, two vectors for each: the direction (or the position and range), then the colour. Returns
    /// the ambient light.
    /// </summary>
    internal static Vector4 Gather(LightRoom? room, int layer, Span<Vector4> into)
    {
        into.Clear();
        int n = 0;
        foreach (var light in lit)
        {
            if (!ReferenceEquals(light.room, room) || (light.CullingMask >> layer & 1) == 0 || n == into.Length)
                continue;
            into[n++] = light.Directional ? new(light.Transform.Forward, 0) : new(light.Transform.Position, Math.Max(light.Range, 0.001f));
            into[n++] = light.Color.ToVector() * light.Intensity * Strength;
        }
        if (n == 0)
        {
            into[0] = sunWay;
            into[1] = sunColor;
        }
        return ambient;
    }

    /// <summary>Whether <see cref="Gather"/> found one directional light and no other.</summary>
    internal static bool IsOneSun(ReadOnlySpan<Vector4> gathered) => gathered[0].W == 0 && !gathered[2..].ContainsAnyExcept(Vector4.Zero);

    void FindRoom() => room = chosenRoom ?? GetComponentInParent<LightRoom>();
}
