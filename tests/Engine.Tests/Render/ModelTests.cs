namespace Engine.Tests;

public class ModelTests : PictureTest
{
    /// <summary>A 2 x 2 square in the file's plane z = 0 that looks along the file's +z, its left half red and its right half green, on a joint at the middle.</summary>
    static byte[] Skinned()
    {
        var glb = new Glb();
        // the file's x runs to the left of somebody who looks at the front
        float[] x = [-1, 0, 0, -1, 0, 1, 1, 0], y = [-1, -1, 1, 1, -1, -1, 1, 1];
        int positions = glb.Floats("VEC3", [.. x.Zip(y).SelectMany(p => new[] { p.First, p.Second, 0 })]);
        int normals = glb.Floats("VEC3", [.. x.SelectMany(_ => new float[] { 0, 0, 1 })]);
        int colors = glb.Floats("VEC4", [.. Enumerable.Range(0, 8).SelectMany(i => i < 4 ? new float[] { 1, 0, 0, 1 } : [0, 1, 0, 1])]);
        int joints = glb.Add("VEC4", 5121, new byte[32]);
        int weights = glb.Floats("VEC4", [.. x.SelectMany(_ => new float[] { 1, 0, 0, 0 })]);
        int indices = glb.Add("SCALAR", 5123, new ushort[] { 0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7 });
        int bind = glb.Floats("MAT4", 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, -1, 0, 1);
        int times = glb.Floats("SCALAR", 0, 1), turns = glb.Floats("VEC4", 0, 0, 0, 1, 0, 0.7071068f, 0, 0.7071068f);
        return glb.Write(
            new object[] { new { name = "top", children = new[] { 1, 2 } }, new { name = "Bip001", translation = new[] { 0, 1, 0 } }, new { name = "skin", mesh = 0, skin = 0 } },
            new[] { new { primitives = new[] { new { attributes = new { POSITION = positions, NORMAL = normals, COLOR_0 = colors, JOINTS_0 = joints, WEIGHTS_0 = weights }, indices } } } },
            new[] { new { joints = new[] { 1 }, inverseBindMatrices = bind } },
            new[] { new { name = "turn", samplers = new[] { new { input = times, output = turns } }, channels = new[] { new { sampler = 0, target = new { node = 1, path = "rotation" } } } } });
    }

    static Camera Camera()
    {
        var camera = FlatCamera();
        camera.DepthMode = DepthMode.Shared;
        return camera;
    }

    [Fact]
    public void Skinned_models_follow_their_bones_and_are_not_mirrored()
    {
        var camera = Camera();
        var model = GameObject.Instantiate(Models.Read(Skinned(), "square"), default, Rotations.Euler(0, 180, 0));
        var shot = Draw();
        // seen from the front, the file's -x is on the left
        Assert.True(shot.At(camera, new(-0.5f, 0, 0)) is { R: > 0.4f, G: < 0.1f });
        Assert.True(shot.At(camera, new(0.5f, 0, 0)) is { G: > 0.4f, R: < 0.1f });

        model.Transform.Find("top/Bip001")!.Position += new Vector3(3, 0, 0);
        shot = Draw();
        shot.Shows(Color.Black, camera, -0.5f, 0);
        Assert.True(shot.At(camera, new(3.5f, 0, 0)).G > 0.4f);

        model.Transform.Rotation = Quaternion.Identity;
        Draw().Shows(Color.Black, camera, 3.5f, 0);   // from behind

        var clip = Assert.Single(Models.ReadClips(Skinned(), "square"));
        var track = Assert.Single(clip.Tracks);
        Assert.Equal(("turn", 1f, "top/Bip001", TrackKind.Rotation), (clip.Name, clip.Length, track.Path, track.Kind));
        Assert.Equal(-0.7071068f, track.Values[1].Y, 0.0001f);   // the mirror turns it round
    }

    [Fact]
    public void Jointed_models_survive_writing_and_move_by_joint()
    {
        var made = new JointedModel();
        made.Joints.Add(new("bottom", -1, default));
        made.Joints.Add(new("H_weapon_R", 0, new(2, 0, 0)));
        foreach (int joint in new[] { 0, 1 })
            made.AddFace(joint, [new(-0.5f, 0, 0), new(-0.5f, 1, 0), new(0.5f, 1, 0), new(0.5f, 0, 0)], joint == 0 ? Color.White : new(0, 0, 1));
        var camera = Camera();
        var model = GameObject.Instantiate(Models.Read(made.ToBytes(), "puppet"));
        Assert.Equal(new Vector3(2, 0, 0), model.Transform.Find("bottom/H_weapon_R")!.Position);
        var shot = Draw();
        Assert.True(shot.At(camera, new(0, 0.5f, 0)).R > 0.3f);
        Assert.True(shot.At(camera, new(2, 0.5f, 0)) is { B: > 0.3f, R: 0 });
        model.Transform.Find("bottom/H_weapon_R")!.LocalPosition = new(2, -3, 0);
        shot = Draw();
        shot.Shows(Color.Black, camera, 2, 0.5f);
        Assert.True(shot.At(camera, new(2, -2.5f, 0)).B > 0.3f);
    }

    [Fact]
    public void Damaged_files_give_one_clear_line_and_something_to_see()
    {
        var jointed = new JointedModel();
        jointed.Joints.Add(new("bottom", -1, default));
        jointed.AddFace(0, [default, Vector3.UnitY, Vector3.One], Color.White);
        byte[] glb = Skinned(), own = jointed.ToBytes();
        byte[][] damaged = [[], [1, 2, 3], glb[..200], glb[..^40], own[..30], own[..^3]];
        foreach (var file in damaged)
        {
            Errors.Clear();
            var model = Models.Read(file, "broken");
            Assert.StartsWith("Model 'broken' cannot be read: ", Assert.Single(Errors));
            Assert.NotNull(model.GetComponentInChildren<SkinnedMeshRenderer>(true));
        }
        Errors.Clear();
    }

    [Fact]
    public void Between_sprites_a_model_is_one_unit_by_order_and_by_depth_in_a_shared_scene()
    {
        var camera = FlatCamera();
        GameObject Block(Color color, float z, int order)
        {
            var model = new JointedModel();
            model.Joints.Add(new("bottom", -1, default));
            model.AddFace(0, [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)], color);
            var block = GameObject.Instantiate(Models.Read(model.ToBytes(), "block"), new(0, 0, z), Quaternion.Identity);
            block.GetComponentInChildren<SkinnedMeshRenderer>()!.SortingOrder = order;
            return block;
        }
        Block(new(1, 0, 0), -5, 1);   // nearer, but earlier in the order
        Block(new(0, 0, 1), 5, 3);
        Square(new(0, 1, 0), 1, 0, 1, order: 2);
        Square(Color.White, -1, 0, 1, order: 4);
        var shot = Draw();
        Assert.True(shot.At(camera, default) is { B: > 0.3f, R: 0 });
        Assert.True(shot.At(camera, new(0.8f, 0, 0)) is { B: > 0.3f, G: < 0.3f });
        shot.Shows(Color.White, camera, -0.8f, 0);

        camera.DepthMode = DepthMode.Shared;
        shot = Draw();
        Assert.True(shot.At(camera, default) is { R: > 0.3f, B: 0 });
        Assert.True(shot.At(camera, new(0.8f, 0, 0)) is { R: > 0.3f, G: 0 });
        shot.Shows(Color.White, camera, -1.2f, 0);   // outside of both
    }
}
