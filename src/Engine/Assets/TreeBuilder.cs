/*
 * Builds trees of GameObjects from a parsed content file in two passes over shared state.
 * MakeObject walks the elements depth first, registers ids, applies attributes through Place and
 * queues each added component in made. Build then has a RecordReader fill the queued components,
 * with Refer as its lookup for ids and assets. RectReader parses the rect attribute for Place.
 * Neither ids nor made is cleared, so an instance serves one Build call: a second would fill the
 * first call's components again.
 */
namespace Engine;

/// <summary>
/// Makes the objects of one content file. First all objects with their components, so that references find what stands further down;
/// then the authored fields.
/// </summary>
internal sealed class TreeBuilder(SourceFile file, Func<string, Type, EngineObject?>? assets)
{
    /// <summary>
    /// Keys are stored without the leading #. The table is complete only after the first pass, so
    /// Refer must not run earlier.
    /// </summary>
    readonly Dictionary<string, GameObject> ids = [];
    /// <summary>
    /// In document order, which is also the order in which the components are filled.
    /// </summary>
    readonly List<(Component Component, AuthoredClass Class, XmlNode Node)> made = [];

    public List<GameObject> Build(XmlNode root)
    {
        var roots = new List<GameObject>();
        foreach (var node in root.Children)
            if (node.Name == "object")
                roots.Add(MakeObject(node, null));
            else
                Fault(node, $"expected an object, found {node.Name}");
        var records = new RecordReader(file, Refer);
        foreach (var (component, type, node) in made)
            records.Fill(component, type, node);
        return roots;
    }

    void Fault(XmlNode at, string text) => file.Fault(at.Line, text);

    GameObject MakeObject(XmlNode node, GameObject? parent)
    {
        // The kind of transform is fixed when the object is created, so the rect attribute is
        // looked for first; Place counts on go.Rect being there.
        bool element = node["rect"] != null;
        var go = GameObject.NewTemplate(node["name"] ?? "", element, parent?.Transform);
        // The parent's layer is a starting value that a layer attribute replaces below. Children
        // are made after that, so they inherit the replaced one.
        go.Layer = parent?.Layer ?? (element ? Layers.UI : Layers.Default);
        if (node["name"] == null)
            Fault(node, "an object wants a name");
        // On a repeated id the first object keeps it, and references go on finding that one.
        if (node["id"] is { } id && !ids.TryAdd(id, go))
            Fault(node, $"id {id} is used twice");
        foreach (var (name, value) in node.Attributes)
            if (!Place(go, name, value, node))
                Fault(node, $"{name}=\"{value}\" is nothing that an object understands");
        foreach (var child in node.Children)
            if (child.Name == "object")
                MakeObject(child, go);
            else
                AddComponent(go, child);
        return go;
    }

    void AddComponent(GameObject go, XmlNode node)
    {
        var type = ComponentRegistry.Find(node.Name);
        // The registry also knows records, which cannot be added to an object, so being registered
        // is not enough.
        if (type?.Create == null || !typeof(Component).IsAssignableFrom(type.Type))
        {
            Fault(node, $"there is no component class {node.Name}");
            return;
        }
        try
        {
            var component = (Component)type.Create();
            // A missing rect is only logged; the component is added all the same.
            if (component.NeedsRect && go.Rect is null)
                Fault(node, $"{node.Name} wants a rect on '{go.Name}'");
            go.Add(component);
            // Queued only once Add has succeeded, so a component that failed is never filled.
            made.Add((component, type, node));
        }
        catch (Exception e)
        {
            Fault(node, $"{node.Name} cannot be made: {e.Message}");
        }
    }

    /// <summary>
    /// Applies one attribute of an object. False makes MakeObject log the attribute, and the object
    /// is kept.
    /// </summary>
    static bool Place(GameObject go, string name, string value, XmlNode node)
    {
        switch (name)
        {
            // MakeObject uses name and id itself, and pivot is read together with rect, so the
            // order of the attributes does not matter. A pivot without a rect is refused.
            case "name" or "id" or "pivot":
                return name != "pivot" || go.Rect is not null;
            case "active":
                if (!bool.TryParse(value, out bool on))
                    return false;
                go.SetActive(on);
                return true;
            case "layer":
                // A number is taken as the index, any other text as a layer's name. Valid indices
                // run from 0 to 31, so 32 is refused.
                int layer = int.TryParse(value, out int number) ? number : Layers.IndexOf(value);
                if (layer is < 0 or > 31)
                    return false;
                go.Layer = layer;
                return true;
            case "rect":
                return RectReader.Apply(go.Rect!, value, node["pivot"]);
            // An object with a rect gets its position from there, so pos on it falls through to
            // the default and is refused.
            case "pos" when go.Rect is null && Triple(value) is { } position:
                go.Transform.LocalPosition = position;
                return true;
            case "rot" when Triple(value) is { } angles:
                go.Transform.LocalEulerAngles = angles;
                return true;
            // A single number scales evenly: "2" is no triple and becomes 2, 2, 2.
            case "scale" when (Triple(value) ?? Single(value)) is { } scale:
                go.Transform.LocalScale = scale;
                return true;
            default:
                return false;
        }
    }

    static Vector3? Triple(string text) => ValueReader.Numbers(text, 3) is [var x, var y, var z] ? new Vector3(x, y, z) : null;

    static Vector3? Single(string text) => ValueReader.Numbers(text, 1) is [var all] ? new Vector3(all) : null;

    /// <summary>
    /// Resolves "#id", "#id.Class" or an asset reference to a value of the type. Returns null and a fault text when there is none.
    /// </summary>
    EngineObject? Refer(string reference, Type type, out string? fault)
    {
        fault = null;
        if (reference.StartsWith('@'))
            return Asset(reference, type, out fault);
        // Splits at the first dot only, so "#a.Game.Door" gives the id a and the full class name
        // Game.Door. An id that contains a dot can therefore not be referred to.
        string[] parts = reference.Split('.', 2);
        if (!reference.StartsWith('#') || !ids.TryGetValue(parts[0][1..], out var go))
        {
            fault = $"there is no object {reference}";
            return null;
        }
        // A class name in the reference decides alone. Without one the object itself is preferred
        // if the type accepts it, then its transform, then its components in order.
        EngineObject? found =
            parts.Length == 2 ? Part(go, parts[1])
            : type.IsInstanceOfType(go) ? go
            : FirstOf(go, type);
        // Part matches by name only, so its find may still be unfit for the wanted type.
        if (type.IsInstanceOfType(found))
            return found;
        fault = found is null ? $"{reference} has no {(parts.Length == 2 ? parts[1] : type.Name)}" : $"{reference} is no {type.Name}";
        return null;
    }

    EngineObject? Asset(string reference, Type type, out string? fault)
    {
        // a component or transform of another template is looked up on that template's root object
        bool part = typeof(Component).IsAssignableFrom(type) || typeof(Transform).IsAssignableFrom(type);
        // Without a resolver every asset reference ends in the fault below.
        var found = assets?.Invoke(reference, part ? typeof(GameObject) : type);
        if (part && found is GameObject template)
            found = FirstOf(template, type);
        fault = found is null ? $"there is no {type.Name} {reference}" : null;
        return found;
    }

    /// <summary>Returns the object's transform or component of a class name; names of base classes count too.</summary>
    static EngineObject? Part(GameObject go, string name)
    {
        if (name is "Transform" || (name is "RectTransform" && go.Rect is not null))
            return go.Transform;
        // The first component whose class or base class matches wins. The climb stops before
        // Component itself, so that name finds nothing.
        foreach (var c in go.Components)
            for (var t = c.GetType(); t != typeof(Component) && t != null; t = t.BaseType)
                if (t.Name == name || t.FullName == name)
                    return c;
        return null;
    }

    /// <summary>
    /// Tries the transform before the components; null when none fits the type.
    /// </summary>
    static EngineObject? FirstOf(GameObject go, Type type)
    {
        if (type.IsInstanceOfType(go.Transform))
            return go.Transform;
        foreach (var c in go.Components)
            if (type.IsInstanceOfType(c))
                return c;
        return null;
    }
}

/// <summary>
/// Reads the rectangle of an interface element: "anchor x,y wxh" with an anchor of tl t tr l c r bl b br, or "fill l,t,r,b" with insets. x
/// counts to the right and y up; the pivot is the anchor's position unless it is given. A third number after x,y is the depth.
/// </summary>
internal static class RectReader
{
    /// <summary>
    /// Everything is parsed before the rect is touched, so a false result leaves it unchanged. An
    /// unreadable pivot fails the whole rectangle.
    /// </summary>
    public static bool Apply(RectTransform rect, string text, string? pivotText)
    {
        Vector2? pivot = null;
        if (pivotText != null)
        {
            if (ValueReader.Numbers(pivotText, 2) is not [var px, var py])
                return false;
            pivot = new(px, py);
        }
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        if (words is ["fill", var insets])
            return Fill(rect, insets, pivot ?? new(0.5f));
        if (words is not [var name, var place, var extent] || Anchor(name) is not { } anchor)
            return false;
        // Numbers wants an exact count, so the form with depth is tried first and the one without
        // it second.
        var at = ValueReader.Numbers(place, 3) ?? ValueReader.Numbers(place, 2);
        // The x becomes a comma so that Numbers can read the size: "100x50" is parsed as "100,50".
        var size = ValueReader.Numbers(extent.Replace('x', ','), 2);
        if (at == null || size == null)
            return false;
        // Both anchors are the same point, so the size is absolute. With "tl 10,-20 100x50" the
        // pivot defaults to 0,1, and the top left corner lies 10 right of and 20 below the
        // parent's.
        rect.Set(anchor, anchor, pivot ?? anchor, new(at[0], at[1]), new(size[0], size[1]));
        // Set takes only x and y, so the depth is added afterwards.
        if (at.Length == 3)
            rect.AnchoredPosition3D = new(at[0], at[1], at[2]);
        return true;
    }

    /// <summary>
    /// Anchors the rect to the parent's whole area, so position and size express only the insets.
    /// For "fill 10,20,30,40" low is 10,40 and high is -30,-20; the size becomes -40,-60, and with
    /// a centred pivot the position is -10,10.
    /// </summary>
    static bool Fill(RectTransform rect, string insets, Vector2 pivot)
    {
        if (ValueReader.Numbers(insets, 4) is not [var left, var top, var right, var bottom])
            return false;
        Vector2 low = new(left, bottom);
        Vector2 high = new(-right, -top);
        rect.Set(Vector2.Zero, Vector2.One, pivot, low + (high - low) * pivot, high - low);
        return true;
    }

    /// <summary>
    /// Positions are fractions of the parent with y up, so the top has y 1. An unknown name gives
    /// null, which makes Apply fail.
    /// </summary>
    static Vector2? Anchor(string name) =>
        name switch
        {
            "tl" => new(0, 1),
            "t" => new(0.5f, 1),
            "tr" => new(1, 1),
            "l" => new(0, 0.5f),
            "c" => new(0.5f, 0.5f),
            "r" => new(1, 0.5f),
            "bl" => new(0, 0),
            "b" => new(0.5f, 0),
            "br" => new(1, 0),
            _ => null,
        };
}
