/*
 * Runs models along paths through HeroStrolls and HomeRoleMoveCtrl while the tests move the clock
 * by hand. The constructor starts the services before it makes the stage under which the strolls
 * put their models. The table offers one path, so a second successful Start is the proof that the
 * path was given back, be it after the walk's end or after its stage was destroyed.
 */
using System.Numerics;
using Engine;
using kq;
using Xunit;

namespace Client.Tests.Scene;

public class StrollTests : SceneTest
{
    readonly HeroStrolls strolls = new();
    readonly Transform stage;

    public StrollTests()
    {
        StartServices();
        stage = new GameObject("Stage").Transform;
    }

    [Fact]
    public void A_hero_strolls_along_the_path_and_frees_it_at_its_end()
    {
        var ended = new List<(int, int)>();
        Messenger.AddListener<int, int>(SceneEventType.REMOVE_MOVE_HERO, (hero, path) => ended.Add((hero, path)));
        GameObject? model = null;
        Assert.True(strolls.Start(stage, [1], started => model = started));
        // The path is held from Start on, before the model has loaded, so this call has nothing
        // left to take.
        Assert.False(strolls.Start(stage, [1, 2])); // the table has one path
        StepUntil(() => model != null);
        Pass(1.5f);

        Assert.True(Vector3.Distance(new Vector3(2, 0, 3), model!.Transform.Position) < 0.25f);
        Assert.True(model.Transform.Forward.X > 0.99f && model.GetComponent<Animator>()!.GetBool("sanbu"));
        Assert.Equal(new Vector3(3), model.Transform.LocalScale);
        Assert.False(model.GetComponent<HomeRoleMoveCtrl>()!.PlayAnimation(eRoleAnimaState.IDLE));

        Pass(1);
        Assert.Equal([(0, 0)], ended);
        Assert.True(model == null && strolls.Start(stage, [1]));
    }

    [Fact]
    public void A_stroll_whose_scene_is_left_keeps_neither_model_nor_path()
    {
        strolls.Start(stage, [1]);
        EngineObject.DestroyImmediate(stage.GameObject);
        // The stage is destroyed while the model is still loading; finishing the loads afterwards
        // shows that a late model is not kept.
        FinishLoads();
        Assert.Equal("", ModelsInUse());

        var next = new GameObject("Next stage");
        Assert.True(strolls.Start(next.Transform, [1]));
        EngineObject.DestroyImmediate(next);
        Assert.True(strolls.Start(new GameObject("Last stage").Transform, [1]));
    }

    [Fact]
    public void A_model_that_sets_out_anew_leaves_its_former_path()
    {
        var model = new GameObject("model");
        EffectUtil.StartHomeRoleMove(model, "");
        model.GetComponent<HomeRoleMoveCtrl>()!.MoveToPos(0, 0, [new(5, 0, 0)], model.Transform, 1);
        EffectUtil.StartHomeRoleMove(model, "");
        // The second target must replace the first: after one second the model is at (0, 0, 1),
        // with nothing added along x.
        model.GetComponent<HomeRoleMoveCtrl>()!.MoveToPos(0, 0, [new(0, 0, 5)], model.Transform, 1);
        Pass(1);
        Assert.True(Vector3.Distance(Vector3.UnitZ, model.Transform.Position) < 0.01f);
    }
}
