namespace SLG;

/// <summary>A point that travels along one straight way after another. One tween serves them all, and ends with its owner.</summary>
/// <param name="step">Gets the point in every frame of a way.</param>
sealed class PointTween(EngineObject owner, Action<Vector3> step, Action? arrived = null)
{
    TweenHandle? handle;

    public Vector3 Point { get; private set; }

    public bool WasStarted => handle != null;

    public bool IsPlaying => handle is { IsPlaying: true };

    /// <summary>Instead of the way that it is on, whose end is then never reported.</summary>
    public TweenHandle Start(Vector3 from, Vector3 to, float seconds, int ease)
    {
        Point = from;
        if (handle is { IsAlive: true })
            handle.ChangeEnd(to, Math.Max(0, seconds));
        else
            handle = Create(to, seconds);
        return handle.Ease(ease);
    }

    /// <summary>Stays where it is.</summary>
    public void Stop() => handle?.Pause();

    /// <summary>Jumps to the end of its way without reporting it.</summary>
    public void Skip() => handle?.Complete(callbacks: false);

    TweenHandle Create(Vector3 to, float seconds) =>
        Tween.Value(() => Point, Reach, to, seconds).Keep().Owner(owner).OnComplete(() => arrived?.Invoke());

    void Reach(Vector3 point)
    {
        Point = point;
        step(point);
    }
}
