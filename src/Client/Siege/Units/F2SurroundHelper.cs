using kq.siege;

/// <summary>
/// Finds a soldier its spot at a building: melee soldiers on the half cells around the footprint, ranged ones on
/// <see cref="AttackRings"/>. The nearest free spot wins; when all are taken, any usable one is drawn. The building keeps the bookings.
/// </summary>
[LuaVisible]
public class F2SurroundHelper(F2Soldier soldier)
{
    internal static readonly Vector2 NoSpot = Vector2.Zero;

    /// <summary>
    /// The weight of the squared sideways distance against the vertical one, when a ranged soldier picks the nearest spot.
    /// </summary>
    const float SidewaysWeight = 1.5f;

    /// <summary>The height of the soldier's rings divided by their width.</summary>
    public float CIRCLE_SCALE_Y = 0.5f;

    /// <summary>Degrees to either side of the vertical through the building, within which spots may be shared.</summary>
    public int CIRCLE_MAX_ANGLE = 60;

    /// <summary>The spots that the running search picks from at random when none is free.</summary>
    readonly List<Vector2> fallbacks = [];

    /// <summary>Returns a spot, or <see cref="NoSpot"/>. Ranged soldiers try again one ring further in, once for each ring.</summary>
    internal Vector2 Search(Vector2 myPos, F2BuildingCtrl target, AttackRings rings, int maxAngle, bool ignoreOther)
    {
        if (soldier.unitInfo is { IsMelee: true })
            return MeleeSpot(myPos, target, rings.Spacing, ignoreOther);
        int passes = rings.Count == 0 ? 1 : rings.Count;
        var spot = NoSpot;
        for (int pass = 0; pass < passes && spot == NoSpot; pass++)
        {
            spot = RangedSpot(myPos, target, rings, maxAngle, ignoreOther);
            rings = rings with { Range = rings.Range - rings.Spacing };
        }
        return spot;
    }

    Vector2 MeleeSpot(Vector2 myPos, F2BuildingCtrl target, float spacing, bool ignoreOther)
    {
        var ring = target.MeleeRing;
        var held = target.soldierInDic(soldier.ID);
        if (held != NoSpot)
            return held;
        return Book(target, NearestOnRing(target, myPos, ring, (int)spacing), ignoreOther);
    }

    Vector2 RangedSpot(Vector2 myPos, F2BuildingCtrl target, AttackRings rings, int maxAngle, bool ignoreOther)
    {
        // without a spacing the points would never get round the ring
        if (!(rings.Spacing > 0))
            return NoSpot;
        CIRCLE_SCALE_Y = rings.YScale;
        float maxRatio = MathF.Tan(float.DegreesToRadians(maxAngle));
        return Book(target, NearestInReach(target, rings.Centre, myPos, target.PointsOf(rings), maxRatio, ignoreOther), ignoreOther);
    }

    Vector2 Book(F2BuildingCtrl target, Vector2 spot, bool ignoreOther)
    {
        if (!ignoreOther && spot != NoSpot)
            target.addASurroundSoldier(spot, soldier);
        return spot;
    }

    /// <summary>
    /// Returns the nearest free point of the ring. With a stride n, only every nth point is a spot; the points between are fallbacks.
    /// </summary>
    Vector2 NearestOnRing(F2BuildingCtrl target, Vector2 pos, List<Vector2> ring, int stride)
    {
        stride = Math.Max(stride, 1);
        var nearest = NoSpot;
        float best = float.MaxValue;
        fallbacks.Clear();
        for (int i = 0; i < ring.Count; i += stride)
        {
            if (!IsUsable(ring[i]))
                continue;
            float distance = Vector2.Distance(pos, ring[i]);
            if (distance < best && !target.hasSomething2(ring[i]))
            {
                best = distance;
                nearest = ring[i];
            }
            if (stride == 1)
                fallbacks.Add(ring[i]);
            for (int between = i + 1; between - i < stride && between < ring.Count; between++)
                fallbacks.Add(ring[between]);
        }
        return nearest != NoSpot ? nearest : DrawFallback();
    }

    /// <param name="maxRatio">Width over height of the band in which spots may be shared.</param>
    Vector2 NearestInReach(F2BuildingCtrl target, Vector2 centre, Vector2 pos, List<Vector2> points, float maxRatio, bool ignoreOther)
    {
        var nearest = NoSpot;
        float best = float.MaxValue;
        foreach (var point in points)
        {
            // the score is tested first, which spares most points the look-ups
            var way = point - pos;
            float score = (SidewaysWeight * way.X * way.X) + (way.Y * way.Y);
            if (score < best && (IsShared(point) || !target.hasSomething2(point)) && IsUsable(point))
            {
                best = score;
                nearest = point;
            }
        }
        if (nearest != NoSpot)
            return nearest;
        fallbacks.Clear();
        fallbacks.AddRange(points.Where(IsUsable));
        return DrawFallback();

        bool IsShared(Vector2 point) => ignoreOther && Math.Abs((point.X - centre.X) / (point.Y - centre.Y)) < maxRatio;
    }

    static bool IsUsable(Vector2 point) => F2BuildUtil.isWorldPosAvailable(point.X, point.Y);

    /// <summary>Returns a random fallback. The last fallback is never picked, unless it is the only one.</summary>
    Vector2 DrawFallback() => fallbacks.Count > 0 ? fallbacks[Rng.Range(0, fallbacks.Count - 1)] : NoSpot;
}
