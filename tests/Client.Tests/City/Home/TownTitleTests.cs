/*
 * Checks the titles above buildings: count-downs, icons, and the requests for them that arrive
 * before, during or after the life of a building's view. A request goes in through the map,
 * directly or from a script; Pass lets the timers run; then Shown turns the visible parts of the
 * title into one string and IsSite tells whether the building still looks like a site. The
 * constructor opens the map, so each test starts with an empty city. Requests may be made for ids
 * that have no building yet, and several tests rest on their being held until one comes.
 */
using Engine;
using Xunit;

namespace Client.Tests.City;

public class TownTitleTests : TownTest
{
    public TownTitleTests() => Open();

    /// <summary>
    /// Seconds are rounded up before the format is chosen: 59.5 becomes 60 and so gets three
    /// fields, while 5 gets two. With a day text, 90000 = 86400 + 3600 gives one day and one hour;
    /// without it the hours run on to 25.
    /// </summary>
    [Theory]
    [InlineData(3725, "", "01:02:05")]
    [InlineData(3605, "", "01:00:05")]
    [InlineData(125, "", "00:02:05")]
    [InlineData(5, "", "00:05")]
    [InlineData(59.5f, "", "00:01:00")]
    [InlineData(90000, "", "25:00:00")]
    [InlineData(90000, "d", "1d01:00:00")]
    public void Count_downs_leave_out_empty_days_and_minutes(float seconds, string dayText, string expected)
    {
        map.dayStr = dayText;
        Assert.Equal(expected, map.Titles.timeToStr(seconds));
    }

    [Fact]
    public void A_count_down_runs_by_ticks_and_ends_the_building_site()
    {
        // Set before the building exists; the flag has to be remembered until the view arrives.
        BuildBuildingUtil.SetBuildingCreate(7, true);
        Build(7, 2, 2, 2);
        // Of 10 seconds 5 have already passed, so 5 are left and the bar is half full. The fill is
        // compared with the middle of the sprite's texture range, not with 0.5, since the sprite
        // may lie anywhere in its atlas.
        map.SetTitlePro(7, "hammer", 10, 5, 2);
        Pass(0.01f);
        Assert.Equal("FillSprite 00:05 2秒可免费 hammer", Shown(7));
        var bar = BuildBuildingUtil.GetBuildingTitle(7)!.GetComponentInChildren<SpriteRenderer>()!;
        Assert.Equal((bar.Sprite!.OuterUv.X + bar.Sprite.OuterUv.Z) / 2, bar.Material!.GetFloat("_Fill"), 0.001);

        // A single frame of 60 seconds must not use up the 5 that are left, because the count goes
        // by ticks and not by the time that passed. The next 4 seconds, in ordinary frames, bring
        // it to 00:01.
        Pass(60, frame: 60);
        Assert.Contains("00:05", Shown(7));
        Pass(4);
        Assert.Equal(("FillSprite 00:01 hammer", true), (Shown(7), IsSite(7)));
        Pass(2);
        Assert.Equal(("", false), (Shown(7), IsSite(7)));
    }

    /// <summary>A count-down of no time ends one that was sped up.</summary>
    [Theory]
    [InlineData("", 1, "")]
    [InlineData("", 0, "")]
    [InlineData("map:SetTitleIcon(7, 'grain')", 1, "grain")]
    [InlineData("map:SetTitleIcon(7, 'grain')", 0, "grain")]
    [InlineData("map:SetTitleIcon(7, 'grain') map:SetOtherIcon(7, 'hammer') map:SetOtherIcon(7, 'none')", 1, "grain")]
    public void The_end_of_a_count_down_ends_the_site_and_leaves_the_icon(string icons, int seconds, string shown)
    {
        // The site is ended by the count-down, not by a script: the 60 seconds are replaced by 1
        // or 0 while they run, and both must clear the bar, the text and the site. In the last row
        // the second icon is set and taken away again, so "grain" remains alone.
        Build(7, 2, 2, 2);
        Do($"{icons} BuildBuildingUtil.SetBuildingCreate(7, true) map:SetTitlePro(7, 'hammer', 60, 0, 0)");
        Pass(0.5f);
        map.SetTitlePro(7, "hammer", seconds, 0, 0);
        Pass(2);
        Assert.Equal((shown, false), (Shown(7), IsSite(7)));
    }

    [Fact]
    public void A_count_down_of_a_month_runs_as_fast_as_any_other()
    {
        Build(7, 2, 2, 2);
        map.SetTitlePro(7, "hammer", 2_592_000, 0, 0);
        // Stopping just short of 6 seconds keeps clear of a tick: 720 hours less 5 seconds is
        // 719:59:55. The second call has 2,592,000 - 2,588,400 = 3600 seconds left and reaches
        // 00:59:55 in the same time.
        Pass(5.95f);
        Assert.Equal("FillSprite 719:59:55 hammer", Shown(7));
        map.SetTitlePro(7, "hammer", 2_592_000, 2_588_400, 0);
        Pass(5.95f);
        Assert.Equal("FillSprite 00:59:55 hammer", Shown(7));
    }

    [Fact]
    public void Requests_for_other_buildings_do_not_hasten_a_count_down()
    {
        Build(7, 2, 2, 2);
        Build(8, 2, 5, 5);
        map.SetTitlePro(7, "hammer", 600, 0, 0);
        // Building 9 does not exist yet, so its count-down has to run while it is held.
        map.SetTitlePro(9, "hammer", 600, 0, 0);
        // 100 frames of 0.02 s make 2 seconds, in which 600 falls to 598, or 00:09:58. Were the
        // shared ticking restarted or doubled by the calls for 8 and 10, buildings 7 and 9 would
        // show another time.
        for (int frame = 0; frame < 100; frame++)
        {
            map.SetTitlePro(8, "hammer", 600, 0, 0);
            map.SetTitleIcon(10, "grain");
            Pass(0.02f, 0.02f);
        }
        Build(9, 2, 8, 8);
        Pass(0.15f);
        Assert.Equal(("FillSprite 00:09:58 hammer", "FillSprite 00:09:58 hammer"), (Shown(7), Shown(9)));
    }

    /// <summary>
    /// Held requests keep ageing: 60 seconds show 58 after the wait, and 1 second has run out. A
    /// title icon replaces a held count-down, ClearTimer leaves a held icon alone, and Release
    /// drops what is held.
    /// </summary>
    [Theory]
    [InlineData("map:SetTitlePro(7, 'hammer', 60, 0, 0)", "FillSprite 00:58 hammer")]
    [InlineData("map:SetTitlePro(7, 'hammer', 1, 0, 0)", "")]
    [InlineData("map:SetTitlePro(7, 'hammer', 60, 0, 0) map:SetTitleIcon(7, 'grain')", "grain")]
    [InlineData("map:SetOtherIcon(7, 'grain') map:ClearTimer()", "grain")]
    [InlineData("map:SetTitleIcon(7, 'grain') map:Release()", "")]
    public void The_last_request_waits_for_its_building(string requests, string shown)
    {
        Do(requests);
        Pass(2);
        Build(7, 2, 2, 2);
        Pass(0.4f);
        Assert.Equal(shown, Shown(7));
    }

    [Theory]
    [InlineData("map:SetTitlePro(7, 'hammer', 60, 0, 0)", "map:SetOtherIcon(7, 'grain')", "FillSprite 00:01:00 hammer grain")]
    [InlineData("map:SetOtherIcon(7, 'grain')", "map:SetTitlePro(7, 'hammer', 60, 0, 0)", "FillSprite 00:01:00 hammer grain")]
    [InlineData("map:SetTitleIcon(7, 'grain')", "map:SetTitleIcon(7, 'hammer')", "hammer")]
    public void A_call_right_after_the_building_has_come_follows_the_held_request(string held, string next, string shown)
    {
        Build(8, 2, 5, 5);
        BuildBuildingUtil.DelBuilding(8, false); // the model is pooled, so it comes at once from now on
        // One script call, so no frame passes between the arrival of the building and the next
        // request. A count-down and a second icon add up in either order, whereas of two title
        // icons the later one wins.
        Do($"{held} BuildBuildingUtil.AddBuilding(7, 2, 0, Vector2.New(1, 1), 'house', 0, nil) {next}");
        Pass(0.3f);
        Assert.Equal(shown, Shown(7));
    }

    [Fact]
    public void A_count_down_waits_for_the_view_that_replaces_a_deleted_one()
    {
        Build(7, 2, 2, 2);
        map.SetTitleIcon(7, "grain");
        BuildBuildingUtil.DelBuilding(7, false);
        // The building is gone at this point, so the request has to wait for the next view with
        // the same id; the icon of the deleted view must not come back with it.
        map.SetTitlePro(7, "hammer", 10, 0, 0);
        Build(7, 2, 2, 2);
        Pass(0.3f);
        Assert.Equal("FillSprite 00:10 hammer", Shown(7));
    }

    /// <summary>
    /// SetTitleIcon and ClearTimer leave the second icon in place; SetOtherIcon with "none" is the
    /// call here that removes it.
    /// </summary>
    [Theory]
    [InlineData("map:SetTitleIcon(7, 'none') map:SetTitlePro(7, 'hammer', 60, 0, 0)", "FillSprite 00:01:00 hammer grain")]
    [InlineData("map:ClearTimer() map:SetTitleIcon(7, 'hammer')", "hammer grain")]
    [InlineData("map:ClearTimer() map:SetOtherIcon(7, 'none') map:SetTitleIcon(7, 'hammer')", "hammer")]
    public void The_second_icon_outlasts_its_record_until_a_script_takes_it_away(string calls, string shown)
    {
        Build(7, 2, 2, 2);
        Do("map:SetOtherIcon(7, 'grain') " + calls);
        Pass(0.3f);
        Assert.Equal(shown, Shown(7));
    }

    [Fact]
    public void A_title_function_is_released_when_another_takes_its_place()
    {
        Do("map:SetTitleConfig(nil, log 'first')");
        // Counts the script references after the first function is set. Replacing it may lower the
        // count but not raise it, otherwise each new configuration would leak a function. The nil
        // argument reaches the script as false.
        int handles = lua.luaState!.HandleCount;
        Do("map:SetTitleConfig(nil, log 'second') map:DisposeTitle(1, 2, nil)");
        Assert.Equal("second1,2,false", Reports());
        Assert.InRange(lua.luaState.HandleCount, 0, handles);
    }

    [Fact]
    public void A_pooled_title_neither_shows_nor_counts_for_its_last_building()
    {
        Build(7, 2, 2, 2);
        map.SetOtherIcon(7, "grain");
        map.SetTitlePro(7, "hammer", 1, 0, 0);
        var title = BuildBuildingUtil.GetBuildingTitle(7);
        BuildBuildingUtil.DelBuilding(7, false);

        Build(8, 2, 5, 5);
        // The test proves something only if the title is really reused. The 1-second count-down of
        // building 7 would run out during the wait below, and must not clear the icon that now
        // belongs to building 8.
        Assert.Same(title, BuildBuildingUtil.GetBuildingTitle(8));
        map.SetTitleIcon(8, "hammer");
        Pass(2);
        Assert.Equal("hammer", Shown(8));
    }

    /// <summary>
    /// Reads the active flag of the model's "create" part; the building must have its model
    /// already, or the lookup fails.
    /// </summary>
    static bool IsSite(int gid) => BuildBuildingUtil.GetBuilding(gid)!.Transform.Find("create")!.GameObject.ActiveSelf;

    /// <summary>
    /// Returns the visible parts of a building's title: the bar by its name, texts by what they say, icons by their sprite.
    /// </summary>
    static string Shown(int gid) =>
        string.Join(
            ' ',
            ChildrenOf(BuildBuildingUtil.GetBuildingTitle(gid)!.Transform)
                .Select(part => part.GameObject)
                .Where(part => part.ActiveInHierarchy)
                .Select(part =>
                    part.Name == "FillSprite"
                        ? part.Name
                        : part.GetComponent<WorldText>()?.Text ?? part.GetComponent<SpriteRenderer>()!.Sprite!.Name
                )
        );
}
