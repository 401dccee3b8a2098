using kq.city;
using kq.siege;

// The spots around the building: which there are, and who has booked which.
public partial class F2BuildingCtrl
{
    const string MeleeRingKey = "0_0";
    const float SpotKeyStep = 1024;

    /// <summary>
    /// The soldier who holds each spot, by the spot's coordinates truncated to whole numbers: a booking covers about a square unit.
    /// </summary>
    public readonly Dictionary<int, F2Soldier> surroundSoldiersDic = [];

    // Caches of the candidate spots, filled once whatever changes later. Rings are keyed by their range and spacing alone.
    readonly Dictionary<string, List<Vector2>> pointDic = [];
    readonly Dictionary<string, List<Vector2>> circlePointDic = [];

    internal List<Vector2> MeleeRing => pointDic.GetValueOrDefault(MeleeRingKey) ?? (pointDic[MeleeRingKey] = SearchPoints());

    /// <summary>Books a spot for a soldier, unless the spot is booked already.</summary>
    public void addASurroundSoldier(Vector2 pos, F2Soldier soldier) => surroundSoldiersDic.TryAdd(SpotKey(pos), soldier);

    /// <summary>Whether the spot is booked. The spacing plays no part.</summary>
    public bool hasSomething2(Vector2 pos, float spacing = 0) => surroundSoldiersDic.ContainsKey(SpotKey(pos));

    /// <summary>The first spot that this soldier holds, cut to whole numbers; (0, 0) for none.</summary>
    public Vector2 soldierInDic(int gid)
    {
        if (FirstKeyOf(gid, 1) is not { } key)
            return F2SurroundHelper.NoSpot;
        // the key is x * SpotKeyStep + y, and y is negative on the map, so x is found by rounding, not by truncating
        float x = MathF.Round(key / SpotKeyStep);
        return new(x, key - (x * SpotKeyStep));
    }

    public void removeSurroundSoldier(F2Soldier soldier) => removeSurroundSoldierByGid(soldier.ID, 1);

    /// <summary>Frees the first spot held by any of a troop's <paramref name="len"/> ids, which begin at <paramref name="gid"/>.</summary>
    public void removeSurroundSoldierByGid(int gid, int len)
    {
        if (FirstKeyOf(gid, len) is { } key)
            surroundSoldiersDic.Remove(key);
    }

    public void clearSurroundSoldiers() => surroundSoldiersDic.Clear();

    /// <summary>
    /// For range and spacing 0, returns a random point of the melee ring other than its first and last, once a search has built the ring.
    /// Otherwise returns (0, 0).
    /// </summary>
    public Vector2 RandomAPos(float range, float spacing) =>
        pointDic.GetValueOrDefault(CacheKey(range, spacing)) is { Count: > 1 } ring
            ? ring[Rng.Range(1, ring.Count - 1)]
            : F2SurroundHelper.NoSpot;

    internal List<Vector2> PointsOf(AttackRings rings)
    {
        string key = CacheKey(rings.Range, rings.Spacing);
        if (!circlePointDic.TryGetValue(key, out var points))
            circlePointDic[key] = points = rings.Points(parent?.surroundRange ?? F2Building.DefaultSurroundRange);
        return points;
    }

    static int SpotKey(Vector2 pos) => new Cell((int)pos.X, (int)pos.Y).ObjectKey;

    static string CacheKey(float range, float spacing) => FormattableString.Invariant($"{range:G7}_{spacing:G7}");

    int? FirstKeyOf(int gid, int count)
    {
        foreach (var (key, soldier) in surroundSoldiersDic)
            if (soldier.ID >= gid && soldier.ID - gid < count)
                return key;
        return null;
    }

    /// <summary>
    /// Returns the melee ring: the border of the square of half cells around the footprint. The order decides which points a stride picks.
    /// </summary>
    List<Vector2> SearchPoints()
    {
        var ring = new List<Vector2>();
        if (parent?.unitInfo is not { } info || F2Util.Map is not { } map)
            return ring;
        int far = info.smallLength + 1;
        for (int k = 0; k < far; k++)
            Add(far, k);
        for (int k = far; k > 0; k--)
            Add(k, far);
        for (int k = far; k > 0; k--)
            Add(0, k);
        for (int k = 1; k < far; k++)
            Add(k, 0);
        Add(0, 0);
        return ring;

        void Add(int x, int y) => ring.Add(map.Grid.Halves.CentreOf((2 * info.Pos_X) + x, (2 * info.Pos_Y) + y));
    }
}
