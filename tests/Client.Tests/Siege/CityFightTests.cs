/*
 * Tests soldiers, icons, shots and attacks in a city whose map stands beside a living siege map.
 * The base constructor first builds the siege map, its scripts and its pooled models; this
 * constructor then wires the city from objects of its own and calls Init. A test gives orders
 * through Lua with Do, lets time run with Pass, and reads the result from roles, from fight or
 * from the notes of the scripts. CopiesInUse and HeldByHost then show whether models and script
 * objects were given back.
 */
using System.Numerics;
using Engine;
using Xunit;

namespace Client.Tests.Siege;

/// <summary>A city beside the siege map, with three role layers and a building 101 at (0, -7).</summary>
public class CityFightTests : SiegeTest
{
    readonly BuildMapManager city;
    readonly BuildRoleManager roles;
    readonly BuildF2BattleManager fight;

    public CityFightTests()
    {
        var ground = Child(new GameObject("Home"), "BuildMapContent(Clone)").GameObject;
        ground.AddComponent<BuildMapDragger>();
        city = ground.AddComponent<BuildMapManager>();
        roles = ground.AddComponent<BuildRoleManager>();
        roles.roleLayer = [Child(ground, "layer0"), Child(ground, "layer1"), Child(ground, "layer2")];
        city.battleManager = fight = ground.AddComponent<BuildF2BattleManager>();
        fight.roleManager = roles;
        fight.OtherRoot = Child(ground, "shots");
        city.root = city.BuildingRoot = city.layerParent = ground.Transform;
        city.selectTrans = Child(ground, "select");
        city.tempTrans = Child(ground, "preview");
        city.sCamera = Child(ground, "camera").GameObject.AddComponent<Camera>();
        // Init comes last, once layers, roots, camera and battle manager are set. The "bare" map
        // is 2 x 1 cells, so the default soldier cell (16, 11) lies outside it and still has to
        // give a position.
        city.Init("bare", 1);
    }

    /// <summary>
    /// A parentIndex without a layer, such as 7 or -1, falls back to layer0. With an empty res, id
    /// 10001 gets the model "hero", while 1001 gets "b_qiangbing_role01" although its row in
    /// HeroConfig names "hero" as well.
    /// </summary>
    [Theory]
    [InlineData("res = 'man', id = 10001, parentIndex = 2", "role/man", "layer2")]
    [InlineData("res = '', id = 10001, parentIndex = 7", "role/hero", "layer0")]
    [InlineData("res = '', id = 1001, parentIndex = -1", "role/b_qiangbing_role01", "layer0")]
    public void The_record_chooses_model_and_layer_and_a_soldier_is_sorted_before_he_moves(string fields, string model, string layer)
    {
        Warm("role/b_qiangbing_role01");
        // The pooled copy is picked out before the soldier exists, so the comparison below proves
        // that this very copy was reused and renamed.
        var spare = Everything<PoolGameObject>().Single(copy => copy.Name.Contains(model)).Transform;
        var soldier = Create(5, fields)!;
        Assert.Equal((spare, "Role5", layer), (soldier.Body, spare.Name, spare.Parent!.Name));
        AssertNear(new(3.2f, -8.96f), soldier.Position);
        // For cell (16, 11) the order is 48 + 44 + 1 = 93 above BuildingOrder. It is checked
        // without a Pass in between, so it must be set on creation.
        Assert.Equal(city.BuildingOrder + (16 * 3) + (11 * 4) + 1, soldier.depth!.order);
    }

    [Fact]
    public void A_soldier_under_a_known_id_replaces_the_former_one_who_leaves_his_icon()
    {
        // The icon is asked for before soldier 5 exists, and a second time while he does; it has
        // to outlast both soldiers.
        Do("BuildRoleUtil.ShowRoleIcon(5, true)");
        var first = Create(5)!;
        var icon = roles.roleIconTrans[5];
        Do("BuildRoleUtil.CreateRoleIcon(5)");
        var second = Create(5, "posx = 11")!;
        Pass(0.05f);
        Assert.NotSame(first, second);
        // One copy and one table in use mean that the first soldier's model and fields were let
        // go. The icon now stands one unit above the second soldier.
        Assert.Equal((1, 1), (CopiesInUse().Length, HeldByHost()));
        AssertNear(second.Position.AsVector2() + Vector2.UnitY, icon.Position);

        Do("BuildRoleUtil.DestroySoldierByGid(5)");
        Pass(0.05f);
        Assert.Equal((1, true), (roles.roleLayer[0].ChildCount, icon.GameObject.ActiveInHierarchy));
    }

    [Fact]
    public void The_soldier_asked_for_last_stays_whichever_model_comes_first()
    {
        // "slow" is not in the pool but the default "man" is, so the second request gets its model
        // first. When "slow" arrives it must be given back, not put in place of the newer soldier.
        Create(5, "res = 'slow'");
        var last = Create(5);
        FinishLoads();
        Assert.Same(last, roles.GetSoldierByGid(5));
        Assert.Single(CopiesInUse());
    }

    [Fact]
    public void A_building_shoots_at_soldiers_and_cells_but_no_soldier_at_a_building()
    {
        Do("BuildBuildingUtil.AddBuilding(101, 1, 0, Vector2.New(0, -7), 'house', 150, nil)");
        var soldier = Create(5)!;
        // Two of the five shots leave, at soldier 5 and at cell (20, 20). Cell (0, 0), the unknown
        // building 102 and the soldier aiming at a building give none, and the health of the
        // unknown soldier 6 is ignored.
        Do(
            """
            BuildF2Util.AddArrowToTakeDamage2("siege/arrow", 101, 5, 10, 1, 7, listener "soldier", "siege/trail")
            BuildF2Util.AddArrowToTakeDamage3("siege/arrow", 101, Vector2.New(20, 20), 10, 1, 8, listener "cell", nil)
            BuildF2Util.AddArrowToTakeDamage3("siege/arrow", 101, Vector2.New(0, 0), 10, 1, 9, listener "corner", nil)
            BuildF2Util.AddArrowToTakeDamage2("siege/arrow", 102, 5, 10, 1, 9, listener "nobody", nil)
            BuildF2Util.AddArrowToTakeDamage("siege/arrow", 5, 101, 1, 10, 1, "", 0, "", nil)
            BuildF2Util.SoldierHPChange(5, 1, 4)
            BuildF2Util.SoldierHPChange(6, 1, 4)
            """
        );
        Assert.Equal(
            [city.BulletOrder, city.BulletOrder],
            fight.OtherRoot!.GameObject.GetComponentsInChildren<SpriteRenderer>().Select(arrow => arrow.SortingOrder)
        );
        Pass(1);
        // The one object still held is the table of the soldier, so the functions of arrived and
        // of refused shots are released alike.
        Assert.Equal(("soldier:7 cell:8", 1, 0), (Heard(), HeldByHost(), fight.OtherRoot.ChildCount));
        Assert.Equal(0.25f, FillOf(soldier.Ctrl!.hpTransform));
    }

    [Fact]
    public void A_building_without_a_repeat_time_plays_its_attack_once_and_to_its_end()
    {
        Do("BuildBuildingUtil.AddBuilding(101, 1, 0, Vector2.New(-50, 0), 'house', 150, nil)");
        var clip = BuildBuildingUtil.GetBuilding(101)!.GetComponentInChildren<F2Animation>()!;
        // House has an F2Animation without sprites, so the clip needs frames before the attack is
        // ordered.
        clip.sprites =
        [
            .. Enumerable
                .Range(1, 3)
                .Select(frame => new Sprite(Texture2D.White, new(0, 0, 1, 1), default) { Name = $"attack_3000{frame}" }),
        ];
        Create(5);
        Do("BuildF2Util.SetBuildingAttackTarget(101, 5) BuildF2Util.BuildingPlayAttack(101, 0.1, 0)");
        // The attack ordered with 0.1 is running after 0.2 s. With a repeat time of 0 it must have
        // stopped by itself 2 s later.
        Pass(0.2f);
        Assert.True(clip.isPlaying);
        Pass(2);
        Assert.False(clip.isPlaying);
    }

    [Fact]
    public void The_city_leaves_the_map_of_the_siege_alone()
    {
        Do("map:SetClickCallback(listener 'tap')");
        // F2BattleManager.mapManager is static, so clearing the battle of the city could reach the
        // siege map. Neither the map nor its tap function, the one object held, may go.
        fight.Clear();
        Assert.Same(map, F2BattleManager.mapManager);
        Assert.Equal(1, HeldByHost());
    }

    [Fact]
    public void Entering_and_leaving_a_thousand_times_with_late_models_leaves_nothing_behind()
    {
        for (int visit = 0; visit < 1000; visit++)
        {
            // An emptied pool makes the next model load anew, so Exit can come while it is under
            // way. Every tenth visit waits for the soldier and damages him, which covers leaving
            // with a finished one.
            ModelManager.GetInst().ClearPoolModel();
            Do("BuildRoleUtil.EnterIn() BuildRoleUtil.CreateOneSoldier(5, soldier { weapon = 'slow' })");
            if (visit % 10 == 0)
            {
                StepUntil(() => roles.allRoles.Count == 1);
                Do("BuildF2Util.SoldierHPChange(5, 1, 2) BuildBuildingUtil.Clear()");
            }
            // the model that is on its way belongs to this visit, not to the next one
            Do("BuildRoleUtil.Exit() BuildRoleUtil.EnterIn()");
            Pass(0.05f);
            Assert.Empty(roles.allRoles);
        }
        // Late models must be answered before the count, or a copy handed over after the last
        // visit would go unnoticed.
        FinishLoads();
        Pass(0.05f);
        Assert.Equal((0, 0, 0), (roles.allRoles.Count, CopiesInUse().Length, HeldByHost()));
        Assert.DoesNotContain(Everything<Component>(), part => part is F2SoldierCtrl or UIResMonitor);

        // After Exit without a new EnterIn a soldier is refused, even with his model waiting in
        // the pool.
        Do("BuildRoleUtil.Exit()");
        Warm("role/man");
        Assert.Null(Create(5));
    }

    /// <summary>
    /// The fields are pasted into a Lua table and must be Lua source; what they leave out comes
    /// from the defaults of the script function soldier. Returns null if the city does not know the
    /// id right after the call.
    /// </summary>
    F2Soldier? Create(int gid, string fields = "")
    {
        Do($"BuildRoleUtil.CreateOneSoldier({gid}, soldier {{ {fields} }})");
        return roles.GetSoldierByGid(gid);
    }
}
