/// <summary>A tweener between two values of one kind.</summary>
[Authored]
public abstract partial class MTweenValue<T> : MTweener
    where T : struct
{
    /// <summary>
    /// Both ends are in the units of value. Aim overwrites them on each start, so numbers set
    /// beforehand last only when a tween runs without Begin.
    /// </summary>
    public T from,
        to;

    /// <summary>The property, as it is now.</summary>
    public abstract T value { get; set; }

    public override void SetStartToCurrentValue() => from = value;

    public override void SetEndToCurrentValue() => to = value;

    /// <summary>
    /// Goes through the setter of value, so the object itself changes at once, while from and to
    /// stay as they are.
    /// </summary>
    public void SetCurrentValueToStart() => value = from;

    public void SetCurrentValueToEnd() => value = to;

    /// <summary>The object's own tweener of this kind, or a new one, on its way to the target.</summary>
    protected static TTween Begin<TTween>(GameObject go, float duration, T target)
        where TTween : MTweenValue<T>, new()
    {
        var tween = Begin<TTween>(go, duration);
        // Comes after the tweener is attached to its object, because Aim reads the present value
        // from that object.
        tween.Aim(target);
        return tween;
    }

    /// <summary>From the present value to this one.</summary>
    protected void Aim(T target)
    {
        (from, to) = (value, target);
        // Runs after both ends are set, so a tween that ends here already has its new target.
        EndIfTimeless();
    }
}

/// <summary>Fades everything drawn below the object, not the object's own graphic.</summary>
public partial class MTweenAlpha : MTweenValue<float>
{
    List<Graphic>? list;
    /// <summary>
    /// The alpha last read or set, and the answer while there is no graphic below. It begins at 0,
    /// so a first Begin on such an object starts from 0.
    /// </summary>
    float _alpha;

    public MTweenAlpha() => from = to = 1;

    public override float value
    {
        get => alpha;
        set => alpha = value;
    }

    /// <summary>That of the first graphic. What is added below after the first use is left out.</summary>
    public float alpha
    {
        get => _alpha = Graphics.Count > 0 ? Graphics[0].Color.A : _alpha;
        set
        {
            _alpha = value;
            foreach (var graphic in Graphics)
                if (graphic != null)
                    graphic.Color = graphic.Color.WithAlpha(value);
        }
    }

    public static MTweenAlpha Begin(GameObject go, float duration, float alpha) => Begin<MTweenAlpha>(go, duration, alpha);

    /// <summary>
    /// The clamp keeps an overshooting factor from leaving the range: from 1 to 0, a factor of 1.2
    /// would give -0.2, but gives 0.
    /// </summary>
    protected override void OnUpdate(float factor, bool isFinished) => alpha = float.Lerp(from, to, Math.Clamp(factor, 0, 1));

    List<Graphic> Graphics
    {
        get
        {
            if (list != null)
                return list;
            list = [.. GetComponentsInChildren<Graphic>(true)];
            // The search also finds graphics on the object itself. They are taken out, so the
            // first entry, which the getter of alpha reads, lies below it.
            list.RemoveAll(graphic => graphic.GameObject == GameObject);
            return list;
        }
    }
}

/// <summary>Resizes the element.</summary>
public partial class MTweenHeight : MTweenValue<float>
{
    public MTweenHeight() => from = to = 100;

    public override float value
    {
        // Without a RectTransform the height reads as 0 and setting it does nothing.
        get => GameObject.Rect?.Size.Y ?? 0;
        set => GameObject.Rect?.SetSize(RectAxis.Vertical, value);
    }

    public static MTweenHeight Begin(RectTransform rect, float duration, float height) =>
        Begin<MTweenHeight>(rect.GameObject, duration, height);

    /// <summary>
    /// Rounds to whole units, a half to the even neighbour: from 100 to 105, factor 0.5 gives 102.5
    /// and so 102. The factor is not clamped.
    /// </summary>
    protected override void OnUpdate(float factor, bool isFinished) => value = MathF.Round(float.Lerp(from, to, factor));
}

/// <summary>Resizes the element.</summary>
public partial class MTweenWidth : MTweenValue<int>
{
    public MTweenWidth() => from = to = 100;

    public override int value
    {
        // The cast drops the fraction, so a width of 99.9 is read as 99 and a tween begun there
        // starts from 99.
        get => (int)(GameObject.Rect?.Size.X ?? 0);
        set => GameObject.Rect?.SetSize(RectAxis.Horizontal, value);
    }

    public static MTweenWidth Begin(RectTransform widget, float duration, int width) =>
        Begin<MTweenWidth>(widget.GameObject, duration, width);

    /// <summary>
    /// Rounds before the cast, which would cut off the fraction: from 100 to 200, factor 0.496
    /// gives 149.6 and so 150, not 149.
    /// </summary>
    protected override void OnUpdate(float factor, bool isFinished) => value = (int)MathF.Round(float.Lerp(from, to, factor));
}

/// <summary>Half the height that the object's orthographic camera sees.</summary>
public partial class MTweenOrthoSize : MTweenValue<float>
{
    Camera? cachedCamera;

    public MTweenOrthoSize() => from = to = 1;

    public override float value
    {
        get => View?.OrthographicSize ?? 0;
        set
        {
            // Without a camera nothing is set, and the getter gives 0.
            if (View is { } view)
                view.OrthographicSize = value;
        }
    }

    public static MTweenOrthoSize Begin(GameObject go, float duration, float to) => Begin<MTweenOrthoSize>(go, duration, to);

    protected override void OnUpdate(float factor, bool isFinished) => value = float.Lerp(from, to, factor);

    Camera? View => cachedCamera ??= GetComponent<Camera>();
}

public partial class MTweenPosition : MTweenValue<Vector3>
{
    public enum Space
    {
        /// <summary>
        /// The default. An object without a RectTransform falls through to its local position.
        /// </summary>
        Anchor,
        Local,
        World,
    }

    /// <summary>
    /// The space in which from and to are meant. Changing it during a tween gives the same numbers
    /// another meaning.
    /// </summary>
    [Authored]
    public Space worldSpace;

    public override Vector3 value
    {
        get =>
            worldSpace switch
            {
                Space.World => Transform.Position,
                Space.Anchor when GameObject.Rect is { } rect => new(rect.AnchoredPosition, 0),
                _ => Transform.LocalPosition,
            };
        // Chooses by the same cases as the getter, so a value read can be written back. In anchor
        // space z reads as 0 and is dropped here.
        set
        {
            if (worldSpace == Space.World)
                Transform.Position = value;
            else if (worldSpace == Space.Anchor && GameObject.Rect is { } rect)
                rect.AnchoredPosition = new(value.X, value.Y);
            else
                Transform.LocalPosition = value;
        }
    }

    /// <summary>
    /// Keeps the space that the tweener already has, so a reused one may still be in that of an
    /// earlier call.
    /// </summary>
    public static MTweenPosition Begin(GameObject go, float duration, Vector3 pos) => Begin<MTweenPosition>(go, duration, pos);

    public static MTweenPosition Begin(GameObject go, float duration, Vector3 pos, Space worldSpace)
    {
        var tween = Begin<MTweenPosition>(go, duration);
        // Must precede Aim, which reads the starting position in this space.
        tween.worldSpace = worldSpace;
        tween.Aim(pos);
        return tween;
    }

    public static MTweenPosition Begin(RectTransform element, float duration, Vector3 pos, Space worldSpace) =>
        Begin(element.GameObject, duration, pos, worldSpace);

    protected override void OnUpdate(float factor, bool isFinished) => value = Vector3.Lerp(from, to, factor);
}

/// <summary>Turns by Euler degrees, each for itself.</summary>
public partial class MTweenRotation : MTweenValue<Vector3>
{
    public override Vector3 value
    {
        get => Transform.LocalEulerAngles;
        set => Transform.LocalEulerAngles = value;
    }

    public static MTweenRotation Begin(GameObject go, float duration, Quaternion rot) =>
        Begin<MTweenRotation>(go, duration, Rotations.ToEuler(rot));

    /// <summary>
    /// Blends each angle as a plain number, not along the shortest turn: from 350 to 10 degrees
    /// passes 180 halfway.
    /// </summary>
    protected override void OnUpdate(float factor, bool isFinished) => value = Vector3.Lerp(from, to, Math.Clamp(factor, 0, 1));
}

public partial class MTweenScale : MTweenValue<Vector3>
{
    public MTweenScale() => from = to = Vector3.One;

    public override Vector3 value
    {
        get => Transform.LocalScale;
        set => Transform.LocalScale = value;
    }

    public static MTweenScale Begin(GameObject go, float duration, Vector3 scale) => Begin<MTweenScale>(go, duration, scale);

    protected override void OnUpdate(float factor, bool isFinished) => value = Vector3.Lerp(from, to, factor);
}

/// <summary>Loudness of the object's audio source, which is off while nothing could be heard.</summary>
public partial class MTweenVolume : MTweenValue<float>
{
    AudioSource? audioSource;

    public MTweenVolume() => from = to = 1;

    public override float value
    {
        get => Source?.Volume ?? 0;
        set
        {
            if (Source is { } source)
                source.Volume = value;
        }
    }

    public static MTweenVolume Begin(GameObject go, float duration, float targetVolume) => Begin<MTweenVolume>(go, duration, targetVolume);

    protected override void OnUpdate(float factor, bool isFinished)
    {
        // Also fills audioSource through Source, so the check below can use the field without a
        // second lookup or error.
        value = float.Lerp(from, to, factor);
        // At 0.01 or less the source is switched off, and it comes back on once the volume rises
        // above that.
        if (audioSource != null)
            audioSource.Enabled = audioSource.Volume > 0.01f;
    }

    AudioSource? Source
    {
        get
        {
            if (audioSource != null)
                return audioSource;
            audioSource = GetComponent<AudioSource>();
            if (audioSource != null)
                return audioSource;
            Log.Error($"TweenVolume needs an AudioSource to work with ({Name})");
            // Stops the tweener, so that its updates do not log the same error again and again.
            Enabled = false;
            return null;
        }
    }
}

/// <summary>Place, rotation and size between two other objects, or from where it stands to one.</summary>
[Authored]
public partial class MTweenTransform : MTweener
{
    /// <summary>
    /// Both are read anew at each update, so the tween follows them if they move. Without from, it
    /// starts where the object stands; without to, nothing happens.
    /// </summary>
    public Transform? from,
        to;

    /// <summary>Ends as a child of <see cref="to"/>.</summary>
    public bool parentWhenFinished;
    (Vector3 position, Quaternion rotation, Vector3 scale)? start;

    public static MTweenTransform Begin(GameObject go, float duration, Transform to) => Begin(go, duration, null, to);

    public static MTweenTransform Begin(GameObject go, float duration, Transform? from, Transform to)
    {
        // A reused tweener may still hold the start of its last run. Setting start to null makes
        // the next update record a new one.
        var tween = Begin<MTweenTransform>(go, duration);
        (tween.from, tween.to, tween.start) = (from, to, null);
        tween.EndIfTimeless();
        return tween;
    }

    protected override void OnUpdate(float factor, bool isFinished)
    {
        if (to == null)
            return;
        // Recorded only once, at the first update with a target, since later updates find the
        // object already moved.
        start ??= (Transform.Position, Transform.Rotation, Transform.LocalScale);
        var (position, rotation, scale) = from != null ? (from.Position, from.Rotation, from.LocalScale) : start.Value;
        Transform.Position = Vector3.Lerp(position, to.Position, factor);
        Transform.LocalScale = Vector3.Lerp(scale, to.LocalScale, factor);
        // Only the rotation has its factor clamped; position and scale take it as it comes and may
        // overshoot.
        Transform.Rotation = Quaternion.Slerp(rotation, to.Rotation, Math.Clamp(factor, 0, 1));
        // Comes last, once the final position, rotation and scale are set.
        if (isFinished && parentWhenFinished)
            Transform.SetParent(to, true);
    }
}
