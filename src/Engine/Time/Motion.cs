namespace Engine;

/// <summary>What a tween does: a value that goes from a start to an end.</summary>
internal abstract class Motion
{
    /// <summary>Reads the start value.</summary>
    public abstract void Begin();

    /// <summary>Sets the value for a progress: 0 is the start and 1 the end; eases go beyond both.</summary>
    public abstract void Apply(float k);

    public virtual void Swap() { }

    public virtual void Change(object value, bool end) { }

    public virtual void NextRound() { }

    /// <summary>Called at each turning point of a tween that swings back and forth, also when no frame meets it.</summary>
    public virtual void Turn(bool atEnd) { }

    /// <summary>Returns to the start without callbacks.</summary>
    public virtual void Rewind() => Apply(0);

    public virtual bool IsSequence => false;

    /// <summary>Whether the motion changes its target's position.</summary>
    public bool IsMove { get; init; }

    /// <summary>For a sequence: whether a part of it moves the object.</summary>
    public virtual bool Moves(Transform it) => false;
}

/// <summary>Moves up to four floats of an object. The two functions are static, so that a tween is two small objects.</summary>
internal sealed class Motion<T>(T target, Func<T, Vector4> get, Action<T, Vector4> set, Vector4 to) : Motion
{
    Vector4 from;
    Vector4 to = to;

    public override void Begin() => from = get(target);

    public override void Apply(float k) => set(target, from + (to - from) * k);

    public override void Swap() => (from, to) = (to, from);

    public override void Change(object value, bool end)
    {
        var v = value switch
        {
            Vector3 v3 => new Vector4(v3, 0),
            Vector2 v2 => new Vector4(v2, 0, 0),
            Color c => c.ToVector(),
            Vector4 v4 => v4,
            _ => new Vector4(Convert.ToSingle(value), 0, 0, 0),
        };
        if (end)
            to = v;
        else
            from = v;
    }
}

/// <summary>Counts in whole numbers, rounded down, and in double precision: a float leaves out numbers beyond 16,777,216.</summary>
internal sealed class CountMotion(Func<double> get, Action<double> set, double to) : Motion
{
    double from;
    double to = to;

    public override void Begin() => from = get();

    public override void Apply(float k) => set(Math.Floor(k == 1 ? to : from + (to - from) * k));

    public override void Swap() => (from, to) = (to, from);

    public override void Change(object value, bool end)
    {
        if (end)
            to = Convert.ToDouble(value);
        else
            from = Convert.ToDouble(value);
    }
}

/// <summary>Rotates by Euler angles the shorter way round, except on an axis whose end angle is 360 degrees or more from 0.</summary>
internal sealed class TurnMotion(Transform target, bool local, Vector3 to) : Motion
{
    Vector3 from;
    Vector3 to = to;

    public override void Begin()
    {
        from = local ? target.LocalEulerAngles : target.EulerAngles;
        from = new(Near(from.X, to.X), Near(from.Y, to.Y), Near(from.Z, to.Z));
    }

    public override void Apply(float k)
    {
        var angles = from + (to - from) * k;
        if (local)
            target.LocalEulerAngles = angles;
        else
            target.EulerAngles = angles;
    }

    public override void Swap() => (from, to) = (to, from);

    public override void Change(object value, bool end)
    {
        if (end)
            to = (Vector3)value;
        else
            from = (Vector3)value;
    }

    static float Near(float from, float to) => MathF.Abs(to) >= 360 ? from : to + MathF.IEEERemainder(from - to, 360);
}

/// <summary>Types a text. Tags come whole and do not count; those that are open at the end of the typed part are closed.</summary>
internal sealed class TypeMotion(Text target, string to) : Motion
{
    int count;
    int shown;

    public override void Begin()
    {
        count = 0;
        shown = -1;
        for (var text = Read(); text.MoveNext(); )
            count++;
    }

    public override void Apply(float k)
    {
        int now = Math.Clamp((int)MathF.Round(k * count), 0, count);
        if (now == shown)
            return;
        shown = now;
        target.Content =
            now == count ? to
            : now == 0 ? ""
            : Part(now);
    }

    public override void Change(object value, bool end) => to = (string)value;

    string Part(int characters)
    {
        var text = Read();
        while (characters-- > 0)
            text.MoveNext();
        return to[..text.Position] + text.ClosingTags;
    }

    RichText Read() => new(to, target.RichText, default, target.HasLinks);
}

/// <summary>Random swings around the start position, fading out if asked to.</summary>
internal sealed class ShakeMotion(Transform target, float seconds, Vector3 strength, int vibrato, float randomness, bool fadeOut) : Motion
{
    readonly Vector3[] swings = new Vector3[Math.Max(2, (int)(vibrato * seconds))];
    Vector3 from;

    public override void Begin()
    {
        from = target.LocalPosition;
        float angle = Rng.Range(0f, 360f);
        for (int i = 0; i < swings.Length - 1; i++)
        {
            // each swing goes in roughly the opposite direction
            angle += 180 + Rng.Range(-randomness, randomness);
            var (sin, cos) = MathF.SinCos(angle * Rotations.ToRadians);
            float fade = fadeOut ? 1 - i / (float)swings.Length : 1;
            swings[i] = new Vector3(cos * strength.X, sin * strength.Y, cos * strength.Z) * fade;
        }
    }

    public override void Apply(float k)
    {
        float at = Math.Clamp(k, 0, 1) * swings.Length;
        int i = Math.Min((int)at, swings.Length - 1);
        var before = i == 0 ? Vector3.Zero : swings[i - 1];
        target.LocalPosition = from + Vector3.Lerp(before, swings[i], at - i);
    }
}
