/*
 * Checks how the role selection scene shows, hides and loads its models when Lua calls
 * CreateRoleUtil. Stage builds the camera with both controllers, and the scripts share the globals
 * set in the constructor, where shown and back count the callbacks. Model loads stay open until
 * FinishLoads, so a test decides when they arrive. The list of roles is static and outlives a
 * stage, which the first test uses by replacing one stage with another.
 */
using Engine;
using Xunit;

namespace Client.Tests.Scene;

public class CreateRoleTests : SceneTest
{
    public CreateRoleTests()
    {
        StartServices();
        Do("origin, shown, back = Vector3.New(0, 0, 0), 0, 0");
    }

    [Fact]
    public void Only_the_latest_choice_is_seen_also_when_models_come_late_twice_or_from_an_earlier_scene()
    {
        var stage = Stage();
        Do("for _, role in ipairs { 'lord', 'archer', 'archer' } do CreateRoleUtil.ShowRoleNew(role, origin) end");
        FinishLoads();
        // The archer is asked for twice but held once. The lord stays loaded and is only inactive,
        // so the active flag tells which one is seen.
        Assert.Equal("role/archer role/lord", ModelsInUse());
        Assert.Equal(["archer"], CreateRoleUtil.rolelist.Where(role => role.Value.ActiveSelf).Select(role => role.Key));

        EngineObject.DestroyImmediate(stage.GameObject);
        stage = Stage();
        Do("CreateRoleUtil.ShowRole('lord', Vector3.New(1, 2, 3), nil)");
        FinishLoads();
        // The roles of the destroyed stage must be gone from the static list, or the archer would
        // still be a key.
        Assert.Equal(["lord"], CreateRoleUtil.rolelist.Keys);
        Assert.Equal(new(1, 2, 3), stage.Roleroot!.GetChild(0).LocalPosition);
    }

    [Fact]
    public void The_moves_report_after_their_time_and_freeze_the_named_flowers()
    {
        var stage = Stage();
        var flowers = stage.flowereffect!.GetComponentsInChildren<ParticleSystem>();
        Pass(0.2f);
        // The order is that in which Stage adds the children: peach is in the list of names to
        // pause, plum is not.
        Assert.Equal([true, false], flowers.Select(system => system.IsPaused));

        Do("CreateRoleUtil.ShowRole('lord', origin, function() shown = shown + 1 end)");
        Pass(0.8f);
        Assert.True(flowers[0].IsPlaying && !stage.xuyingObj!.ActiveSelf);
        Pass(1.1f);
        // At 1.9 seconds the flowers are frozen again but the callback is still due; it has come
        // by 2.1 seconds.
        Assert.Equal(("0", true), (Do("return shown"), flowers[0].IsPaused));
        Pass(0.2f);

        Do("CreateRoleUtil.ReturnList(function() back = back + 1 end)");
        FinishLoads();
        Pass(2.1f);
        Assert.Equal("1 1 false", Do("return shown, back, CreateRoleUtil.rolelist['lord'].ActiveSelf"));
        Assert.True(stage.xuyingObj!.ActiveSelf);
    }

    [Fact]
    public void Without_the_scene_a_choice_costs_a_line()
    {
        ExpectError("ShowRole: no camera", "ReturnList: no camera");
        Assert.Equal(
            "nil",
            Do("CreateRoleUtil.ShowRole('lord', origin, nil) CreateRoleUtil.ReturnList(nil) return CreateRoleUtil.roleRoot()")
        );
    }

    static CreateRoleController Stage()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>().GameObject;
        var stage = camera.AddComponent<CreateRoleController>();
        // Both controllers get the same root, so a model added through either one hangs under the
        // same transform.
        stage.Roleroot = camera.AddComponent<CreateRoleController2>().Roleroot = Child(camera, "Roles").Transform;
        stage.xuyingObj = Child(camera, "Placeholder");
        stage.flowereffect = Child(camera, "Flowers");
        stage.pausePsObjNames = ["peach"];
        Child(stage.flowereffect, "peach").AddComponent<ParticleSystem>().StartLifetime = 1;
        Child(stage.flowereffect, "plum").AddComponent<ParticleSystem>();
        return stage;
    }
}
