/*
 * Tests the objects and titles that scripts put on the world map, and the pools behind them. The
 * constructor starts nine pieces and adds two object layers: type 1 with an offset and a title
 * prefab, type 2 with neither. Its title function records the id, whether the title is shown, and
 * whether the object can be found at that moment, so the expected strings also fix the order of
 * registration and report. The last test uses Pool directly, without the map.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.WorldMap;

public class WorldObjectTests : StrategicMapTest
{
    public WorldObjectTests()
    {
        // The pool holds a single title, so a second one given back finds no room.
        map.titlePoolSize = 1;
        StartNine();
        // The wrapper around note drops whatever Awake is passed, so only the word "awake" is
        // heard.
        Do(
            """
            Title.New = function() return { Awake = function() note('awake')() end } end
            map:SetTitleConfig(nil, function(id, type, shown) note('title')(id, shown, map:GetLayerObj(id, type) ~= nil) end)
            map:AddObjLayer(1, 'towns,5000,1,0.5,-0.25,prefab/Title')
            map:AddObjLayer(2, 'armies,6000,0,0,0,nil')
            """
        );
    }

    /// <summary>The cell lies at 0, -23.5. Only "mine" has a row in the offset table.</summary>
    [Theory]
    [InlineData("Town", 0.5, -23.75)]
    [InlineData("mine", 0.5 - 0.98 + 0.1, -23.75 - 0.4775 - 0.06)]
    public void A_sprite_is_shifted_and_sorted_within_its_piece_and_its_title_stays_on_the_cell(string sprite, double x, double y)
    {
        // The key 230023 is 23 * 10000 + 23. The layer adds 0.5 and -0.25 to the cell. For "mine"
        // the trimmed sprite adds (4 - 200) / 2 / 100 = -0.98 and (4.5 - 100) / 2 / 100 = -0.4775,
        // and its table row of 10, 6 adds 0.1 and -0.06.
        Do($"map:AddObj(7, 1, 230023, '{sprite}')");
        var town = map.GetLayerObj(7, 1)!;
        Assert.Equal(5063, town.GetComponent<SpriteRenderer>()!.SortingOrder);
        Assert.Equal(x, town.Transform.Position.X, 0.001);
        Assert.Equal(y, town.Transform.Position.Y, 0.001);
        Assert.Equal(0, Vector3.Distance(new(0, -23.5f, 0), town.Transform.GetChild(0).Position), 0.001);
    }

    /// <summary>
    /// An added object is registered before its title is reported, except through AddObjWithTitle,
    /// and on removal the title goes while the object can still be found. In the first case the
    /// repeated id replaces the object, and "awake" is heard once because the title returns from
    /// the pool. In the last case the failed AddObjLayer leaves no layer 3 behind.
    /// </summary>
    [Theory]
    [InlineData(
        "map:AddObj(7, 1, 0, 'town') map:AddObj(7, 1, 0, 'town')",
        "awake, title 7 true true, title 7 false true, title 7 true true",
        "obj id repeat error"
    )]
    [InlineData("map:AddObj3(7, 1, 0, nil, 'town', false) map:AddTitle(7, 1, 0, GameObject.New()) map:RemoveObj(7, 1)", "")]
    [InlineData("map:AddObjWithTitle(7, 2, 0, nil, nil, 'prefab/Title')", "awake, title 7 true false")]
    [InlineData("map:AddObj2(7, 2, 0, GameObject.New()) map:AddTitle(7, 2, 0, GameObject.New()) map:RemoveObj(7, 2)", "title 7 false true")]
    [InlineData("map:AddObj(7, 3, 0, 'town')", "", "AddObj type layer not exit - type:3")]
    [InlineData("map:AddTitle(7, 2, 0, GameObject.New())", "", "add title not find")]
    [InlineData("map:AddObjLayer(2, 'again,0,0,0,0,nil')", "", "已经包含相同的objLayer层-again")]
    [InlineData(
        "note('added')((pcall(map.AddObjLayer, map, 3, 'few,0,0'))) map:RemoveObj(7, 3)",
        "added false",
        "RemoveObj type layer not exit - type:3"
    )]
    public void Titles_come_and_go_with_their_objects(string script, string heard, string? error = null)
    {
        if (error != null)
            ExpectError(error);
        Do(script);
        Assert.Equal(heard, Heard());
    }

    [Fact]
    public void The_title_pool_keeps_no_more_than_its_size_and_hands_out_nothing_destroyed()
    {
        // Given back in reverse, the foreign object comes first and is destroyed although the pool
        // is empty. That leaves the one place to titles[1], and titles[0] finds it taken.
        Transform[] titles = [map.CreateTitle("prefab/Title"), map.CreateTitle("prefab/Title"), new GameObject("foreign").Transform];
        Do("map:SetTitleConfig(nil, nil)");
        foreach (var title in titles.Reverse())
            map.DisposeTitle(0, 1, title);
        World.Step(0);
        Assert.Equal([false, true, false], titles.Select(EngineObject.Alive));

        // The pooled title dies while it waits, so CreateTitle has to pass it over and make a new
        // one.
        EngineObject.Destroy(titles[1].GameObject);
        Assert.NotSame(titles[1], map.CreateTitle("prefab/Title"));

        AllowMissingBundles();
        ExpectError("prefab/lost--Lostnot find");
        Assert.Equal("false", Do("return (pcall(map.CreateTitle, map, 'prefab/Lost'))"));
    }

    [Fact]
    public void A_pool_hands_out_the_oldest_living_entry_and_destroys_what_it_has_no_room_for()
    {
        var dropped = new List<Light>();
        // Three of the four lights fit and the fourth goes to OnDestroy. The first then dies
        // inside the pool, so Get skips it, returns the second and third, and then null. The
        // skipped one is not reported to OnDestroy, which is why dropped holds a single light.
        var pool = new Pool<Light>(3, map.poolRoot) { OnDestroy = dropped.Add };
        Light[] lights = [.. Enumerable.Range(0, 4).Select(_ => new GameObject().AddComponent<Light>())];
        Array.ForEach(lights, pool.Release);
        EngineObject.Destroy(lights[0].GameObject);
        Assert.Equal([lights[1], lights[2], null], [pool.Get(), pool.Get(), pool.Get()]);
        // Destruction takes effect with a step of the world, even one of zero length.
        World.Step(0);
        Assert.False(EngineObject.Alive(Assert.Single(dropped)));
    }
}
