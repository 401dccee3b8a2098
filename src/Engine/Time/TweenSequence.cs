/*
 * Plays tweens and calls on one timeline, as a single tween. The builder methods give each part a
 * start and an end in seconds and keep the handle's duration in step with the motion's Length.
 * Apply turns a fraction of Length into a time and moves there from now, the time reached before.
 * Forward and Backward then seek the tweens and make the calls in between.
 */
namespace Engine;

/// <summary>Tweens one after another or side by side.</summary>
public sealed class TweenSequence
{
    readonly SequenceMotion motion = new();

    internal TweenSequence() => Handle = Tweens.Start(motion, 0);

    /// <summary>The sequence as a tween: options, control, nesting.</summary>
    public TweenHandle Handle { get; }

    public TweenSequence Append(TweenHandle tween) => Put(motion.Length, tween);

    /// <summary>Adds a tween that starts together with the one added last.</summary>
    public TweenSequence Join(TweenHandle tween) => Put(motion.LastStart, tween);

    public TweenSequence Insert(float time, TweenHandle tween) => Put(time, tween);

    /// <summary>
    /// Moves only the end, not LastStart: after a 2 second tween at 0 and Wait(1), Append starts at
    /// 3 but Join still at 0.
    /// </summary>
    public TweenSequence Wait(float seconds)
    {
        motion.Length += seconds;
        Handle.SetDuration((float)motion.Length);
        return this;
    }

    public TweenSequence Call(Action call)
    {
        motion.Add(new(motion.Length, motion.Length, null, call));
        return this;
    }

    TweenSequence Put(double start, TweenHandle tween)
    {
        if (double.IsInfinity(tween.Total))
            throw new ArgumentException("an endless tween cannot be a part of a sequence");
        // Makes Tweens.Run drop the tween from its list, so that it follows the sequence's time.
        tween.Nested = true;
        motion.LastStart = start;
        motion.Add(new(start, start + tween.Total, tween, null));
        Handle.SetDuration((float)motion.Length);
        return this;
    }
}

/// <summary>Moves the parts of a sequence to the sequence's own time, forwards and backwards.</summary>
internal sealed class SequenceMotion : Motion
{
    internal readonly record struct Part(double Start, double End, TweenHandle? Tween, Action? Call);

    readonly List<Part> parts = [];
    /// <summary>
    /// Lies before 0 until the first Apply and after a Rewind, so that a call at time 0 counts as
    /// passed.
    /// </summary>
    double now = -1;

    public double Length;
    public double LastStart;
    public override bool IsSequence => true;

    public void Add(Part part)
    {
        parts.Add(part);
        Length = Math.Max(Length, part.End);
    }

    public override void Begin() { }

    public override void Apply(float k)
    {
        double next = k * Length;
        if (next >= now)
            Forward(next);
        else
            Backward(next);
        now = next;
    }

    /// <summary>
    /// Plays the rest up to the end first, else calls between the last step and the end would be
    /// lost.
    /// </summary>
    public override void NextRound()
    {
        Forward(Length);
        Rewind();
    }

    public override void Turn(bool atEnd) => Apply(atEnd ? 1 : 0);

    public override bool Moves(Transform it) => parts.Exists(part => part.Tween?.Moves(it) == true);

    public override void Rewind()
    {
        for (int i = parts.Count - 1; i >= 0; i--)
            parts[i].Tween?.Rewind();
        now = -1;
    }

    void Forward(double next)
    {
        foreach (var part in parts)
        {
            // With now at 2, a part from 0 to 2 is already done and skipped, while one from 2 to 4
            // runs.
            if (part.Start > next || part.End < now || (part.End == now && part.Start < now))
                continue;
            if (part.Call != null)
            {
                if (part.Start > now)
                    Guarded(part.Call);
                continue;
            }
            if (part.Tween!.IsOut)
                continue;
            // The fraction is a float, so next can land just short of End; the tolerance still
            // gives the tween its full Total.
            bool over = next >= part.End - Time.Hair;
            part.Tween.Seek(over ? part.Tween.Total : next - part.Start);
            if (over)
                part.Tween.PassEnd(forward: true);
        }
    }

    void Backward(double next)
    {
        for (int i = parts.Count - 1; i >= 0; i--)
        {
            var part = parts[i];
            if (part.Start > now || part.End < next)
                continue;
            if (part.Call != null && part.Start < now) // a call at the turning point was made on the way there
                Guarded(part.Call);
            if (part.Tween is not { IsOut: false } tween)
                continue;
            tween.PassEnd(forward: false);
            // A step can jump to before the part: for one from 2 to 5, next at 1 gives -1, clamped
            // to 0.
            tween.Seek(Math.Clamp(next - part.Start, 0, tween.Total));
        }
    }

    /// <summary>
    /// An exception let through would skip the remaining parts and leave now at its old value.
    /// </summary>
    static void Guarded(Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            Log.Exception(e, "a call of a sequence");
        }
    }
}
