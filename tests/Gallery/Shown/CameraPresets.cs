/*
 * Switches the scene camera through its presets and photographs a red post from each, over one
 * shared ground with houses. For all but the main city, the preset is applied first and the
 * position is then replaced, so the post's place must fit the position given here. TakeFrom owns
 * the post for the length of one picture.
 */
using System.Collections;
using System.Numerics;
using Engine;

namespace Gallery.Shown;

sealed class CameraPresets : ClientScene
{
    public override string Name => "presets";
    public override string Shows => "the scene camera's presets, each aimed at a red post";
    public override float SettleTime => 4;

    protected override IEnumerator Play()
    {
        BuildGround();
        yield return null;
        var camera = CameraCtrl.Instance!;
        camera.RevertMainScene();
        yield return Wait.Seconds(2.1f);
        yield return TakeFrom("main city", new(1.13f, 0, 22.58f));
        camera.RevertBattleScene();
        // Passes the current angles back, so the preset's rotation stays and the position alone
        // changes. The post shares the camera's x of -22.68 and stands 10.53 further along z.
        camera.SetCameraPosLocal(new(-22.68f, 9.3f, -10.1f), camera.Trans.LocalEulerAngles);
        yield return TakeFrom("battle", new(-22.68f, 0, 0.43f));
        camera.RevertFortressScene();
        camera.SetCameraPosLocal(new(9.82f, 29.8f, -50.67f), camera.Trans.LocalEulerAngles);
        yield return TakeFrom("fortress", new(9.82f, 0, -16.51f));
        camera.ReverLoginScene();
        camera.SetCameraPosLocal(new(-0.83f, 17.2f, -42.6f), camera.Trans.LocalEulerAngles);
        yield return TakeFrom("login", new(-0.83f, 0, 122.4f));
        ShowFilm(2);
    }

    IEnumerator TakeFrom(string caption, Vector3 middle)
    {
        // A box 2 high with its centre at 1 stands exactly on the ground.
        var post = new Clay().Box(new(0, 1, 0), new(0.8f, 2, 0.8f), Panel.Red).Place("post", middle);
        yield return Take(caption);
        // Removed after the picture, or the next one could show two posts.
        EngineObject.Destroy(post);
    }

    static void BuildGround()
    {
        var ground = new Clay();
        // Lays 13 by 21 tiles, 10 apart and 9.9 wide, so a thin gap separates them. Their centre
        // at -0.5 puts the upper side at height 0.
        for (int x = -6; x <= 6; x++)
        for (int z = -4; z <= 16; z++)
            ground.Box(new(x * 10, -0.5f, z * 10), new(9.9f, 1, 9.9f), (x + z) % 2 == 0 ? Panel.Paper : Panel.Shade);
        ground.Place("ground", default);
        // Three rows of three: i = 5 gives column 2 and row 1, so x = 12 and z = 24.
        for (int i = 0; i < 9; i++)
            Clay.House(Panel.Red, new(-20 + i % 3 * 16, 0, 8 + i / 3 * 16), 2.4f);
    }
}
