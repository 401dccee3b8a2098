namespace Engine;

/// <summary>The shapes behind the ids of <see cref="Ease"/>.</summary>
internal static class Eases
{
    /// <summary>The ease families, in the order of their ids.</summary>
    enum Family
    {
        Sine,
        Quad,
        Cubic,
        Quart,
        Quint,
        Expo,
        Circ,
        Elastic,
        Back,
        Bounce,
    }

    const float Overshoot = 1.70158f;

    public static float Value(int id, float t)
    {
        if (id is <= Ease.Unset or > Ease.InOutBounce)
            id = Ease.OutQuad;
        if (id == Ease.Linear)
            return t;
        // in, out and in-out of each family follow each other
        var family = (Family)((id - Ease.InSine) / 3);
        return ((id - Ease.InSine) % 3) switch
        {
            0 => In(family, t),
            1 => 1 - In(family, 1 - t),
            _ => t < 0.5f ? InHalf(family, t * 2) / 2 : 1 - InHalf(family, 2 - t * 2) / 2,
        };
    }

    static float In(Family family, float t) =>
        family switch
        {
            Family.Sine => 1 - MathF.Cos(t * MathF.PI / 2),
            Family.Quad => t * t,
            Family.Cubic => t * t * t,
            Family.Quart => t * t * t * t,
            Family.Quint => t * t * t * t * t,
            Family.Expo => t <= 0 ? 0 : MathF.Pow(2, 10 * (t - 1)),
            Family.Circ => 1 - MathF.Sqrt(Math.Max(0, 1 - t * t)),
            Family.Elastic => Elastic(t, 0.3f),
            Family.Back => t * t * ((Overshoot + 1) * t - Overshoot),
            _ => 1 - Bounce(1 - t),
        };

    /// <summary>
    /// Returns the ease-in shape for one half of an in-out ease: Elastic swings slower there, and Back overshoots further.
    /// </summary>
    static float InHalf(Family family, float t) =>
        family switch
        {
            Family.Elastic => Elastic(t, 0.45f),
            Family.Back => t * t * ((Overshoot * 1.525f + 1) * t - Overshoot * 1.525f),
            _ => In(family, t),
        };

    static float Elastic(float t, float period) =>
        t is <= 0 or >= 1 ? Math.Clamp(t, 0, 1) : -MathF.Pow(2, 10 * (t - 1)) * MathF.Sin((t - 1 - period / 4) * 2 * MathF.PI / period);

    static float Bounce(float t)
    {
        const float n = 7.5625f;
        const float d = 2.75f;
        if (t < 1 / d)
            return n * t * t;
        if (t < 2 / d)
            return n * (t -= 1.5f / d) * t + 0.75f;
        if (t < 2.5f / d)
            return n * (t -= 2.25f / d) * t + 0.9375f;
        return n * (t -= 2.625f / d) * t + 0.984375f;
    }
}
