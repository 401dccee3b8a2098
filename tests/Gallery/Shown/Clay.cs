/*
 * Collects coloured, tapered boxes in lists and turns them into one mesh on a new object. Box adds
 * geometry and returns the same Clay so that calls can be chained; Place ends the chain by
 * building the mesh and giving it the shared material. Soldier, House and Tree are ready-made
 * models put together this way. Soldier nests several objects so that its limbs can turn, and its
 * object names serve as paths for code that animates it.
 */
using System.Numerics;
using Engine;

namespace Gallery.Shown;

/// <summary>
/// Builds solid things of tapered blocks with an ink rim: each block stands in a slightly larger one that is turned inside out.
/// </summary>
sealed class Clay
{
    /// <summary>
    /// The rim stands out this far on each side, so a box grows by twice this in each direction.
    /// </summary>
    const float Rim = 0.022f;

    /// <summary>The material of all clay things: lit, with a shadow on the ground.</summary>
    public static readonly Material Look = new(Shader.Find("Custom/role_battle"));

    /// <summary>
    /// The first three lists run in step: entry n of each describes vertex n. The corners list
    /// holds indices into them, three to a triangle.
    /// </summary>
    readonly List<Vector3> places = [];
    readonly List<Vector3> normals = [];
    readonly List<Color> colors = [];
    readonly List<int> corners = [];

    /// <param name="taper">Width of the upper end, as a part of the lower one.</param>
    public Clay Box(Vector3 at, Vector3 size, Color color, float taper = 1)
    {
        AddBox(at, size, color, taper, false);
        // Same centre and taper as the block, but larger and wound the other way. With back faces
        // culled, just its far sides show, as a dark edge around the block.
        AddBox(at, size + new Vector3(Rim * 2), Panel.Ink, taper, true);
        return this;
    }

    /// <summary>
    /// Spreads the lists into new collections, so boxes added later do not reach a mesh that is
    /// already built.
    /// </summary>
    public Mesh Build() =>
        new()
        {
            Vertices = [.. places],
            Normals = [.. normals],
            Colors = [.. colors],
            Triangles = [.. corners],
        };

    /// <summary>
    /// The position is local, so it counts from the parent if there is one. A Clay without boxes
    /// gives a bare object with no mesh or renderer, which Soldier uses as its root.
    /// </summary>
    public GameObject Place(string name, Vector3 at, Transform? parent = null)
    {
        var go = new GameObject(name);
        if (parent != null)
            go.Transform.SetParent(parent, false);
        go.Transform.LocalPosition = at;
        if (places.Count == 0)
            return go;
        go.AddComponent<MeshFilter>().Mesh = Build();
        go.AddComponent<MeshRenderer>().SharedMaterial = Look;
        return go;
    }

    void AddBox(Vector3 at, Vector3 size, Color color, float taper, bool inside)
    {
        Vector3 half = size / 2;
        // Takes -1 or 1 for each axis and narrows x and z at the upper end alone. A hat 0.42 wide
        // with taper 0.4 reaches 0.21 from the middle below and 0.084 above.
        Vector3 Corner(int x, int y, int z) =>
            at + new Vector3(x * half.X * (y > 0 ? taper : 1), y * half.Y, z * half.Z * (y > 0 ? taper : 1));
        // Seen from outside, the four corners of each face run in the same turning direction.
        // Swapping two of them would flip both the normal and the winding.
        Face(Corner(-1, -1, -1), Corner(-1, 1, -1), Corner(1, 1, -1), Corner(1, -1, -1));
        Face(Corner(1, -1, 1), Corner(1, 1, 1), Corner(-1, 1, 1), Corner(-1, -1, 1));
        Face(Corner(-1, -1, 1), Corner(-1, 1, 1), Corner(-1, 1, -1), Corner(-1, -1, -1));
        Face(Corner(1, -1, -1), Corner(1, 1, -1), Corner(1, 1, 1), Corner(1, -1, 1));
        Face(Corner(-1, 1, -1), Corner(-1, 1, 1), Corner(1, 1, 1), Corner(1, 1, -1));
        Face(Corner(-1, -1, 1), Corner(-1, -1, -1), Corner(1, -1, -1), Corner(1, -1, 1));

        void Face(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
        {
            var normal = Vector3.Cross(b - a, c - a);
            // With a taper of 0, b and c of a side face coincide and the cross product is zero.
            // Normalizing that would give NaN, so such a face gets the upward normal.
            normal = normal.LengthSquared() > 1e-12f ? Vector3.Normalize(normal) : Vector3.UnitY;
            // Each face adds four vertices of its own, which keeps its shading flat. The second
            // face of a box in a fresh Clay starts at 4 and gets the corners 4, 5, 6 and 4, 6, 7.
            int first = places.Count;
            places.AddRange([a, b, c, d]);
            for (int i = 0; i < 4; i++)
            {
                normals.Add(normal);
                colors.Add(color);
            }
            // Swapping the last two corners of each triangle turns the face inside out; the stored
            // normal still points outward.
            int[] order = inside ? [0, 2, 1, 0, 3, 2] : [0, 1, 2, 0, 2, 3];
            foreach (int i in order)
                corners.Add(first + i);
        }
    }

    static readonly Color skin = Color.FromBytes(0xE9, 0xBE, 0x94);
    static readonly Color wood = Color.FromBytes(0x8A, 0x5A, 0x3B);
    static readonly Color leaf = Color.FromBytes(0x4E, 0x8C, 0x78);
    static readonly Color wall = Panel.Paper;

    /// <summary>A jointed puppet, 1.7 high, that looks along z.</summary>
    public static GameObject Soldier(Color cloth, Vector3 at, Transform? parent = null)
    {
        var root = new Clay().Place("soldier", at, parent);
        // The names from here down form paths such as "Bip001/Bip001 L Thigh", which the marching
        // code in Crowds looks up. Renaming or regrouping the parts breaks it.
        var hip = new Clay().Box(new(0, 0, 0), new(0.36f, 0.16f, 0.24f), wood).Place("Bip001", new(0, 0.66f, 0), root.Transform);
        var spine = new Clay()
            .Box(new(0, 0.24f, 0), new(0.44f, 0.44f, 0.3f), cloth, 1.15f)
            .Box(new(0, 0.2f, 0.16f), new(0.2f, 0.24f, 0.05f), Panel.Gold)
            .Place("Bip001 Spine", new(0, 0.06f, 0), hip.Transform);
        new Clay()
            .Box(new(0, 0.18f, 0), new(0.34f, 0.34f, 0.32f), skin)
            .Box(new(0, 0.42f, 0), new(0.42f, 0.14f, 0.42f), cloth, 0.4f)
            .Box(new(-0.08f, 0.2f, 0.165f), new(0.04f, 0.07f, 0.02f), Panel.Ink)
            .Box(new(0.08f, 0.2f, 0.165f), new(0.04f, 0.07f, 0.02f), Panel.Ink)
            .Place("Bip001 Head", new(0, 0.52f, 0), spine.Transform);
        // Side -1 is the left at negative x, side 1 the right; the same number mirrors the
        // offsets.
        foreach (int side in new[] { -1, 1 })
        {
            string letter = side < 0 ? "L" : "R";
            var arm = new Clay()
                .Box(new(0, -0.2f, 0), new(0.13f, 0.42f, 0.15f), cloth)
                .Box(new(0, -0.45f, 0), new(0.12f, 0.1f, 0.13f), skin)
                .Place($"Bip001 {letter} UpperArm", new(side * 0.33f, 0.42f, 0), spine.Transform);
            // The spear hangs on the right arm, so it follows that arm when it turns.
            if (side > 0)
                new Clay()
                    .Box(new(0, 0.35f, 0), new(0.05f, 1.7f, 0.05f), wood)
                    .Box(new(0, 1.3f, 0), new(0.1f, 0.26f, 0.05f), Panel.Shade, 0.1f)
                    .Place("H_weapon_R", new(0, -0.46f, 0.06f), arm.Transform);
            // The leg's boxes lie below its origin, so turning the object swings the leg from the
            // hip. The sole ends at 0.66 - 0.06 - 0.59 = 0.01 above the soldier's own origin.
            new Clay()
                .Box(new(0, -0.25f, 0), new(0.16f, 0.5f, 0.18f), Panel.Shade)
                .Box(new(0, -0.54f, 0.04f), new(0.17f, 0.1f, 0.28f), Panel.Ink)
                .Place($"Bip001 {letter} Thigh", new(side * 0.11f, -0.06f, 0), hip.Transform);
        }
        return root;
    }

    public static GameObject House(Color roof, Vector3 at, float size = 1)
    {
        var house = new Clay()
            .Box(new(0, 0.1f, 0), new(2.6f, 0.2f, 2.2f), Panel.Shade)
            .Box(new(0, 0.8f, 0), new(2, 1.2f, 1.6f), wall)
            .Box(new(0, 0.65f, -0.81f), new(0.5f, 0.9f, 0.04f), wood)
            .Box(new(0, 1.55f, 0), new(2.8f, 0.3f, 2.4f), roof, 0.78f)
            .Box(new(0, 1.9f, 0), new(2.1f, 0.42f, 1.7f), roof, 0.45f)
            .Place("house", at);
        // The lowest box starts at height 0, so scaling leaves the house standing on its place.
        // The rim is scaled too.
        house.Transform.LocalScale = new(size);
        return house;
    }

    public static GameObject Tree(Vector3 at, float size = 1)
    {
        // The blocks overlap in height (trunk to 0.6, lower crown from 0.55 to 1.25, upper crown
        // from 1.15), so no gap shows between them.
        var tree = new Clay()
            .Box(new(0, 0.3f, 0), new(0.2f, 0.6f, 0.2f), wood)
            .Box(new(0, 0.9f, 0), new(1.1f, 0.7f, 1.1f), leaf, 0.4f)
            .Box(new(0, 1.45f, 0), new(0.8f, 0.6f, 0.8f), leaf, 0.15f)
            .Place("tree", at);
        tree.Transform.LocalScale = new(size);
        return tree;
    }
}
