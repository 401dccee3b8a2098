namespace Engine;

public enum PathMode { None, Full3D, TopDown2D, Side2D }

/// <summary>
/// Values that move over time. A tween starts by itself, reads its start value when it first runs, eases out quadratically on the
/// scaled clock unless told otherwise, and ends silently with its target.
/// </summary>
public static class Tween
{
    public static TweenHandle Move(Transform t, Vector3 to, float seconds) => throw new NotImplementedException();
    public static TweenHandle MoveX(Transform t, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle MoveY(Transform t, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle MoveZ(Transform t, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle MoveLocal(Transform t, Vector3 to, float seconds) => throw new NotImplementedException();
    public static TweenHandle MoveLocalX(Transform t, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle MoveLocalY(Transform t, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle MoveLocalZ(Transform t, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Anchored(RectTransform t, Vector2 to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Anchored3D(RectTransform t, Vector3 to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Size(RectTransform t, Vector2 to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Scale(Transform t, Vector3 to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Scale(Transform t, float to, float seconds) => Scale(t, new Vector3(to), seconds);
    /// <summary>Euler degrees; may exceed a full turn.</summary>
    public static TweenHandle Rotate(Transform t, Vector3 to, float seconds) => throw new NotImplementedException();
    public static TweenHandle RotateLocal(Transform t, Vector3 to, float seconds) => throw new NotImplementedException();
    /// <summary>From the current place through the points, straight or as a smooth curve.</summary>
    public static TweenHandle Path(Transform t, IReadOnlyList<Vector3> points, float seconds, bool smooth, PathMode mode = PathMode.None, int resolution = 10, bool local = false) => throw new NotImplementedException();
    public static TweenHandle Shake(Transform t, float seconds, Vector3 strength, int vibrato = 10, float randomness = 90, bool fadeOut = true) => throw new NotImplementedException();

    public static TweenHandle Color(Graphic g, Color to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Alpha(Graphic g, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Alpha(SpriteRenderer r, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Color(SpriteRenderer r, Color to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Alpha(CanvasGroup g, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Float(Material m, string property, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Color(Material m, string property, Color to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Alpha(Material m, string property, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Fill(Image image, float to, float seconds) => throw new NotImplementedException();
    /// <summary>Types the text; tags are kept whole and not counted.</summary>
    public static TweenHandle Type(Text text, string to, float seconds) => throw new NotImplementedException();
    public static TweenHandle FieldOfView(Camera c, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle OrthographicSize(Camera c, float to, float seconds) => throw new NotImplementedException();

    /// <summary>Give value tweens an <see cref="TweenHandle.Owner"/>: they have no target that could end them.</summary>
    public static TweenHandle Value(Func<float> get, Action<float> set, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Value(Func<Vector2> get, Action<Vector2> set, Vector2 to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Value(Func<Vector3> get, Action<Vector3> set, Vector3 to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Value(Func<Color> get, Action<Color> set, Color to, float seconds) => throw new NotImplementedException();
    /// <summary>The setter gets whole numbers, rounded down.</summary>
    public static TweenHandle Floor(Func<float> get, Action<float> set, float to, float seconds) => throw new NotImplementedException();
    public static TweenHandle Call(float delay, Action call) => throw new NotImplementedException();

    public static TweenSequence Sequence() => throw new NotImplementedException();
    public static void KillAll(EngineObject target, bool complete = false) => throw new NotImplementedException();
    public static void PauseAll(EngineObject target) => throw new NotImplementedException();
    public static float EaseValue(int ease, float t) => throw new NotImplementedException();
}

/// <summary>A running tween. Options return the handle.</summary>
public sealed class TweenHandle
{
    internal TweenHandle() { }
    public TweenHandle Delay(float seconds) => throw new NotImplementedException();
    /// <summary>0 default, 1 linear, 2 to 31 as the table of eases in docs/engine.md.</summary>
    public TweenHandle Ease(int id) => throw new NotImplementedException();
    /// <summary>The end value is the curve's last one: no snap to 1.</summary>
    public TweenHandle Ease(Curve curve) => throw new NotImplementedException();
    /// <summary>-1 is endless.</summary>
    public TweenHandle Loops(int count, bool yoyo = false) => throw new NotImplementedException();
    public TweenHandle From() => throw new NotImplementedException();
    public TweenHandle Unscaled() => throw new NotImplementedException();
    /// <summary>Stays usable after completion.</summary>
    public TweenHandle Keep() => throw new NotImplementedException();
    public TweenHandle Owner(EngineObject owner) => throw new NotImplementedException();
    public TweenHandle OnStep(Action call) => throw new NotImplementedException();
    /// <summary>Replaces the former one, also while the tween runs.</summary>
    public TweenHandle OnComplete(Action call) => throw new NotImplementedException();
    public bool IsPlaying => throw new NotImplementedException();
    public bool IsAlive => throw new NotImplementedException();
    public float Elapsed => throw new NotImplementedException();
    public void Play() => throw new NotImplementedException();
    public void Pause() => throw new NotImplementedException();
    public void Restart() => throw new NotImplementedException();
    /// <summary>Stays where it is, no callbacks.</summary>
    public void Kill() => throw new NotImplementedException();
    /// <summary>Jumps to the end.</summary>
    public void Complete(bool callbacks = true) => throw new NotImplementedException();
    /// <summary>New end and duration, from the value of the moment, and starts again.</summary>
    public void ChangeEnd(object to, float seconds = -1) => throw new NotImplementedException();
}

/// <summary>Tweens one after another or side by side.</summary>
public sealed class TweenSequence
{
    internal TweenSequence() { }
    /// <summary>The sequence as a tween: options, control, nesting.</summary>
    public TweenHandle Handle => throw new NotImplementedException();
    public TweenSequence Append(TweenHandle tween) => throw new NotImplementedException();
    /// <summary>Starts with the last appended one.</summary>
    public TweenSequence Join(TweenHandle tween) => throw new NotImplementedException();
    public TweenSequence Insert(float time, TweenHandle tween) => throw new NotImplementedException();
    public TweenSequence Wait(float seconds) => throw new NotImplementedException();
    public TweenSequence Call(Action call) => throw new NotImplementedException();
}
