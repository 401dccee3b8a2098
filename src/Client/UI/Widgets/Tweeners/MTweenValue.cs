/// <summary>A tweener between two values of one kind.</summary>
[Authored]
public abstract partial class MTweenValue<T> : MTweener
    where T : struct
{
    public T from;
    public T to;

    /// <summary>The current value of the tweened property.</summary>
    public abstract T value { get; set; }

    public override void SetStartToCurrentValue() => from = value;

    public override void SetEndToCurrentValue() => to = value;

    public void SetCurrentValueToStart() => value = from;

    public void SetCurrentValueToEnd() => value = to;

    /// <summary>Returns the object's own tweener of this kind, or a new one, on its way to the target.</summary>
    protected static TTween Begin<TTween>(GameObject go, float duration, T target)
        where TTween : MTweenValue<T>, new()
    {
        var tween = Begin<TTween>(go, duration);
        tween.Aim(target);
        return tween;
    }

    /// <summary>Sets the tween to run from the current value to the target.</summary>
    protected void Aim(T target)
    {
        (from, to) = (value, target);
        EndIfTimeless();
    }
}
