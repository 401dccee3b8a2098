/// <summary>Tweens position, rotation and scale between two other objects, or from where the object stands to another.</summary>
[Authored]
public partial class MTweenTransform : MTweener
{
    public Transform? from;
    public Transform? to;

    /// <summary>Whether the object ends as a child of <see cref="to"/>.</summary>
    public bool parentWhenFinished;
    (Vector3 position, Quaternion rotation, Vector3 scale)? start;

    public static MTweenTransform Begin(GameObject go, float duration, Transform to) => Begin(go, duration, null, to);

    public static MTweenTransform Begin(GameObject go, float duration, Transform? from, Transform to)
    {
        var tween = Begin<MTweenTransform>(go, duration);
        tween.from = from;
        tween.to = to;
        // Forgets the pose of an earlier run. This must precede EndIfTimeless, which may call
        // OnUpdate at once and capture a new one.
        tween.start = null;
        tween.EndIfTimeless();
        return tween;
    }

    protected override void OnUpdate(float factor, bool isFinished)
    {
        if (to == null)
            return;
        // Captured at the first step after the delay and then kept, since the object itself moves
        // with each step. Used only while from is null.
        start ??= (Transform.Position, Transform.Rotation, Transform.LocalScale);
        var (position, rotation, scale) = from != null ? (from.Position, from.Rotation, from.LocalScale) : start.Value;
        Transform.Position = Vector3.Lerp(position, to.Position, factor);
        Transform.LocalScale = Vector3.Lerp(scale, to.LocalScale, factor);
        // Only the rotation's factor is clamped: a curve value of 1.2 carries position and scale
        // past the target, but the turn stops at it.
        Transform.Rotation = Quaternion.Slerp(rotation, to.Rotation, Math.Clamp(factor, 0, 1));
        if (isFinished && parentWhenFinished)
            Transform.SetParent(to, true);
    }
}
