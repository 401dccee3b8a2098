/*
 * Makes a block figure and lets copies of it walk on the spot. Make builds an inactive template
 * from joints; Place copies it, adds the Puppet component and switches the copy on. From then on
 * OnStart looks up the limbs by path and OnUpdate swings them. The joint names in Make and the
 * paths in OnStart must therefore agree.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

/// <summary>A walking figure of blocks on joints.</summary>
sealed class Puppet : Component
{
    static readonly Color skin = new(0.95f, 0.8f, 0.65f), hair = new(0.2f, 0.17f, 0.15f), sleeve = new(0.85f, 0.65f, 0.25f), trousers = new(0.35f, 0.3f, 0.5f);
    static int made;

    Transform[] limbs = [];
    /// <summary>
    /// Each new component starts 0.13 s further into the walk, so a crowd does not step in unison.
    /// </summary>
    readonly float phase = made++ * 0.13f;

    public float Pace = 6;

    /// <summary>Hidden, for copies.</summary>
    public static GameObject Make(Color coat)
    {
        var puppet = new GameObject("Puppet");
        puppet.SetActive(false);
        // The hips have no size and so no mesh; they only carry the spine and legs. They sit at
        // 0.9, the length of a leg, which puts the soles at the figure's origin.
        var hips = Joint("Bip001", puppet.Transform, new(0, 0.9f, 0), default, default, default);
        var spine = Joint("Spine", hips, new(0, 0.1f, 0), new(0, 0.3f, 0), new(0.5f, 0.65f, 0.3f), coat);
        var head = Joint("Head", spine, new(0, 0.7f, 0), new(0, 0.15f, 0), new(0.32f, 0.34f, 0.32f), skin);
        Joint("Hair", head, new(0, 0.36f, 0), default, new(0.38f, 0.12f, 0.38f), hair);
        foreach (int side in new[] { -1, 1 })
        {
            string name = side < 0 ? "L_" : "R_";
            Joint(name + "Arm", spine, new(0.32f * side, 0.55f, 0), new(0, -0.25f, 0), new(0.14f, 0.55f, 0.16f), sleeve);
            Joint(name + "Leg", hips, new(0.13f * side, 0, 0), new(0, -0.45f, 0), new(0.2f, 0.9f, 0.22f), trousers);
        }
        puppet.AddComponent<SkinnedMeshRenderer>();
        return puppet;
    }

    public static GameObject Place(GameObject puppet, Vector3 at, Quaternion turn, float size = 1)
    {
        var copy = GameObject.Instantiate(puppet, at, turn);
        copy.Transform.LocalScale = new(size);
        // The component goes on the copy while it is still inactive, so the template never walks.
        copy.AddComponent<Puppet>();
        copy.SetActive(true);
        return copy;
    }

    /// <summary>
    /// Order matters: OnUpdate swings even entries one way and odd ones the other, so the left leg
    /// goes with the right arm.
    /// </summary>
    protected override void OnStart() => limbs = [.. new[] { "L_Leg", "R_Leg", "Spine/R_Arm", "Spine/L_Arm" }.Select(n => Transform.Find("Bip001/" + n)!)];

    protected override void OnUpdate()
    {
        // The angle runs between -35 and 35 degrees. Pace is in radians per second: at 6 one full
        // stride takes about 1.05 s.
        float swing = MathF.Sin((Time.Now + phase) * Pace) * 35;
        for (int i = 0; i < limbs.Length; i++) limbs[i].LocalRotation = Rotations.Euler(i % 2 == 0 ? swing : -swing, 0, 0);
    }

    /// <summary>
    /// The place is the turning point within the parent, and at shifts the box from that point, so
    /// a limb swings from its end and not its middle.
    /// </summary>
    static Transform Joint(string name, Transform parent, Vector3 place, Vector3 at, Vector3 size, Color color)
    {
        var joint = new GameObject(name).Transform;
        joint.SetParent(parent, false);
        joint.LocalPosition = place;
        if (size != default) joint.GameObject.AddComponent<MeshFilter>().Mesh = Mesh.Box(at, size, color);
        return joint;
    }
}
