/// <summary>Drags, the momentum that they leave, and glides to a point.</summary>
public partial class BigmapScrollRect
{
    /// <summary>The frames a second for which velocities and their damping are meant.</summary>
    const float UsualFrames = 30;

    /// <summary>The part of its speed that a coasting map keeps in each of these frames.</summary>
    const float KeptSpeed = 0.7f;
    const float Standstill = 0.001f;

    /// <summary>The speed of a glide, in content units a second.</summary>
    [Authored, LuaHidden]
    public float _tweenSpeed = 500;

    /// <summary>Whether drags and zoom are allowed.</summary>
    bool enableScale = true;
    bool drag;

    /// <summary>The map's velocity under a perspective camera, in content units a usual frame.</summary>
    Vector2 velocity;
    Vector2 prevPos;
    TweenHandle? posTweener;
    bool glideHoldsInput;

    internal void SetDragSpeed(float speed) => ScrollSensitivity = speed;

    internal void SetTweenSpeed(float speed) => _tweenSpeed = speed;

    internal void SetScaleEnable(bool on) => enableScale = on;

    /// <summary>Glides until that point of the world is in the middle. The player cannot move the map meanwhile.</summary>
    internal void TweenToPos(Vector3 world, Action? complete)
    {
        Vector3 target = Centring(Content!.InverseTransformPoint(world));
        float seconds = _tweenSpeed > 0 ? Vector3.Distance(target, GetMapPos()) / _tweenSpeed : 0;
        StartGlide(target, seconds, complete, null);
        glideHoldsInput = true;
        enableScale = false;
    }

    internal void TweenToLocalPos(Vector3 point, float duration, Action? complete, Action? update) =>
        StartGlide(Centring(point), duration, complete, update);

    /// <summary>Stops the glide. The follow-up runs only if there has ever been a glide.</summary>
    internal void StopPosTweener(Action? followUp)
    {
        if (posTweener == null)
            return;
        EndGlide();
        followUp?.Invoke();
    }

    [LuaHidden]
    public override void OnBeginDrag(PointerEventData e)
    {
        if (!enableScale)
            return;
        drag = true;
        pressure.Clear();
        onBeginDragFunc?.Invoke();
        base.OnBeginDrag(e);
    }

    [LuaHidden]
    public override void OnDrag(PointerEventData e)
    {
        if (!enableScale)
            return;
        if (!IsPerspective)
            base.OnDrag(e);
        else if (drag)
            velocity += e.Delta * ScrollRadio;
    }

    /// <summary>Ends the drag, even while a glide holds the input: the glide may have begun in the middle of this drag.</summary>
    [LuaHidden]
    public override void OnEndDrag(PointerEventData e)
    {
        base.OnEndDrag(e);
        drag = false;
    }

    /// <summary>Moves the map by its momentum: as far as in frames of the usual length, however long they really are.</summary>
    void Coast()
    {
        if (velocity.Length() < Standstill)
            velocity = default;
        float seconds = Time.UnscaledDelta;
        if (velocity != default && seconds > 0)
        {
            Vector2 measured = (Content!.AnchoredPosition - prevPos) / seconds;
            float lost = 1 - MathF.Pow(KeptSpeed, seconds * UsualFrames);
            Vector2 way = lost * (velocity * KeptSpeed / (1 - KeptSpeed) + measured);
            velocity = Vector2.Lerp(velocity, measured, lost);
            SetContentAnchoredPosition(Content.AnchoredPosition + way);
        }
        prevPos = Content!.AnchoredPosition;
    }

    void StartGlide(Vector3 target, float seconds, Action? complete, Action? update)
    {
        EndGlide();
        velocity = default;
        posTweener = Tween
            .MoveLocal(Content!, target, seconds)
            .Ease(Ease.Linear)
            .Unscaled()
            .OnStep(() =>
            {
                update?.Invoke();
                CorrectPos();
            })
            .OnComplete(() =>
            {
                EndGlide();
                complete?.Invoke();
            });
    }

    void EndGlide()
    {
        posTweener?.Kill();
        enableScale |= glideHoldsInput;
        glideHoldsInput = false;
    }
}
