/*
 * Battle orders are given through `F2Util`, from Lua chunks and from C#, and the tests check what
 * the scripts hear and what is left afterwards: references held by the script host, timers, model
 * copies in use and bookings. One test plays long random battles; the others each set up one
 * situation, such as a scene that ends, a missing model, a map object used as a view, or an
 * upload. Time moves only through `Pass`, and slow loads are completed by `FinishLoads`, so where
 * these calls stand decides what an order meets.
 */
using CommonLib.zlib;
using Engine;
using ProtoCmd;
using Xunit;

namespace Client.Tests.Siege;

public class BattleTests : SiegeTest
{
    /// <summary>Callbacks give orders too, among them the removal of their own unit.</summary>
    const string RandomOrders = """
        local function any(...) return (select(math.random(select("#", ...)), ...)) end
        local function orMissing(model) return math.random(12) == 1 and "none" or model end
        local function id() return math.random(4) end
        local function point() return Vector3.New(math.random(-5, 5), -math.random(3, 12), 0) end
        local function shot() return orMissing(any("siege/arrow", "siege/slow")) end
        local function trail() return any("", "siege/trail", "siege/slow") end
        local depth = 0
        local function meddling(fields)
          for name in ("SetSoldierTransform LoadWeaponLeft SetVec SetDir UpdateMove SetDestAttackPos AttackAniStart AttackDone SetTransform GetDamageFromObj"):gmatch("%S+") do
            fields[name] = function() if depth < 3 and math.random(3) == 1 then order() end end
          end
          return fields
        end
        local function newSoldier()
          return soldier(meddling { res = orMissing(any("man", "slow")), weapon = any("", "axe", "slow"), attackType = any(1, 2), attackRange = 2 })
        end
        local orders = {
          function() F2Util.AddSoldier(id(), newSoldier()) end,
          function() F2Util.AddSoldier(id(), newSoldier()) end,
          function() F2Util.AddSoldier(id(), newSoldier()) end,
          function() F2Util.AddBuilding(id(), building(meddling {}), orMissing("house"), 150) end,
          function() F2Util.AddBuilding(id(), building(meddling {}), "house", 150) end,
          function() F2Util.AddMachine(id(), building(meddling {}), orMissing("house"), 150) end,
          function() F2Util.AddWasteBuilding(id(), "house", point(), 150) end,
          function() F2Util.ChangeSoldier(id(), newSoldier()) F2Util.ChangeBuilding(id(), building()) end,
          function() F2Util.RemoveSoldier(id()) end,
          function() F2Util.RemoveBuilding(id()) end,
          function() F2Util.MoveSoldier(id(), point().x, point().y, any(0, 0.1, 1), true, false) end,
          function() F2Util.SoldierPause(id(), any(true, false), 0.1) end,
          function() local gid = id() F2Util.SetSoldierAtkTargetAndMoveToSurroundPos(gid, id(), 2) F2Util.SoldierPlayAttack(gid, 0, 0.1) end,
          function() local gid = id() F2Util.SetBuildingAttackTarget(gid, id()) F2Util.BuildingPlayAttack(gid, 0, 0.1) end,
          function() for gid in pairs(F2Util.battleManager.allSoldiers:ToTable()) do F2Util.SoldierHPChange(gid, 1, 2) end end,
          function() for gid in pairs(F2Util.battleManager.allBuildings:ToTable()) do F2Util.BuildingHPChange(gid, 1, 2) end end,
          function() F2Util.SetSoldierBuffIcon(id(), "rage", true) end,
          function() F2Util.AddArrowToTakeDamage(shot(), id(), id(), 1, 30, 1, "", 0, "", trail()) end,
          function() F2Util.AddArrowToTakeDamage2(shot(), id(), id(), 30, 1, 0, listener "hit", trail()) end,
          function() F2Util.AddArrowToTakeDamage4(shot(), point(), point(), 30, 1, 0, listener "hit", trail(), 0) end,
          function() if math.random(20) == 1 then F2Util.ExitMap() end end,
        }
        function order()
          depth = depth + 1
          orders[math.random(#orders)]()
          depth = depth - 1
        end
        math.randomseed(1)
        jit.off() -- compiled code would hold the tables that it has seen
        """;

    [Fact]
    public void A_thousand_battles_of_random_orders_leave_nothing_behind()
    {
        // `RandomOrders` swaps one model name in twelve for "none" wherever it uses `orMissing`,
        // so failed loads are part of the run and must not fail the test.
        AllowMissingBundles();
        AllowError("prefab can't loaded");
        // Leaves the global function `order` behind for the later chunks; its helpers stay alive
        // as upvalues. The fixed seed makes the script draw the same numbers in each run. Ids come
        // from 1 to 4 only, so orders often hit a unit that exists already, is gone or is still
        // loading. A callback gives an order itself one time in three, and `depth` stops this at
        // three levels, as callbacks could otherwise call each other without end.
        Do(RandomOrders);
        EngineObject.Destroy(map.layerParent!.GameObject);
        for (int round = 0; round < 1000; round++)
        {
            // what is not in the pool comes late
            if (round % 4 == 0)
                ModelManager.GetInst().ClearPoolModel();
            for (int step = 0; step < 5; step++)
            {
                // Six orders run before any time passes, so later ones can meet units whose models
                // have not arrived. Over all rounds this makes 1000 * 5 * 6 = 30,000 orders,
                // besides those from callbacks. Emptying `heard` keeps the log from growing over
                // the rounds.
                Do("heard = {} for i = 1, 6 do order() end");
                Pass(0.1f, 0.1f);
            }
            // The dictionaries are collected before the battle ends, and `ToList` makes that
            // happen here, so that they can still be counted when `allBuildings` no longer leads
            // to them.
            var books = battle.allBuildings.Values.Select(building => building.Ctrl!.surroundSoldiersDic).ToList();
            F2Util.ExitMap();
            // `round` stands on both sides only so that a failure shows which round it was.
            Assert.Equal((round, 0, 0, 0), (round, HeldByHost(), TimerManager.Count, books.Sum(book => book.Count)));
            // In the other nine rounds of ten, loads that are still under way run on into the next
            // battle, where a late model must not turn up as a leftover.
            if (round % 10 == 0)
                FinishLoads();
            // Gives objects that were destroyed by the exit a frame to go before the copies and
            // components are counted.
            Pass(0.05f);
            Assert.Empty(CopiesInUse());
            Assert.DoesNotContain(Everything<Component>(), part => part is F2SoldierCtrl or F2BuildingCtrl or UIResMonitor);
        }
    }

    [Fact]
    public void A_scene_that_ends_takes_its_battle_along_and_later_orders_are_dropped()
    {
        AddSoldier(1).setAttackTarget(AddBuilding(2));
        // This model is still loading when the scene ends.
        AddSoldier(3, "res = 'slow'");
        // Gives the battle a running attack and the map a script callback, so that there is
        // something to release when the scene goes.
        Do("F2Util.SoldierPlayAttack(1, 1, 1) map:SetClickCallback(listener 'tap')");
        EngineObject.Destroy(map.Transform.Parent!.GameObject);
        // The load of soldier 3 completes only now, after the scene has gone, and must not leave a
        // copy behind.
        FinishLoads();
        Pass(0.05f);
        Assert.Equal((0, 0, 0), (HeldByHost(), TimerManager.Count, CopiesInUse().Length));
        AddSoldier(4);
        F2Util.SoldierHPChange(1, 1, 2);
        Assert.Empty(CopiesInUse());
    }

    [Fact]
    public void A_building_reports_its_model_after_the_frame_also_when_its_record_was_renewed()
    {
        Do(
            "local hall = building { hears = 'SetTransform', initActive = false } F2Util.AddBuilding(1, hall, 'house', 0) F2Util.ChangeBuilding(1, hall)"
        );
        Do("F2Util.AddBuilding(1, building { hears = 'SetTransform' }, 'house', 0)");
        Do("F2Util.AddMachine(2, building { hears = 'SetTransform AttackDone' }, 'house', 0)");
        // The machine reports at once, while the building is still silent because no frame has
        // passed.
        Assert.Equal("SetTransform:Machine2", Heard());
        Pass(0.05f);
        GameObject.Find("Machine2")!.SendMessage("onAttack");
        // Building 1 was added, changed and added again, yet it reports a single time.
        Assert.Equal("SetTransform:Building1 AttackDone", Heard());
        // The `initActive = false` of the first table still holds, although the table of the
        // second `AddBuilding` does not have it.
        Assert.False(battle.getBuilding(1)!.Body!.GameObject.ActiveInHierarchy);
    }

    [Fact]
    public void A_machine_without_bind_points_is_sorted_as_a_whole()
    {
        Do("F2Util.AddMachine(1, building(), 'ram', 300)");
        Assert.Equal(300, GameObject.Find("Machine1/wheels")!.GetComponent<Renderer>()!.SortingOrder);
    }

    [Fact]
    public void A_building_without_a_model_keeps_its_footprint_but_not_its_script()
    {
        AllowMissingBundles();
        // The first error comes from the failed load, the second from the `BuildingHPChange` order
        // below, which no longer finds the building.
        ExpectError("load role error : prefab can't loaded", "Fight2: can't find a building what id is 1");
        Do("F2Util.AddBuilding(1, building(), 'none', 0)");
        FinishLoads();
        F2Util.BuildingHPChange(1, 1, 2);
        // Half cell (20, 20) is the corner of the footprint. It stays taken until
        // `RemoveBuilding`, even though the host has let go of the script table.
        Assert.Equal((false, 0), (F2BuildUtil.isSmallGridAvailable(20, 20), HeldByHost()));
        F2Util.RemoveBuilding(1);
        Assert.True(F2BuildUtil.isSmallGridAvailable(20, 20));
    }

    [Fact]
    public void An_object_of_the_map_becomes_the_view_of_the_building_with_its_id()
    {
        var building = AddBuilding(5);
        Do("map:AddObjLayer(1, 'walls,0,1,0,0,nil') map:AddObj(5, 1, map:PosToKey(3, 3), 1, 'pine', 0, 0)");
        // The name is made of the tile's cell, 3-3, and the object id 5, which shows that the body
        // is the map's tile and not a model of the building's own.
        Assert.Equal("3-3(5)", building.Body!.Name);
        AssertNear(new(0, -7.36f), building.Body.Position);

        // the tile goes back to its pool, and must not die with the building
        var tile = building.Body.GameObject;
        // The map gives up the tile first, so the building is removed when its view is no longer
        // in the map.
        Do("map:RemoveObj(5, 1) F2Util.RemoveBuilding(5)");
        Pass(0.05f);
        Assert.True(tile != null);
        Assert.Empty(CopiesInUse());
    }

    [Theory]
    [InlineData(1, "pine", 0)]
    [InlineData(1, "pine", 0.05f)]
    [InlineData(2, "build/Sign", 0)]
    [InlineData(2, "build/Sign", 0.05f)]
    public void A_view_that_dies_with_its_building_is_not_used_again_and_its_title_is_reported(int spriteType, string view, float wait)
    {
        AddBuilding(5);
        Do($"map:AddObjLayer(1, 'walls,0,{spriteType},0,0,prefab/building/BuildingTitle2') map:SetTitleConfig(nil, listener 'title')");
        // Here the building goes first, so its view dies while the map still lists object 5. With
        // a wait of 0 the map lets go of it in the same frame, with 0.05 only after a frame has
        // passed.
        Do($"map:AddObj(5, 1, map:PosToKey(3, 3), 1, '{view}', 0, 0) F2Util.RemoveBuilding(5)");
        if (wait > 0)
            Pass(wait);
        // Object 6 asks for the same view right after object 5 is given up, which is when a dead
        // view would be handed out if it had gone back to the pool.
        Do($"map:RemoveObj(5, 1) map:AddObj(6, 1, map:PosToKey(4, 4), 1, '{view}', 0, 0)");
        Pass(0.05f);

        var walls = GameObject.Find("layer_walls")!.Transform;
        // The one child of the layer belongs to object 6, and the one title message to object 5.
        Assert.Equal((1, "title:5:1:false"), (walls.ChildCount, Heard()));
        Assert.Equal(1, walls.GetChild(0).ChildCount);
    }

    [Fact]
    public void Uploads_are_deflated_and_only_the_recording_says_its_size()
    {
        var sent = new List<BaseCmd>();
        Messenger.AddListener<BaseCmd>(ServerEventType.SEND_CMD, sent.Add);
        // C# passes `\\0` on as `\0`, which Lua turns into a zero byte. The text must therefore
        // travel by its length, as a reader that stops at zero would keep only "a".
        Do("F2Util.GetData(9, 'a\\0b') F2Util.SendVideoData(1, 2, 3, 4, 12, '攻城')");

        var actions = Assert.IsType<stBattle2ActionListUserCmd>(sent[0]);
        // `size` stays 0 here although `data` is filled, so a receiver cannot rely on it for
        // action lists.
        Assert.Equal((9u, 0u, "a\0b"), (actions.battleId, actions.size, F2Util.Bytes2String(ZlibUtil.Decompress(actions.data!)!)));
        var video = Assert.IsType<stClientVideoData>(sent[1]);
        Assert.Equal((1ul, 2u, 3u, 4u, 12u), (video.videoID, video.videoTempid, video.expireTime, video.numLimit, video.vtype));
        // `size` counts the deflated bytes, not the text. The Chinese characters take several
        // bytes each, so they come back whole only if both directions use the same encoding.
        Assert.Equal((video.data!.Length, "攻城"), ((int)video.size, F2Util.Bytes2String(ZlibUtil.Decompress(video.data)!)));
    }
}
