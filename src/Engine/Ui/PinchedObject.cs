namespace Engine;

/// <summary>An object that takes pinches, with the fingers on it. The two that came last pinch it, and the others rest.</summary>
sealed class PinchedObject(GameObject target, Pointer first)
{
    public GameObject Target => target;

    public void Add(Pointer finger)
    {
        fingers.Add(finger);
        Begin();
    }

    public void Remove(Pointer finger)
    {
        bool wasPinching = finger == fingers[^1] || finger == fingers[^2];
        fingers.Remove(finger);
        if (fingers.Count == 1)
            fingers[0].DragOn(target);
        else if (wasPinching)
            Begin();
    }

    /// <summary>Tells the object how far its fingers have parted. All of them call it each frame, and the last one counts.</summary>
    public void Step(Pointer caller)
    {
        if (caller != fingers[^1] || Spread == spread)
            return;
        Tell(isNew: false);
    }

    readonly List<Pointer> fingers = [first];
    Vector2 centre;
    Vector2 spread;

    Vector2 Spread => Vector2.Abs(fingers[^1].Position - fingers[^2].Position);

    void Begin()
    {
        centre = (fingers[^1].Position + fingers[^2].Position) / 2;
        spread = Spread;
        Tell(isNew: true);
    }

    void Tell(bool isNew)
    {
        var pinch = new Pinch(isNew, centre, spread, Spread);
        spread = pinch.Spread;
        EventSystem.Execute<IPinchHandler, Pinch>(target, pinch, static (h, p) => h.OnPinch(p));
    }
}
