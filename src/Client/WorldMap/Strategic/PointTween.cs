namespace SLG;

/// <summary>Moves a point along one straight line after another. One tween serves all moves, and ends with its owner.</summary>
/// <param name="step">Called with the point in every frame of a move.</param>
sealed class PointTween(EngineObject owner, Action<Vector3> step, Action? arrived = null)
{
    TweenHandle? handle;

    public Vector3 Point { get; private set; }

    public bool IsPlaying => handle is { IsPlaying: true };

    /// <summary>Whether the current call comes from a step of the move.</summary>
    public bool IsStepping => handle is { IsStepping: true };

    /// <summary>Starts a move. A move that is under way is replaced, and its end is never reported.</summary>
    public TweenHandle Start(Vector3 from, Vector3 to, float seconds, int ease)
    {
        Point = from;
        if (handle is { IsAlive: true })
            handle.ChangeEnd(to, Math.Max(0, seconds));
        else
            handle = Create(to, seconds);
        return handle.Ease(ease);
    }

    /// <summary>Stops the point where it is.</summary>
    public void Stop() => handle?.Pause();

    /// <summary>Jumps to the end of the move without reporting the arrival.</summary>
    public void Skip() => handle?.Complete(callbacks: false);

    TweenHandle Create(Vector3 to, float seconds) =>
        Tween.Value(() => Point, Reach, to, seconds).Keep().Owner(owner).OnComplete(() => arrived?.Invoke());

    void Reach(Vector3 point)
    {
        Point = point;
        step(point);
    }
}
