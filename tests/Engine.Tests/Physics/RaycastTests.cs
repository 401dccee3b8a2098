/*
 * Casts rays at colliders of several shapes and checks the nearest hit, the distance, the layers
 * and what counts as a miss. Put places a collider on an object of its own, and the tests then
 * move, scale or disable it and cast again without stepping the world, so changes must count at
 * once.
 */
namespace Engine.Tests;

public class RaycastTests : WorldTest
{
    /// <summary>
    /// The direction has length 2 on purpose: distances must still come out in units, as the 14.5
    /// below shows.
    /// </summary>
    static readonly Ray forward = new(new(0, 0, -10), new(0, 0, 2));

    static T Put<T>(Vector3 position, int layer = 0)
        where T : Collider, new()
    {
        var x = new GameObject(typeof(T).Name) { Layer = layer };
        x.Transform.Position = position;
        return x.AddComponent<T>();
    }

    [Fact]
    public void The_nearest_collider_answers_and_a_miss_yields_zero()
    {
        var far = Put<BoxCollider>(new(0, 0, 5));
        var near = Put<CapsuleCollider>(new(0, 0.9f, 0));
        Assert.True(Physics.Raycast(forward, out var hit));
        Assert.Same(near, hit.Collider);
        // The ray passes 0.4 below the centre of the lower cap, whose radius is 0.5, so it enters
        // at z = -sqrt(0.25 - 0.16) = -0.3. That is 9.7 from the origin and out of reach for a
        // distance of 9.
        Assert.Equal(-MathF.Sqrt(0.25f - 0.16f), hit.Point.Z, 0.001);
        Assert.Equal(2, Physics.RaycastAll(forward).Length);
        Assert.False(Physics.Raycast(forward, out hit, distance: 9));
        // A miss must clear the hit left over from the cast before.
        Assert.Equal((Vector3.Zero, null), (hit.Point, hit.GameObject));

        near.Transform.Position += new Vector3(0, 1, 0); // the collider follows at once
        Assert.True(Physics.Raycast(forward, out hit));
        Assert.Equal((far.GameObject, 14.5f), (hit.GameObject, hit.Distance));
        far.Transform.LocalScale = new(1, 1, 4);
        far.Transform.EulerAngles = new(0, 90, 0);
        // Scaled to 4 along z and then turned by 90 degrees, the box reaches from -2 to 2 along x,
        // so x = 1.9 hits.
        Physics.Raycast(new(new(1.9f, 0, -10), Vector3.UnitZ), out hit);
        Assert.Equal(4.5f, hit.Point.Z, 0.001);
        far.Enabled = false;
        Assert.False(Physics.Raycast(forward, out _));
    }

    [Fact]
    public void Layers_choose()
    {
        Put<BoxCollider>(default, Layers.SlgMap);
        Put<BoxCollider>(new(0, 0, -3), Layers.IgnoreRay);
        // Without a mask the nearer box on IgnoreRay is passed over; a mask that names its layer
        // finds it.
        Assert.True(Physics.Raycast(forward, out var hit));
        Assert.Equal(-0.5f, hit.Point.Z);
        Assert.True(Physics.Raycast(forward, out hit, 100, 1 << Layers.IgnoreRay));
        Assert.Equal(-3.5f, hit.Point.Z);
    }

    [Fact]
    public void Meshes_and_outlines_have_their_own_shape()
    {
        var ground = Put<MeshCollider>(default);
        ground.Mesh = new Mesh { Vertices = [new(0, 0, 0), new(0, 0, 4), new(4, 0, 0)], Triangles = [0, 1, 2] };
        Assert.True(Physics.Raycast(new(new(1, 5, 1), -Vector3.UnitY), out var hit));
        Assert.Equal(new Vector3(1, 0, 1), hit.Point);
        Assert.False(Physics.Raycast(new(new(3, 5, 3), -Vector3.UnitY), out _));
        // The triangle still names vertex 2, which is gone. The cast must miss and the normals
        // must be computed without throwing.
        ground.Mesh.Vertices = ground.Mesh.Vertices[..2];
        Assert.False(Physics.Raycast(new(new(1, 5, 1), -Vector3.UnitY), out _));
        ground.Mesh.RecalculateNormals();

        var outline = Put<PolygonCollider2D>(new(10, 0, 0));
        outline.Points = [new(0, 0), new(4, 0), new(4, 4), new(2, 1), new(0, 4)];
        Assert.True(outline.Contains(new(10.5f, 2)));
        // The corner at (2, 1) cuts a notch into the top, and this point lies in it at (2, 2) from
        // the collider's position.
        Assert.False(outline.Contains(new(12, 2)));
    }
}
