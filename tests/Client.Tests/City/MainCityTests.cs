/*
 * Checks the main city scene: MainCityCtrl, which locks, lights and locates buildings, and
 * MainSceneDragger, which handles taps, tilt and the wheel. The constructor builds a camera that
 * carries both and three buildings in view, then lets a moment pass before a test begins. Calls
 * reach the controller directly, from scripts or as broadcast messages, while PushedInput plays
 * the part of the device. Results are read from the scene, mostly through Look, or from what
 * script listeners collected.
 */
using System.Numerics;
using Client.Tests.Scene;
using Engine;
using Xunit;

namespace Client.Tests.City;

public class MainCityTests : SceneTest
{
    static readonly Vector3 eye = new(0, 0, -10);

    /// <summary>
    /// The buildings share this one material, so a lock that changed it in place would show on the
    /// building that was not locked.
    /// </summary>
    readonly Material shared = new(Shader.Find("Custom/Lightmap/Unlit"));
    readonly MainCityCtrl city;
    readonly MainSceneDragger dragger;

    public MainCityTests()
    {
        StartServices();
        new GameObject("EventSystem").AddComponent<EventSystem>();
        GameObject.NewElement("UIRoot").AddComponent<Canvas>().ReferenceHeight = 640;
        new GameObject("C_neicheng_bg");
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = eye;
        camera.FieldOfView = 40;
        // An uneven mask, so that restoring some default after hiding the scene would be noticed.
        camera.CullingMask = 0b101;
        city = camera.GameObject.AddComponent<MainCityCtrl>();
        city.cam = camera;
        // The names cover a plain id, an id with a suffix and no id; the positions 0, 3 and -3
        // keep the buildings apart for taps.
        city.cityGoList = [Building("C_neicheng_11", 0), Building("C_neicheng_21_a", 3), Building("C_neicheng", -3)];
        dragger = camera.GameObject.AddComponent<MainSceneDragger>();
        Pass(0.05f);
    }

    [Fact]
    public void Locking_and_opening_change_only_the_buildings_whose_name_has_the_id()
    {
        // An id matches wherever it occurs in the name: "1" locks both "11" and "21_a", and "21"
        // locks the latter again. "C_neicheng" contains neither and stays as it was.
        Do("city = MainCityCtrl.instance city:SetOpen('1', false) city:SetOpen('21', false)");
        StepUntil(() => Look(1).Effects > 0);
        Pass(0.5f); // "21_a" was locked twice, and has one padlock
        Assert.Equal(
            [("Custom/HeighAlphaTrans", 0.5f, 1), ("Custom/HeighAlphaTrans", 0.5f, 1), (shared.Shader!.Name, 1, 0)],
            [Look(0), Look(1), Look(2)]
        );

        // Opening must restore the material and the full opacity and take the padlock away at
        // once.
        Do("city:SetOpen('11', true)");
        Pass(0.05f);
        Assert.Equal(("Custom/Lightmap/Unlit", 1, 0), Look(0));

        // Locking again makes the building translucent, but no padlock is expected after the half
        // second.
        Do("city:SetOpen('11', false)");
        Pass(0.5f);
        Assert.Equal(("Custom/HeighAlphaTrans", 0.5f, 0), Look(0));
    }

    [Fact]
    public void A_building_that_opens_before_its_lock_effect_arrives_gets_none()
    {
        // Both locks start loading an effect, and the first building opens before its effect is
        // there. Waiting for the effect of the second tells when a late one could have arrived.
        city.SetOpen("11", false);
        city.SetOpen("21", false);
        city.SetOpen("11", true);
        StepUntil(() => Look(1).Effects == 1);
        Assert.Equal(0, Look(0).Effects);
    }

    [Fact]
    public void Red_points_are_counted_from_one()
    {
        city.cityRedPointList = [new GameObject("first"), new GameObject("second")];
        Do("MainCityCtrl.instance:SetRedPoint(1, false)");
        Assert.Equal([false, true], city.cityRedPointList.Select(point => point!.ActiveSelf));
    }

    [Fact]
    public void Only_open_buildings_follow_the_fire_and_gaps_in_the_list_are_reported()
    {
        // The first message comes from calling SetFire before any fire is assigned, the second
        // from the null entry, which must not stop the rest of the list.
        ExpectError("fireEff_other is nil", "fireEff_cityList[i] is nil,i-->0");
        city.SetFire(false);
        city.fireEff_other = new GameObject("fire");
        city.fireEff_cityList = [null, new GameObject("fire_11_big"), new GameObject("fire_21"), new GameObject("fire")];
        city.SetOpen("11", true);
        city.SetFire(false);

        // Only "fire_11_big" goes out, since 11 was opened; 21 was not, and "fire" has no id.
        Assert.Equal([null, false, true, true], city.fireEff_cityList.Select(fire => fire?.ActiveSelf));
    }

    [Fact]
    public void Taps_and_questions_for_positions_are_answered_until_the_city_goes()
    {
        ExpectError("找不到建筑，id is->99");
        Do(
            """
            heard = {}
            LuaMessenger.AddListener("CLICK_NEICHENGBUILD", function(id) heard[#heard + 1] = id end)
            LuaMessenger.AddListener("ReturnCityPos", function(at) heard[#heard + 1] = math.floor(at.x + 0.5) .. "," .. math.floor(at.y + 0.5) end)
            MainSceneDragger.instance.onClick = print
            """
        );
        // The third building has no id in its name and is tapped without being heard, so the three
        // taps yield "11 21". The pause keeps the taps apart.
        foreach (var building in city.cityGoList)
        {
            PushedInput.Click(city.cam!.WorldToScreen(building!.Transform.Position).AsVector2());
            Pass(0.2f);
        }
        Messenger.Broadcast(MainCityEventType.GET_POSITION, "21_a");
        Messenger.Broadcast(MainCityEventType.GET_POSITION, "99");
        // Hiding the scene clears the culling mask, and showing it brings back the value from
        // before.
        Messenger.Broadcast(UIEventType.HIDE_CUR_SCEEN);
        Assert.Equal(0, city.cam!.CullingMask);
        Messenger.Broadcast(UIEventType.SHOW_CUR_SCEEN);
        Assert.Equal(0b101, city.cam.CullingMask);

        var onClick = dragger.onClick!;
        // The successor takes over the static instance before the old dragger is destroyed, whose
        // clean-up must release its script function but not clear an instance that is no longer
        // its own.
        var successor = MainSceneDragger.instance = new GameObject("Next").AddComponent<MainSceneDragger>();
        EngineObject.DestroyImmediate(dragger);
        Messenger.Broadcast(MainCityEventType.GET_POSITION, "11");
        // The position is in canvas units: at a depth of 10 with a field of view of 40 degrees
        // half the view is 3.64 high, so x = 3 gives 3 / 3.64 * 320, about 264. The question after
        // the destruction gets no answer.
        Assert.Equal("11 21 264,0", Do("return table.concat(heard, ' ')"));
        Assert.True(!onClick.IsSet && MainSceneDragger.instance == successor);
    }

    [Fact]
    public void The_tilt_slides_the_camera_within_its_reach_and_the_edges_of_the_city()
    {
        city.leftTopGo = Building("Left", -100).Transform;
        city.rightBottomGo = Building("Right", 100).Transform;
        // The tilt held while the dragger settles is the rest position, and later tilts count from
        // it. A change of (0.5, -0.05) moves the camera by (2, -1), not in proportion, as the
        // slide is limited.
        PushedInput.Tilt(new Vector3(0, -1, 0));
        dragger.Open();
        Pass(0.6f);
        PushedInput.Tilt(new Vector3(0.5f, -1.05f, 0));
        Pass(0.05f);
        Assert.True(Vector3.Distance(eye + new Vector3(2, -1, 0), city.Transform.Position) < 1e-3f);

        // With the right edge at 7 instead of 100 the view has to be pulled back, so that its
        // right border at depth 10 lies just inside the edge.
        city.rightBottomGo.Position = new Vector3(7, 0, 0);
        Pass(0.05f);
        dragger.Close();
        Assert.InRange(city.cam!.ViewportToWorld(new Vector3(1, 0, 10)).X, 6.7f, 7);

        // a dragger that is closed while the gyroscope still settles stays closed
        dragger.Open();
        dragger.Close();
        Pass(0.6f);
        Assert.False(dragger.open);
    }

    [Fact]
    public void The_wheel_zooms_from_the_scenes_own_field_of_view_and_back_no_further()
    {
        // One notch in narrows 40 to 39.95. Five notches out would pass 40 but stop there, the
        // value the camera had at the start.
        Assert.Equal([39.95f, 40], new[] { 1f, -5 }.Select(Turn));

        float Turn(float notches)
        {
            PushedInput.Scroll(notches);
            Pass(0.05f);
            dragger.HandleMouseWheel();
            return MathF.Round(city.cam!.FieldOfView, 2);
        }
    }

    GameObject Building(string name, float x)
    {
        var building = new GameObject(name);
        building.Transform.Position = new Vector3(x, 0, 0);
        building.AddComponent<MeshRenderer>().SharedMaterial = shared;
        building.AddComponent<BoxCollider>();
        // Every building has this one child, which Look subtracts when it counts effects.
        Child(building, "sign").AddComponent<SpriteRenderer>();
        return building;
    }

    (string Shader, float Opacity, int Effects) Look(int index)
    {
        var building = city.cityGoList[index]!;
        var material = building.GetComponent<Renderer>()!.SharedMaterial!;
        return (material.Shader!.Name, material.Color.A, building.Transform.ChildCount - 1);
    }
}
