/*
 * Checks the marching armies of the strategic map: where a march starts, when it arrives, what a
 * reused line keeps and how the view follows it. The constructor starts the map and defines the
 * Lua function `march`, which makes a record that each test adjusts and hands to
 * `map:AddMarchLine`. Time then runs through `Pass`, and `Heard` returns the arrivals noted since
 * it was last asked. By default a march takes 20 seconds for 20 units, so x equals the seconds
 * travelled.
 */
using Engine;
using Xunit;

namespace Client.Tests.WorldMap;

/// <summary>Marches run along y = -20.5 from x = 0 to x = 20.</summary>
public class MarchLineTests : StrategicMapTest
{
    /// <summary>
    /// `fields` is applied last and so overrides any default of the record, such as its times or
    /// its callback.
    /// </summary>
    public MarchLineTests()
    {
        StartNine();
        Do(
            """
            function march(id, fields)
              local info = SLG.MarchLineInfo.New()
              info.lineId, info.callback, info.endTime = id, note 'arrived', 20000
              info.fromX, info.fromY, info.toX, info.toY = 20, 20, 30, 10
              for name, value in pairs(fields or {}) do info[name] = value end
              return info
            end
            army = GameObject.New('army')
            """
        );
    }

    static Transform Army => GameObject.Find("army")!.Transform;

    /// <summary>
    /// The place is the share of the old schedule times 20. In the second row 15 of 30 seconds have
    /// passed, which gives 10, and 25 seconds remain until the new end at 40. Without an old end
    /// the new one counts: 15 of 60 seconds give 5. The last row has no duration at all and must
    /// not divide by zero; it starts at 0 and arrives at once.
    /// </summary>
    [Theory]
    [InlineData(0, 60_000, 15_000, 0, 5, 45)]
    [InlineData(0, 40_000, 15_000, 30_000, 10, 25)]
    [InlineData(0, 20_000, 15_000, 60_000, 5, 5)] // the march was sped up
    [InlineData(10_000, 20_000, 5_000, 0, 0, 15)] // the march has not begun
    [InlineData(0, 60_000, 60_000, 0, 20, 0)]
    [InlineData(0, 60_000, 90_000, 0, 20, 0)] // the march is over
    [InlineData(5_000, 5_000, 5_000, 0, 0, 0)]
    public void A_march_starts_by_its_old_schedule_and_takes_the_time_that_is_left(
        int start,
        int end,
        int now,
        int oldEnd,
        float x,
        float seconds
    )
    {
        // Real times in milliseconds are too large for a `float`, whose neighbouring values here
        // are 131,072 ms apart, so differences must be taken before any rounding.
        const long Epoch = 1_700_000_000_000;
        Do("map:AddMarchLine(march(1)) map:RemoveMarchLine(1)"); // leaves a used line in the pool
        string times =
            $"startTime = {Epoch + start}, endTime = {Epoch + end}, serverTime = {Epoch + now}, preEndTime = {(oldEnd == 0 ? 0 : Epoch + oldEnd)}";
        Do($"map:AddMarchLine(march(7, {{ marchObj = army, {times} }}))");
        Assert.Equal(x, Army.LocalPosition.X, 0.001);

        // Stops 0.1 seconds short of the arrival to see that it does not come early; the next 0.15
        // seconds then cross it.
        Pass(Math.Max(0, seconds - 0.1f), frame: 1);
        Assert.Equal("", Heard());
        Pass(0.15f);
        Assert.Equal(("arrived 7", 20f), (Heard(), Army.LocalPosition.X));
    }

    /// <summary>
    /// After 1.3, 1.5 and 1.7 units of march the trail is 1.2, 1.4 and 1.6 long: it stays behind
    /// the army and grows by whole steps. A first length of 0 must give no trail rather than fail.
    /// </summary>
    [Theory]
    [InlineData(1500, "60, 20, 40", 1.4)]
    [InlineData(1300, "60, 20, 40", 1.2)]
    [InlineData(1700, "60, 20, 40", 1.6)]
    [InlineData(1700, "60, 20, 0", 1.4)]
    [InlineData(1700, "0, 20, 40", 0)]
    public void Footprints_grow_in_steps(int now, string lengths, double trail)
    {
        var steps = Child(new GameObject("trail").Transform, "steps").GameObject.AddComponent<SpriteRenderer>();
        Do(
            $"local info = march(1, {{ serverTime = {now} }}) info:SetFootMarkObj(GameObject.Find('trail'), {lengths}) map:AddMarchLine(info)"
        );
        Assert.Equal(trail, steps.Size.Y, 0.001);
    }

    [Fact]
    public void A_line_from_the_pool_has_nothing_of_its_last_march()
    {
        var army = Army;
        Do("line = map:AddMarchLine(march(1, { marchObj = army })) line:SetShaderAlpha(0.1) line:SetIsShowLine(false)");
        // A second march with the id of one on the map is refused with nil, while `Init` on the
        // existing line does take new times, here 5 of 20 seconds.
        Assert.Equal("nil", Do("return map:AddMarchLine(march(1))"));
        Do("line:Init(march(1, { serverTime = 5000 }), map)");
        Assert.Equal(5, army.LocalPosition.X);

        Assert.Equal("true", Do("map:RemoveMarchLine(1) return map:AddMarchLine(march(2)) == line"));
        Pass(10);
        var renderer = map.GetMarchLine(2)!.GetComponent<LineRenderer>()!;
        // Ten of 20 seconds put the new march at half its way, visible and with alpha 0.8, so
        // neither the 0.1 nor the hidden state set for march 1 came along.
        Assert.Equal(
            (true, 0.8f, 0.5f),
            (renderer.IsActive, renderer.Material!.GetFloat("_A"), MathF.Round(renderer.Material.GetFloat("_Pos"), 2))
        );
        // The army went to the pool's root with march 1; march 2, now at 10, does not move it, and
        // the removed march never reports.
        Assert.Equal((map.poolRoot, 20f, ""), (army.Parent, army.LocalPosition.X, Heard()));
    }

    /// <summary>Scripts keep their records, change the times and add them again, as when a march is sped up or turns back.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void Each_march_on_the_map_reports_its_arrival_once_and_in_time(int seed)
    {
        const int Marches = 4;
        Rng.Seed(seed);
        Do($"records = {{}} for id = 1, {Marches} do records[id] = march(id) end");
        int now = 0;
        // Ids start at 1, so entry 0 is unused.
        int[] travel = [.. Enumerable.Repeat(20_000, Marches + 1)];
        Dictionary<int, int?> arrivals = []; // of the marches on the map; null after the arrival
        for (int step = 0; step < 300; step++)
        {
            int id = Rng.Range(1, Marches + 1);
            switch (Rng.Range(0, 6))
            {
                case 0:
                    travel[id] = Rng.Range(-100, 3000);
                    // Changes only the record. A march already on the map keeps its arrival, and a
                    // later one starts from the record's own server time, so its travel time
                    // counts from the moment it is added.
                    Do($"local r = records[{id}] r.serverTime = {now} r.endTime = {now + travel[id]}");
                    break;
                case 1 or 2:
                    Do($"map:AddMarchLine(records[{id}])");
                    // `TryAdd` mirrors the refusal of an id already on the map, arrived or not. A
                    // time of zero or less counts as 1 ms, since the arrival is reported in the
                    // next frame, not within the call.
                    arrivals.TryAdd(id, now + Math.Max(1, travel[id]));
                    break;
                case 3:
                    Do($"map:RemoveMarchLine({id})");
                    arrivals.Remove(id);
                    break;
                case 4:
                    // Arrivals must come in time even while the map's object is inactive.
                    map.GameObject.SetActive(!map.GameObject.ActiveSelf);
                    break;
                default:
                    int frame = Rng.Range(5, 900);
                    Pass(frame / 1000f, frame / 1000f);
                    now += frame;
                    break;
            }
            // A null never compares as less or equal, so marches that have reported are not
            // expected again.
            int[] arrived = [.. arrivals.Where(march => march.Value <= now).Select(march => march.Key).Order()];
            foreach (int march in arrived)
                arrivals[march] = null;
            Assert.Equal(arrived.Select(march => $"arrived {march}"), Heard().Split(", ", StringSplitOptions.RemoveEmptyEntries).Order());
        }
    }

    [Fact]
    public void Callbacks_that_use_their_own_records_end_with_them()
    {
        // Each record holds a callback that holds the record, a circle through both Lua and C#.
        // The table has weak keys, so it counts the callbacks without keeping them alive.
        Do(
            """
            callbacks = setmetatable({}, { __mode = 'k' })
            for id = 1, 50 do
              local info = march(id)
              local function arrive() return info end
              callbacks[arrive], info.callback = true, arrive
              map:AddMarchLine(info)
              map:RemoveMarchLine(id)
            end
            """
        );
        Pass(0.05f);
        Do("collectgarbage() collectgarbage()");
        // Of the 50 callbacks up to two may still be held after the collection; more would mean
        // that removed marches keep their records.
        Assert.InRange(int.Parse(Do("local n = 0 for _ in pairs(callbacks) do n = n + 1 end return n")), 0, 2);
    }

    [Fact]
    public void The_view_follows_one_line_until_that_is_removed()
    {
        Do("map:AddMarchLine(march(1)) map:AddMarchLine(march(2, { serverTime = 10000 }))");
        Do("map:StartMarchLineMoveCenter(1) map:StartMarchLineMoveCenter(2)");
        // March 1 is at 2 by now and march 2 at 12, so a centre of 2 shows that the second request
        // was ignored.
        FollowFor(2);
        Assert.Equal(2, Centre.X, 0.1);

        Do("map:RemoveMarchLine(1) map:StartMarchLineMoveCenter(2)");
        // March 2 needs only 8 more seconds, so the view stops at its end; a later `SetCenter`
        // must then not be pulled back.
        FollowFor(9);
        Assert.Equal(20, Centre.X);
        map.SetCenter(20, 20);
        FollowFor(1);
        Assert.Equal(0, Centre.X);
    }

    static void FollowFor(float seconds)
    {
        // Runs 20 frames a second and ticks `TimerManager2` after each, as `Pass` alone does not
        // stand in for that call here.
        for (int frame = 0; frame < seconds * 20; frame++)
        {
            Pass(0.05f);
            TimerManager2.Tick();
        }
    }
}
