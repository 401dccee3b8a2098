/*
 * Turns each use of a figure into an object tree and writes the meshes and materials it needs to
 * the bundle. A single figure and the figure elements of a larger tree take the same path: the
 * model is looked up, its light and material are chosen, its joints become nested objects, and
 * then components are added and their empty fields pointed at joints. Meshes are written on the
 * way, when a joint with faces is reached. The mesh names and the counter for ids last as long as
 * the instance and have no lock, so calls on one instance must follow one another.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Engine;

namespace ContentBuilder;

/// <summary>
/// Puts block models into the templates and scenes of one bundle as the client reads them: a tree of joints, each with a rigid mesh of
/// its own. Figures that look alike share their meshes.
/// </summary>
public sealed partial class FigureTemplates(FigureLibrary library, Parts parts, BundleWriter bundle)
{
    const string LitShader = "Custom/role";
    const string UnlitShader = "Custom/Lightmap/Unlit";
    static readonly string[] objectAttributes = ["name", "id", "pos", "rot", "scale", "active", "layer"];

    /// <summary>For each rig component, the fields that are preset to the joints of these names.</summary>
    static readonly Dictionary<string, (string Field, string Joint)[]> presets = new()
    {
        ["BindPoint"] =
        [
            ("point_botom", "bottom"),
            ("point_top", "top"),
            ("point_hit", "hit"),
            ("weapon_left", "H_weapon_L"),
            ("weapon_right", "H_weapon_R"),
            ("weapon_effect_left", "H_wuqi_L"),
            ("weapon_effect_right", "H_wuqi_R"),
        ],
        ["BindPoint_horse"] = [("role_point", "z_horse_point")],
    };

    /// <summary>
    /// How one use of a figure is drawn. <c>Turn</c> is the figure's rotation in the world, for painting light into its colours; null when
    /// the scene lights the figure.
    /// </summary>
    readonly record struct Look(string Material, Matrix4x4? Turn);

    /// <summary>
    /// Maps the hash of a mesh's bytes to the name it was added under, so equal bytes are added
    /// once per instance, whichever figure they come from.
    /// </summary>
    readonly Dictionary<string, string> meshNames = [];
    /// <summary>
    /// Counts the uses without an id of their own, which become figure0, figure1 and so on; without
    /// it their joints would share ids.
    /// </summary>
    int unnamed;

    /// <summary>Returns the template of a figure that is an asset by itself.</summary>
    public XElement TemplateOf(string figure)
    {
        var use = new XElement("figure", new XAttribute("of", figure));
        return new XElement("template", Instance(use, inOwnFile: true));
    }

    /// <summary>Replaces every <c>figure</c> element of a template or scene by objects.</summary>
    public void Insert(XElement tree)
    {
        // The search starts afresh after each replacement, because replacing changes the tree that
        // is being walked. It also finds figures nested in a figure, which by then lie in the
        // object that took its place.
        while (tree.Descendants("figure").FirstOrDefault() is { } use)
            use.ReplaceWith(Instance(use, inOwnFile: false));
    }

    XElement Instance(XElement use, bool inOwnFile)
    {
        use.Allow([.. objectAttributes, "of", "material", "light", "colors", "armed"]);
        var model = library.Find(use, "of");
        string id = use.Attribute("id")?.Value ?? "figure" + unnamed++;
        var look = LookOf(use);
        var root = Objects(model, id, look, use.Flag("armed")).OnLineOf(use);
        // The attributes of the use go on last, so they win over the name and the rest placement
        // that the root joint gave.
        foreach (var attribute in use.Attributes().Where(a => objectAttributes.Contains(a.Name.LocalName)))
            root.SetAttributeValue(attribute.Name, attribute.Value);

        // A component written in the use replaces the figure's own component of the same element
        // name as a whole; their attributes are not merged. Points are preset only after both
        // kinds are in, so either kind gets them.
        var added = use.TakeElements();
        root.AddFirst(OwnComponents(model, id, inOwnFile).Where(own => !added.Any(e => e.Name == own.Name)));
        root.Add(added);
        foreach (var component in root.Elements())
            PresetPoints(component, model, id);
        return root;
    }

    Look LookOf(XElement use)
    {
        // Rotations are multiplied from the use outwards, so the innermost applies first: a figure
        // in one turned object gets figure * object. This needs the use to be still in its tree.
        Matrix4x4? turn = use.Text("light", "scene") switch
        {
            "scene" => null,
            "painted" => use.AncestorsAndSelf()
                .Aggregate(Matrix4x4.Identity, (inner, e) => inner * Matrix4x4.CreateFromQuaternion(Rotations.Euler(e.Vector("rot")))),
            var other => throw use.Fault($"light=\"{other}\" is neither scene nor painted"),
        };
        string material =
            use.Attribute("material")?.Value ?? (turn == null ? Material("blocks", LitShader) : Material("painted", UnlitShader));
        return new(material, turn);
    }

    /// <summary>
    /// Returns a reference to a shared material and adds its file only if the bundle has none of
    /// that name yet.
    /// </summary>
    string Material(string name, string shader)
    {
        string file = $"figure_{name}.material.xml";
        if (!bundle.HasFile(file))
            bundle.Add("figure_" + name, "material", file, new XElement("material", new XAttribute("shader", shader)));
        return "@:figure_" + name;
    }

    XElement Objects(BlockModel model, string id, Look look, bool armed)
    {
        // A joint is hung on its parent's object as soon as it is made, so the rig must list
        // parents before children; otherwise the lookup of the parent throws.
        var objects = new Dictionary<Joint, XElement>();
        foreach (var joint in model.Rig.Joints)
        {
            var made = objects[joint] = JointObject(joint, joint.Parent == null ? model.Name : joint.Name, IdOf(id, joint));
            if (joint.Faces.Count > 0)
                made.Add(new XElement("MeshFilter", new XAttribute("mesh", "@:" + MeshOf(model, joint, look))));
            if (joint.Parent != null)
                objects[joint.Parent].Add(made);
        }
        foreach (var held in armed ? model.Held : [])
        {
            // The held figure's root sits on the joint, so its light has to include the joint's
            // rotation. If the scene lights the figure, Turn is null and the product stays null.
            var heldLook = look with { Turn = held.Joint.ToFigure() * look.Turn };
            objects[held.Joint].Add(Objects(held.Model, $"{id}_{held.Model.Name}", heldLook, armed));
        }
        // one renderer draws the parts of all joints
        bool jointed = model.Rig.Joints.Any(joint => joint.Parent != null && joint.Faces.Count > 0);
        // Faces on the root alone get a plain renderer; faces on any lower joint call for the
        // skinned one. Held figures do not count here, since the recursive call gives each its own
        // renderer.
        var root = objects[model.Rig.Root];
        root.Add(new XElement(jointed ? "SkinnedMeshRenderer" : "MeshRenderer", new XAttribute("sharedMaterial", look.Material)));
        return root;
    }

    static XElement JointObject(Joint joint, string name, string id)
    {
        static string Text(Vector3 v) => $"{v.X:0.####},{v.Y:0.####},{v.Z:0.####}";
        var rest = joint.Rest;
        // A placement that changes nothing leaves its attribute out, as XElement ignores null
        // content.
        return new XElement(
            "object",
            new XAttribute("name", name),
            new XAttribute("id", id),
            rest.Position == default ? null : new XAttribute("pos", Text(rest.Position)),
            rest.Rotation.IsIdentity ? null : new XAttribute("rot", Text(Rotations.ToEuler(rest.Rotation))),
            rest.Scale == 1 ? null : new XAttribute("scale", rest.Scale)
        );
    }

    /// <summary>Returns the components in the figure's own file, where "#root" is the figure and "#top" one of its joints.</summary>
    IEnumerable<XElement> OwnComponents(BlockModel model, string id, bool keepLines)
    {
        if (model.Source.Attribute("animator") is { } animator)
            yield return new XElement("Animator", new XAttribute("controller", animator.Value));
        foreach (var source in model.Components)
        {
            // Works on a copy, because the library hands the same model to later uses, and the ids
            // filled in here belong to one use only.
            var component = new XElement(source);
            parts.Expand(component, model.Name + ".figure.xml");
            Parts.RenameReferences(component, inner => inner == "root" ? id : $"{id}_{inner}");
            yield return keepLines ? component.OnLineOf(source) : component;
        }
    }

    static void PresetPoints(XElement component, BlockModel model, string id)
    {
        // A field that is already set is kept, and one whose joint the rig lacks stays unset. With
        // id figure0, point_top becomes #figure0_top.
        foreach (var (field, name) in presets.GetValueOrDefault(component.Name.LocalName, []))
            if (component.Attribute(field) == null && model.Rig.Find(name) is { } joint)
                component.SetAttributeValue(field, "#" + IdOf(id, joint));
        if (component.Name.LocalName == "BindPoint" && !Has(component, "weapon_others") && !Has(component, "weapon_effect_others"))
            PresetFurtherWeapons(component, model, id);
    }

    /// <summary>Lists the points of further weapons, and beside each the point of its effects, which bears the same ending.</summary>
    static void PresetFurtherWeapons(XElement component, BlockModel model, string id)
    {
        const string weapon = "H_weapon_O";
        const string effect = "H_wuqi_O";
        var weapons = model.Rig.Joints.Where(joint => joint.Name.StartsWith(weapon)).ToList();
        if (weapons.Count == 0)
            return;
        component.Add(Points("weapon_others", weapons));
        // H_weapon_O2 is paired with H_wuqi_O2. A missing effect joint still yields an item, with
        // an empty value, so that both lists keep the same length and order.
        component.Add(Points("weapon_effect_others", weapons.Select(joint => model.Rig.Find(effect + joint.Name[weapon.Length..]))));

        XElement Points(string field, IEnumerable<Joint?> joints) =>
            new(
                "field",
                new XAttribute("name", field),
                joints.Select(joint => new XElement("item", new XAttribute("v", joint == null ? "" : "#" + IdOf(id, joint))))
            );
    }

    /// <summary>
    /// A field may be given as an attribute or, for lists, as a field element; either counts as
    /// set.
    /// </summary>
    static bool Has(XElement component, string field) =>
        component.Attribute(field) != null || component.Elements("field").Any(e => e.Attribute("name")?.Value == field);

    /// <summary>
    /// The root joint bears the figure's id itself; other joints append their name, with each
    /// character that is no word character made an underscore, so "arm.L" in figure0 gives
    /// figure0_arm_L.
    /// </summary>
    static string IdOf(string figure, Joint joint) => joint.Parent == null ? figure : $"{figure}_{NoIdLetter().Replace(joint.Name, "_")}";

    string MeshOf(BlockModel model, Joint joint, Look look)
    {
        var faces = joint.Faces;
        // Painted light goes into a new list of faces, so the model keeps its plain colours. The
        // colours are part of the hashed bytes, so the same joint under another turn may need
        // another mesh.
        if (joint.ToFigure() * look.Turn is { } turn)
            faces = faces.ConvertAll(face => face with { Color = face.Lit(turn, library.Palette["ink"]) });
        byte[] bytes = MeshBytes(faces);
        string key = Convert.ToHexString(System.Security.Cryptography.MD5.HashData(bytes));
        if (meshNames.TryGetValue(key, out string? name))
            return name;
        // The count is read before the entry is stored, so numbering starts at 0, and the name
        // comes from the first figure that needed the mesh.
        name = meshNames[key] = $"{model.Name}_mesh{meshNames.Count}";
        bundle.Add(name, "mesh", name + ".mesh", bytes);
        return name;
    }

    /// <summary>
    /// Writes the mark, the counts of corners and indices, then 36 bytes per corner (eight floats
    /// and four colour bytes), then the indices. Faces share no corners, since each corner carries
    /// its face's normal and colour.
    /// </summary>
    static byte[] MeshBytes(List<BlockFace> faces)
    {
        var stream = new MemoryStream();
        using var w = new BinaryWriter(stream);
        w.Write("MESH"u8);
        w.Write(faces.Sum(face => face.Corners.Length));
        w.Write(faces.Sum(face => (face.Corners.Length - 2) * 3));
        foreach (var face in faces)
        foreach (var corner in face.Corners)
        {
            foreach (float number in (float[])[corner.X, corner.Y, corner.Z, face.Normal.X, face.Normal.Y, face.Normal.Z, 0, 0])
                w.Write(number);
            w.Write([face.Color.Red, face.Color.Green, face.Color.Blue, face.Color.Alpha]);
        }
        int first = 0;
        foreach (var face in faces)
        {
            // Cuts the face into a fan around its first corner: a face of four corners starting at
            // 8 gives 8, 9, 10 and 8, 10, 11, which matches the (4 - 2) * 3 = 6 indices counted
            // above.
            for (int i = 2; i < face.Corners.Length; i++)
            {
                w.Write(first);
                w.Write(first + i - 1);
                w.Write(first + i);
            }
            first += face.Corners.Length;
        }
        w.Flush();
        return stream.ToArray();
    }

    [GeneratedRegex(@"\W")]
    private static partial Regex NoIdLetter();
}
