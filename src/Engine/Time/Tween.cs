namespace Engine;

public enum PathMode
{
    None,

    /// <summary>The object looks in the direction of its path.</summary>
    Full3D,

    /// <summary>The object's right side points in the direction of its path.</summary>
    TopDown2D,

    /// <summary>The object turns round when it moves to the left.</summary>
    Side2D,
}

/// <summary>
/// Values that move over time. A tween starts by itself, reads its start value when it first runs, eases out quadratically on the
/// scaled clock unless told otherwise, and ends silently with its target.
/// </summary>
public static class Tween
{
    public static TweenHandle Move(Transform t, Vector3 to, float seconds) =>
        Way(t, static t => From(t.Position), static (t, v) => t.Position = To3(v), From(to), seconds);

    public static TweenHandle MoveX(Transform t, float to, float seconds) =>
        Way(t, static t => From(t.Position.X), static (t, v) => t.Position = t.Position with { X = v.X }, From(to), seconds);

    public static TweenHandle MoveY(Transform t, float to, float seconds) =>
        Way(t, static t => From(t.Position.Y), static (t, v) => t.Position = t.Position with { Y = v.X }, From(to), seconds);

    public static TweenHandle MoveZ(Transform t, float to, float seconds) =>
        Way(t, static t => From(t.Position.Z), static (t, v) => t.Position = t.Position with { Z = v.X }, From(to), seconds);

    public static TweenHandle MoveLocal(Transform t, Vector3 to, float seconds) =>
        Way(t, static t => From(t.LocalPosition), static (t, v) => t.LocalPosition = To3(v), From(to), seconds);

    public static TweenHandle MoveLocalX(Transform t, float to, float seconds) =>
        Way(t, static t => From(t.LocalPosition.X), static (t, v) => t.LocalPosition = t.LocalPosition with { X = v.X }, From(to), seconds);

    public static TweenHandle MoveLocalY(Transform t, float to, float seconds) =>
        Way(t, static t => From(t.LocalPosition.Y), static (t, v) => t.LocalPosition = t.LocalPosition with { Y = v.X }, From(to), seconds);

    public static TweenHandle MoveLocalZ(Transform t, float to, float seconds) =>
        Way(t, static t => From(t.LocalPosition.Z), static (t, v) => t.LocalPosition = t.LocalPosition with { Z = v.X }, From(to), seconds);

    public static TweenHandle Anchored(RectTransform t, Vector2 to, float seconds) =>
        Of(t, static t => From(t.AnchoredPosition), static (t, v) => t.AnchoredPosition = To2(v), From(to), seconds);

    public static TweenHandle Anchored3D(RectTransform t, Vector3 to, float seconds) =>
        Of(t, static t => From(t.AnchoredPosition3D), static (t, v) => t.AnchoredPosition3D = To3(v), From(to), seconds);

    public static TweenHandle Size(RectTransform t, Vector2 to, float seconds) =>
        Of(t, static t => From(t.SizeDelta), static (t, v) => t.SizeDelta = To2(v), From(to), seconds);

    public static TweenHandle Scale(Transform t, Vector3 to, float seconds) =>
        Of(t, static t => From(t.LocalScale), static (t, v) => t.LocalScale = To3(v), From(to), seconds);

    public static TweenHandle Scale(Transform t, float to, float seconds) => Scale(t, new Vector3(to), seconds);

    /// <summary>
    /// Rotates to Euler degrees the shorter way round; an end angle of 360 or more (or -360 or less) makes all its turns.
    /// </summary>
    public static TweenHandle Rotate(Transform t, Vector3 to, float seconds) => Tweens.Start(new TurnMotion(t, false, to), seconds, t);

    public static TweenHandle RotateLocal(Transform t, Vector3 to, float seconds) => Tweens.Start(new TurnMotion(t, true, to), seconds, t);

    /// <summary>Moves from the current position through the points, straight or as a smooth curve.</summary>
    public static TweenHandle Path(
        Transform t,
        IReadOnlyList<Vector3> points,
        float seconds,
        bool smooth,
        PathMode mode = PathMode.None,
        int resolution = 10,
        bool local = false
    ) => Tweens.Start(new PathMotion(t, points, smooth, mode, resolution, local) { IsMove = true }, seconds, t);

    public static TweenHandle Shake(
        Transform t,
        float seconds,
        Vector3 strength,
        int vibrato = 10,
        float randomness = 90,
        bool fadeOut = true
    ) => Tweens.Start(new ShakeMotion(t, seconds, strength, vibrato, randomness, fadeOut) { IsMove = true }, seconds, t).Ease(Ease.Linear);

    public static TweenHandle Color(Graphic g, Color to, float seconds) =>
        Of(g, static g => g.Color.ToVector(), static (g, v) => g.Color = ToColor(v), to.ToVector(), seconds);

    public static TweenHandle Alpha(Graphic g, float to, float seconds) =>
        Of(g, static g => From(g.Color.A), static (g, v) => g.Color = g.Color.WithAlpha(v.X), From(to), seconds);

    public static TweenHandle Alpha(SpriteRenderer r, float to, float seconds) =>
        Of(r, static r => From(r.Color.A), static (r, v) => r.Color = r.Color.WithAlpha(v.X), From(to), seconds);

    public static TweenHandle Color(SpriteRenderer r, Color to, float seconds) =>
        Of(r, static r => r.Color.ToVector(), static (r, v) => r.Color = ToColor(v), to.ToVector(), seconds);

    public static TweenHandle Alpha(CanvasGroup g, float to, float seconds) =>
        Of(g, static g => From(g.Alpha), static (g, v) => g.Alpha = v.X, From(to), seconds);

    public static TweenHandle Float(Material m, string property, float to, float seconds) =>
        Of(m, m => From(m.GetFloat(property)), (m, v) => m.SetFloat(property, v.X), From(to), seconds);

    public static TweenHandle Color(Material m, string property, Color to, float seconds) =>
        Of(m, m => m.GetColor(property).ToVector(), (m, v) => m.SetColor(property, ToColor(v)), to.ToVector(), seconds);

    public static TweenHandle Alpha(Material m, string property, float to, float seconds) =>
        Of(m, m => From(m.GetColor(property).A), (m, v) => m.SetColor(property, m.GetColor(property).WithAlpha(v.X)), From(to), seconds);

    public static TweenHandle Fill(Image image, float to, float seconds) =>
        Of(image, static i => From(i.FillAmount), static (i, v) => i.FillAmount = v.X, From(to), seconds);

    /// <summary>Types the text; tags are kept whole and not counted.</summary>
    public static TweenHandle Type(Text text, string to, float seconds) =>
        Tweens.Start(new TypeMotion(text, to), seconds, text).Ease(Ease.Linear);

    public static TweenHandle FieldOfView(Camera c, float to, float seconds) =>
        Of(c, static c => From(c.FieldOfView), static (c, v) => c.FieldOfView = v.X, From(to), seconds);

    public static TweenHandle OrthographicSize(Camera c, float to, float seconds) =>
        Of(c, static c => From(c.OrthographicSize), static (c, v) => c.OrthographicSize = v.X, From(to), seconds);

    /// <summary>
    /// Tweens a value through a getter and a setter. Give such a tween an <see cref="TweenHandle.Owner"/>: it has no target that could end
    /// it.
    /// </summary>
    public static TweenHandle Value(Func<float> get, Action<float> set, float to, float seconds) =>
        Of(get, g => From(g()), (_, v) => set(v.X), From(to), seconds);

    public static TweenHandle Value(Func<Vector2> get, Action<Vector2> set, Vector2 to, float seconds) =>
        Of(get, g => From(g()), (_, v) => set(To2(v)), From(to), seconds);

    public static TweenHandle Value(Func<Vector3> get, Action<Vector3> set, Vector3 to, float seconds) =>
        Of(get, g => From(g()), (_, v) => set(To3(v)), From(to), seconds);

    public static TweenHandle Value(Func<Color> get, Action<Color> set, Color to, float seconds) =>
        Of(get, g => g().ToVector(), (_, v) => set(ToColor(v)), to.ToVector(), seconds);

    /// <summary>Tweens a value whose setter gets whole numbers, rounded down.</summary>
    public static TweenHandle Floor(Func<double> get, Action<double> set, double to, float seconds) =>
        Tweens.Start(new CountMotion(get, set, to), seconds);

    /// <summary>Runs the callback once after a delay, also when the tween's owner is hidden.</summary>
    public static TweenHandle Call(float delay, Action call) =>
        Of(call, static _ => default, static (_, _) => { }, default, 0).Delay(delay).OnEnd(call);

    public static TweenSequence Sequence() => new();

    /// <summary>
    /// Kills the tweens that target the object or are owned by it. With <paramref name="complete"/> they jump to their end first.
    /// </summary>
    public static void KillAll(EngineObject? target, bool complete = false) => Tweens.KillAll(target, complete);

    public static void PauseAll(EngineObject? target) => Tweens.PauseAll(target);

    /// <summary>Lets the paused tweens of an object go on.</summary>
    public static void PlayAll(EngineObject target) => Tweens.PlayAll(target);

    public static float EaseValue(int ease, float t) => Eases.Value(ease, t);

    static TweenHandle Way(Transform t, Func<Transform, Vector4> get, Action<Transform, Vector4> set, Vector4 to, float seconds) =>
        Tweens.Start(new Motion<Transform>(t, get, set, to) { IsMove = true }, seconds, t);

    static TweenHandle Of<T>(T target, Func<T, Vector4> get, Action<T, Vector4> set, Vector4 to, float seconds)
        where T : class => Tweens.Start(new Motion<T>(target, get, set, to), seconds, target as EngineObject);

    static Vector4 From(float v) => new(v, 0, 0, 0);

    static Vector4 From(Vector2 v) => new(v, 0, 0);

    static Vector4 From(Vector3 v) => new(v, 0);

    static Vector2 To2(Vector4 v) => new(v.X, v.Y);

    static Vector3 To3(Vector4 v) => new(v.X, v.Y, v.Z);

    static Color ToColor(Vector4 v) => new(v.X, v.Y, v.Z, v.W);
}
