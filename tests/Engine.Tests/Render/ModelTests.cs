/*
 * Tests how glTF models and puppets made of separate parts are read, posed, culled, lit and
 * ordered among sprites. Files are built in memory with Glb, read by Models.Read and instantiated;
 * other tests assemble objects by hand. A test then draws, probes colours at world positions,
 * changes a bone, part or camera and draws again. Lit surfaces are compared with thresholds
 * instead of exact colours, as their brightness depends on the light.
 */
namespace Engine.Tests;

public class ModelTests : PictureTest
{
    /// <summary>
    /// Returns a model file: a 2 x 2 square in the file's plane z = 0 that looks along the file's +z, its left half red and its right half
    /// green, on a joint at the middle.
    /// </summary>
    /// <param name="weight">The weight of the joint, 1 in a proper file.</param>
    static byte[] Skinned(float weight = 1)
    {
        // Indices returned by glb are used in the description below, so the buffers have to be
        // added first.
        var glb = new Glb();
        // the file's x runs to the left of somebody who looks at the front
        float[] x = [-1, 0, 0, -1, 0, 1, 1, 0];
        // Vertices 0 to 3 form the half at negative x and 4 to 7 the half at positive x; the
        // middle edge is doubled so that the colours do not blend across it.
        float[] y = [-1, -1, 1, 1, -1, -1, 1, 1];
        int positions = glb.Floats("VEC3", [.. x.Zip(y).SelectMany(p => new[] { p.First, p.Second, 0 })]);
        int normals = glb.Floats("VEC3", [.. x.SelectMany(_ => new float[] { 0, 0, 1 })]);
        int colors = glb.Floats("VEC4", [.. Enumerable.Range(0, 8).SelectMany(i => i < 4 ? new float[] { 1, 0, 0, 1 } : [0, 1, 0, 1])]);
        // Zeros throughout: each of the 8 vertices names joint 0 of the skin, which is node 1,
        // "Bip001".
        int joints = glb.Add("VEC4", 5121, new byte[32]);
        int weights = glb.Floats("VEC4", [.. x.SelectMany(_ => new float[] { weight, 0, 0, 0 })]);
        // Counterclockwise seen from +z, which makes that side the front in glTF.
        int indices = glb.Add("SCALAR", 5123, new ushort[] { 0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7 });
        // Stored column by column, so the last four numbers are the translation (0, -1, 0). It
        // undoes the joint's own (0, 1, 0), and at rest the vertices stay where the file puts
        // them.
        int bind = glb.Floats("MAT4", 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, -1, 0, 1);
        int times = glb.Floats("SCALAR", 0, 1);
        // Two quaternions, one per key time: no turn at 0 and a quarter turn about y at 1, as
        // 0.7071068 is the sine and cosine of 45 degrees.
        int turns = glb.Floats("VEC4", 0, 0, 0, 1, 0, 0.7071068f, 0, 0.7071068f);
        return glb.Write(
            new object[]
            {
                new { name = "top", children = new[] { 1, 2 } },
                new { name = "Bip001", translation = new[] { 0, 1, 0 } },
                new
                {
                    name = "skin",
                    mesh = 0,
                    skin = 0,
                },
            },
            new[]
            {
                new
                {
                    primitives = new[]
                    {
                        new
                        {
                            attributes = new
                            {
                                POSITION = positions,
                                NORMAL = normals,
                                COLOR_0 = colors,
                                JOINTS_0 = joints,
                                WEIGHTS_0 = weights,
                            },
                            indices,
                        },
                    },
                },
            },
            new[] { new { joints = new[] { 1 }, inverseBindMatrices = bind } },
            new[]
            {
                new
                {
                    name = "turn",
                    samplers = new[] { new { input = times, output = turns } },
                    channels = new[] { new { sampler = 0, target = new { node = 1, path = "rotation" } } },
                },
            }
        );
    }

    /// <summary>
    /// Shared depth lets models and sprites hide each other by distance. The method's name hides
    /// the type Camera in expressions within this class.
    /// </summary>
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
        // The half turn brings the front of the square, which looks along the file's +z, round to
        // the camera.
        var model = GameObject.Instantiate(Models.Read(Skinned(), "square"), default, Rotations.Euler(0, 180, 0));
        var shot = Draw();
        // seen from the front, the file's -x is on the left
        Assert.True(shot.At(camera, new(-0.5f, 0, 0)) is { R: > 0.4f, G: < 0.1f });
        Assert.True(shot.At(camera, new(0.5f, 0, 0)) is { G: > 0.4f, R: < 0.1f });

        // Moving the joint by 3 must take the whole square along: the old place at x = -0.5 goes
        // black and the green half appears at 3.5.
        model.Transform.Find("top/Bip001")!.Position += new Vector3(3, 0, 0);
        shot = Draw();
        shot.Shows(Color.Black, camera, -0.5f, 0);
        Assert.True(shot.At(camera, new(3.5f, 0, 0)).G > 0.4f);

        model.Transform.Rotation = Quaternion.Identity;
        Draw().Shows(Color.Black, camera, 3.5f, 0); // from behind

        var clip = Assert.Single(Models.ReadClips(Skinned(), "square"));
        var track = Assert.Single(clip.Tracks);
        // The clip lasts until its last key, at 1, and the track finds its bone by the path below
        // the model's root.
        Assert.Equal(("turn", 1f, "top/Bip001", TrackKind.Rotation), (clip.Name, clip.Length, track.Path, track.Kind));
        Assert.Equal(-0.7071068f, track.Values[1].Y, 0.0001f); // mirroring reverses the rotation
    }

    /// <summary>
    /// Weights that do not add up to 1 would scale the square if used as they are: with 0.5 the
    /// corner at (1, 1) would shrink to (0.5, 0.5), and with 0 all vertices would fall on one
    /// point. The probes at 0.9 would then miss it.
    /// </summary>
    [Theory]
    [InlineData(0.5f)]
    [InlineData(0)]
    public void A_model_keeps_its_size_whatever_its_weights_add_up_to(float weight)
    {
        var camera = Camera();
        GameObject.Instantiate(Models.Read(Skinned(weight), "square"), default, Rotations.Euler(0, 180, 0));
        var shot = Draw();
        Assert.True(shot.At(camera, new(0.9f, 0.9f, 0)).G > 0.4f);
        Assert.True(shot.At(camera, new(-0.9f, -0.9f, 0)).R > 0.4f);
    }

    [Fact]
    public void A_model_is_seen_where_its_bones_have_carried_it()
    {
        var camera = Camera();
        var model = GameObject.Instantiate(Models.Read(Skinned(), "square"), default, Rotations.Euler(0, 180, 0));
        // The bone goes 30 units away while the object itself stays at the origin. The view is 10
        // high and about 18 wide, so culling by the object's position, or by the bounds at rest,
        // would lose the square.
        model.Transform.Find("top/Bip001")!.Position += new Vector3(30, 0, 0);
        camera.Transform.Position += new Vector3(30, 0, 0);
        Assert.True(Draw().At(camera, new(30.5f, 0, 0)).G > 0.4f);
    }

    [Fact]
    public void A_model_with_a_missing_bone_stays_with_its_object()
    {
        var camera = Camera();
        var model = GameObject.Instantiate(Models.Read(Skinned(), "square"), default, Rotations.Euler(0, 180, 0));
        model.GetComponentInChildren<SkinnedMeshRenderer>()!.Bones = [null!];
        // With the object in the joint's place, the bind matrix's shift by -1 is no longer undone
        // and the square spans y = -2 to 0; the probe hits its middle.
        Assert.True(Draw().At(camera, new(0.5f, -1, 0)).G > 0.4f);
    }

    [Fact]
    public void Rigid_parts_of_a_file_move_by_joint_and_are_drawn_at_once()
    {
        var glb = new Glb();
        int positions = glb.Floats("VEC3", -0.5f, 0, 0, 0.5f, 0, 0, 0.5f, 1, 0, -0.5f, 1, 0);
        // Clockwise seen from the file's +z, so the square faces the other way than the skinned
        // one and needs no half turn to be seen.
        int indices = glb.Add("SCALAR", 5123, new ushort[] { 0, 2, 1, 0, 3, 2 });
        byte[] file = glb.Write(
            new object[]
            {
                new
                {
                    name = "bottom",
                    mesh = 0,
                    children = new[] { 1 },
                },
                new
                {
                    name = "H_weapon_R",
                    mesh = 0,
                    translation = new[] { 2, 0, 0 },
                },
            },
            new[] { new { primitives = new[] { new { attributes = new { POSITION = positions }, indices } } } }
        );
        var camera = Camera();
        var model = GameObject.Instantiate(Models.Read(file, "puppet"));
        // Two nodes with a mesh, yet a single renderer: the nodes act as its joints.
        Assert.Single(model.GetComponentsInChildren<Renderer>());
        var hand = model.Transform.Find("bottom/H_weapon_R")!;
        Assert.Equal(new Vector3(-2, 0, 0), hand.Position); // mirrored
        var shot = Draw();
        Assert.True(shot.At(camera, new(0, 0.5f, 0)).R > 0.3f);
        Assert.True(shot.At(camera, new(-2, 0.5f, 0)).R > 0.3f);
        // Posing the node must move its part: the square that covered y = 0 to 1 now covers -3 to
        // -2.
        hand.LocalPosition = new(-2, -3, 0);
        shot = Draw();
        shot.Shows(Color.Black, camera, -2, 0.5f);
        Assert.True(shot.At(camera, new(-2, -2.5f, 0)).R > 0.3f);
        // Switching off one part's object has to hide that part and leave the other, although both
        // share a renderer.
        hand.GameObject.SetActive(false);
        shot = Draw();
        shot.Shows(Color.Black, camera, -2, -2.5f);
        Assert.True(shot.At(camera, new(0, 0.5f, 0)).R > 0.3f);
    }

    [Fact]
    public void Puppets_of_separate_parts_are_drawn_by_one_renderer()
    {
        // Corners run clockwise as the camera sees them, so the face is turned towards it.
        static Mesh Face(Color color) =>
            new()
            {
                Vertices = [new(-0.5f, 0, 0), new(-0.5f, 1, 0), new(0.5f, 1, 0), new(0.5f, 0, 0)],
                Triangles = [0, 1, 2, 0, 2, 3],
                Colors = [color, color, color, color],
            };
        var template = GameObject.NewTemplate("puppet");
        template.AddComponent<MeshFilter>().Mesh = Face(Color.White);
        var arm = GameObject.NewTemplate("arm", parent: template.Transform);
        arm.Transform.LocalPosition = new(2, 0, 0);
        arm.AddComponent<MeshFilter>().Mesh = Face(new(0, 0, 1));
        // It is given neither mesh nor bones; what it draws comes from the mesh filters on its own
        // object and on the arm.
        template.AddComponent<SkinnedMeshRenderer>();
        var camera = Camera();
        GameObject first = GameObject.Instantiate(template);
        GameObject second = GameObject.Instantiate(template, new(0, 3, 0), Quaternion.Identity);
        // Only the copy's arm is moved. If the copies shared a pose, the arm would show up at x =
        // 2 in the upper row, which is probed for black below.
        second.Transform.Find("arm")!.LocalPosition = new(-2, 0, 0);
        var shot = Draw();
        Assert.True(shot.At(camera, new(0, 0.5f, 0)).R > 0.3f);
        Assert.True(shot.At(camera, new(2, 0.5f, 0)) is { B: > 0.3f, R: 0 });
        Assert.True(shot.At(camera, new(-2, 3.5f, 0)) is { B: > 0.3f, R: 0 });
        shot.Shows(Color.Black, camera, 2, 3.5f);
        // Copies of a template share one combined mesh, so the difference in pose may not be
        // written into it.
        Assert.Same(first.GetComponent<SkinnedMeshRenderer>()!.Mesh, second.GetComponent<SkinnedMeshRenderer>()!.Mesh);
        // The body spans x = -0.5 to 0.5 and the arm 1.5 to 2.5, which makes 3 in width, 1 in
        // height and no depth.
        Assert.Equal(new Vector3(3, 1, 0), first.GetComponent<SkinnedMeshRenderer>()!.Bounds.Size);

        first.Transform.Find("arm")!.GameObject.SetActive(false);
        // A destroyed part has to vanish just like one that is switched off, and the body must go
        // on being drawn.
        EngineObject.DestroyImmediate(second.Transform.Find("arm")!.GameObject);
        shot = Draw();
        shot.Shows(Color.Black, camera, 2, 0.5f);
        shot.Shows(Color.Black, camera, -2, 3.5f);
        Assert.True(shot.At(camera, new(0, 3.5f, 0)).R > 0.3f);
    }

    [Fact]
    public void A_part_that_has_no_size_at_rest_can_unfold()
    {
        var camera = Camera();
        var puppet = new GameObject("puppet");
        var wing = new GameObject("wing").Transform;
        wing.SetParent(puppet.Transform, false);
        wing.LocalPosition = new(2, 0, 0);
        // A scale of zero squeezes the wing into a point and has no inverse, so the renderer
        // cannot rely on undoing the part's pose at rest.
        wing.LocalScale = default;
        wing.GameObject.AddComponent<MeshFilter>().Mesh = Mesh.Box(default, Vector3.One, Color.White);
        puppet.AddComponent<SkinnedMeshRenderer>();
        // This draw happens while the wing is still collapsed, so anything prepared in it has to
        // remain usable after the wing unfolds.
        Draw().Shows(Color.Black, camera, 2, 0);
        wing.LocalScale = Vector3.One;
        Assert.True(Draw().At(camera, new(2, 0, 0)).R > 0.3f);
    }

    /// <summary>A block that looks at the camera, lit from the front, is dark when its back shows.</summary>
    [Fact]
    public void Mirrored_models_and_parts_show_their_fronts()
    {
        var camera = Camera();
        var box = Mesh.Box(default, Vector3.One, Color.White);
        void Block(float x, Vector3 scale, Vector3 armScale)
        {
            var puppet = new GameObject("puppet");
            var arm = new GameObject("arm");
            arm.Transform.SetParent(puppet.Transform, false);
            // The arm hangs 2 below a body at y = 1, so bodies are probed at y = 1 and arms at -1.
            arm.Transform.LocalPosition = new(0, -2, 0);
            arm.Transform.LocalScale = armScale;
            foreach (var part in new[] { puppet, arm })
                part.AddComponent<MeshFilter>().Mesh = box;
            puppet.AddComponent<SkinnedMeshRenderer>();
            puppet.Transform.Position = new(x, 1, 0);
            puppet.Transform.LocalScale = scale;
        }
        // A negative scale on one axis reverses the winding of triangles on screen, so culling has
        // to follow the sign. Two mirrorings cancel out: the arm at x = 3 is wound normally again,
        // while its body is not.
        var mirror = new Vector3(-1, 1, 1);
        Block(-3, Vector3.One, Vector3.One);
        Block(-1, mirror, Vector3.One);
        Block(1, Vector3.One, mirror);
        Block(3, mirror, mirror);
        var shot = Draw();
        // The block without any mirroring serves as the reference; a block that showed its back
        // would be darker and fail the comparison.
        var front = shot.At(camera, new(-3, 1, 0));
        Assert.True(front.R > 0.3f);
        foreach (float x in (float[])[-3, -1, 1, 3])
        foreach (float y in (float[])[1, -1])
            shot.Shows(front, camera, x, y);
    }

    [Fact]
    public void A_mirrored_camera_shows_the_fronts_when_culling_is_inverted()
    {
        var camera = Camera();
        var block = new GameObject("block");
        block.Transform.Position = new(3, 0, 0);
        block.AddComponent<MeshFilter>().Mesh = Mesh.Box(default, new(2, 2, 2), Color.White);
        block.AddComponent<MeshRenderer>();
        // Multiplied in after the projection, so it flips the finished picture from left to right.
        camera.Projection *= Matrix4x4.CreateScale(-1, 1, 1);
        // Taken before culling is inverted, so despite the variable's name it shows the back. The
        // block at x = 3 is mirrored to the left: 3 of 10 units of view height, times 9 / 16 for
        // the width, gives 0.5 - 0.169 = 0.331 of the picture.
        var front = Draw().At(0.5f - 3 / 10f * 9 / 16, 0.5f);
        // The type needs its namespace here, because the method Camera of this class would be
        // found first.
        Engine.Camera.InvertCulling = true;
        var mirrored = Draw().At(0.5f - 3 / 10f * 9 / 16, 0.5f);
        Assert.True(mirrored.R > front.R + 0.1f); // the back lies in the shade
    }

    [Fact]
    public void Damaged_files_give_one_clear_line_and_something_to_see()
    {
        ExpectError("Model 'broken' cannot be read");
        var glb = Skinned();
        var ring = new Glb();
        ring.Floats("SCALAR", 0);
        // The two nodes are each other's child, so a reader that simply followed children would
        // never come to an end.
        byte[] circle = ring.Write(new object[] { new { children = new[] { 1 } }, new { children = new[] { 0 } } }, null);
        byte[][] damaged =
        [
            [],
            [1, 2, 3],
            glb[..200],
            glb[..^40],
            circle,
        ];
        // The last 40 bytes of the good file are the two key times (8) and the two rotations (32);
        // without them the lengths in the header promise more than there is.
        foreach (var file in damaged)
        {
            // Emptied per file, so that Assert.Single counts the lines of this file alone.
            Errors.Clear();
            var model = Models.Read(file, "broken");
            Assert.StartsWith("Model 'broken' cannot be read: ", Assert.Single(Errors));
            Assert.NotNull(model.GetComponentInChildren<Renderer>(true));
        }
        Errors.Clear();
    }

    [Fact]
    public void Between_sprites_a_model_is_one_unit_by_order_and_by_depth_in_a_shared_scene()
    {
        var camera = FlatCamera();
        static void Block(Color color, float z, int order)
        {
            var block = new GameObject("block");
            block.Transform.Position = new(0, 0, z);
            block.AddComponent<MeshFilter>().Mesh = Mesh.Box(default, new(2, 2, 0.1f), color);
            block.AddComponent<MeshRenderer>().SortingOrder = order;
        }
        Block(new(1, 0, 0), -5, 1); // nearer, but earlier in the order
        Block(new(0, 0, 1), 5, 3);
        Square(new(0, 1, 0), 1, 0, 1, order: 2);
        Square(Color.White, -1, 0, 1, order: 4);
        var shot = Draw();
        // By order, blue (3) covers red (1) although red is nearer, and at x = 0.8 it also covers
        // the green sprite (2).
        Assert.True(shot.At(camera, default) is { B: > 0.3f, R: 0 });
        Assert.True(shot.At(camera, new(0.8f, 0, 0)) is { B: > 0.3f, G: < 0.3f });
        shot.Shows(Color.White, camera, -0.8f, 0);

        // Now distance decides: the red block at z = -5 hides the blue block and the sprites at x
        // = 0.8, whatever their order.
        camera.DepthMode = DepthMode.Shared;
        shot = Draw();
        Assert.True(shot.At(camera, default) is { R: > 0.3f, B: 0 });
        Assert.True(shot.At(camera, new(0.8f, 0, 0)) is { R: > 0.3f, G: 0 });
        shot.Shows(Color.White, camera, -1.2f, 0); // outside of both
    }
}
