/*
 * Turns the attributes and child elements of an XML node into field values, nested records, lists
 * and event connections on an object that exists already. Fill sorts the node's content by field,
 * then hands attributes to SetText and field elements to SetContent, and both store through Set.
 * Value converts a single text and passes object references to the refer delegate, so their
 * targets must be findable when Fill runs. Records nest because SetContent calls Record, which
 * calls Fill on the new object. A fault is logged with its line, and reading goes on with the next
 * part.
 */
namespace Engine;

/// <summary>
/// Fills the authored fields of components and records. A field that the file omits keeps the value that the constructor gave; an unknown
/// field or an unfit value costs a log line. Fields are set in the order in which the class declares them, whatever the file's order.
/// </summary>
internal sealed class RecordReader(SourceFile file, RecordReader.Refer refer)
{
    /// <summary>
    /// Looks up a reference for a value of the type. Callers allow for null without a fault: Value
    /// then logs nothing, while Wire has a text of its own.
    /// </summary>
    public delegate EngineObject? Refer(string reference, Type type, out string? fault);

    public void Fill(object target, AuthoredClass type, XmlNode node, string? skip = null)
    {
        // Content is collected by field first, so that the loop over type.Fields can apply it in
        // declaration order. Of two elements for the same field the later one wins.
        var texts = new Dictionary<AuthoredField, string>(ReferenceEqualityComparer.Instance);
        var nodes = new Dictionary<AuthoredField, XmlNode>(ReferenceEqualityComparer.Instance);
        foreach (var (name, value) in node.Attributes)
            if (name != skip && Find(type, name, node) is { } field)
                texts[field] = value;
        // Calls are wired at once, before the fields below are set, so the event must already hold
        // its signal from construction.
        foreach (var child in node.Children)
            if (child.Name == "call")
                Wire(target, type, child);
            else if (child.Name != "field" || child["name"] is not { } name)
                Fault(child, $"{child.Name} has no meaning in {type.Name}");
            else if (Find(type, name, child) is { } field)
                nodes[field] = child;
        if (texts.Count + nodes.Count == 0)
            return;
        foreach (var field in type.Fields.Values)
        {
            if (texts.TryGetValue(field, out string? text))
                SetText(target, field, text, node);
            // A field given both as attribute and as element gets the element last, which
            // overrides the text if it can be read.
            if (nodes.TryGetValue(field, out var content))
                SetContent(target, field, content);
        }
    }

    void Fault(XmlNode at, string text) => file.Fault(at.Line, text);

    AuthoredField? Find(AuthoredClass type, string name, XmlNode node)
    {
        var field = type.FindField(name);
        if (field == null)
            Fault(node, $"{type.Name} has no field {name}");
        return field;
    }

    void SetText(object target, AuthoredField field, string text, XmlNode node)
    {
        // Null means a faulty text or an empty reference; either way the field stays as it was.
        if (Value(field.Type, text, node, field.Name) is { } value)
            Set(target, field, value, node);
    }

    void Set(object target, AuthoredField field, object value, XmlNode node)
    {
        // A setter that throws costs this one field, not the rest of the file.
        try
        {
            field.Set(target, value);
        }
        catch (Exception e)
        {
            Fault(node, $"{field.Name} cannot be set: {e.Message}");
        }
    }

    object? Value(Type type, string text, XmlNode node, string what)
    {
        if (type == typeof(Shader) && !text.StartsWith('@'))
            return Shader.Find(text);
        // An interface is treated as a reference too, because a text can only name an object that
        // implements it.
        if (typeof(EngineObject).IsAssignableFrom(type) || type.IsInterface)
        {
            if (text == "")
                return null;
            var found = refer(text, type, out string? fault);
            if (fault != null)
                Fault(node, $"{what}: {fault}");
            return found;
        }
        // a curve may be an asset of its own
        if (type == typeof(Curve) && text.StartsWith('@'))
            return (Value(typeof(CurveData), text, node, what) as CurveData)?.cure;
        if (ValueReader.TryRead(type, text, out var value))
            return value;
        Fault(node, $"{what}=\"{text}\" is no {type.Name}");
        return null;
    }

    /// <summary>Sets a field from child elements: a list with an item element for each value, or a nested record.</summary>
    void SetContent(object target, AuthoredField field, XmlNode node)
    {
        var type = field.Type;
        // The element type, such as int for an int array or a List of int. Null means that the
        // node is read as one nested record.
        var of =
            type.IsArray ? type.GetElementType()
            : type.IsGenericType && typeof(IList).IsAssignableFrom(type) ? type.GenericTypeArguments[0]
            : null;
        if (of == null)
        {
            // Here the name attribute tells which field of the owner is meant, so the record must
            // not take it for its own. List items carry no such attribute and skip nothing.
            if (Record(type, node, "name") is { } record)
                Set(target, field, record, node);
            return;
        }
        var items = new List<object?>(node.Children.Count);
        // An unreadable item still adds null and keeps its place: the values 1, x, 3 for a list of
        // int end as 1, 0, 3. An element of another name takes no place.
        foreach (var item in node.Children)
            if (item.Name != "item")
                Fault(item, $"{field.Name} is a list of items, not of {item.Name}");
            else
                items.Add(item["v"] is { } text ? Value(of, text, item, field.Name) : Record(of, item, null));
        if (type.IsArray)
            Set(target, field, ToArray(items, of), node);
        else if ((field.Get(target) ?? Activator.CreateInstance(type)) is IList list)
        {
            // The list that the target already holds is reused and emptied, so the file's items
            // replace its defaults instead of following them.
            list.Clear();
            foreach (object? item in items)
                list.Add(item ?? Nothing(of));
            // Only a list that the target does not hold yet has to be stored.
            if (!ReferenceEquals(field.Get(target), list))
                Set(target, field, list, node);
        }
    }

    /// <summary>
    /// Makes a new record, so fields that the element omits get the constructor's values, not those
    /// of a record held before. Components and types without a Create are refused.
    /// </summary>
    object? Record(Type type, XmlNode node, string? skip)
    {
        if (ComponentRegistry.Find(type) is { Create: { } create } known && !typeof(Component).IsAssignableFrom(type))
        {
            object record = create();
            Fill(record, known, node, skip);
            return record;
        }
        Fault(node, $"a {type.Name} wants a value v");
        return null;
    }

    static Array ToArray(List<object?> items, Type of)
    {
        var array = Array.CreateInstance(of, items.Count);
        // Skipped slots keep the element type's default from CreateInstance.
        for (int i = 0; i < items.Count; i++)
            if (items[i] != null)
                array.SetValue(items[i], i);
        return array;
    }

    /// <summary>
    /// A List of a value type refuses null, so an unread item becomes the type's default.
    /// </summary>
    static object? Nothing(Type of) => of.IsValueType ? Activator.CreateInstance(of) : null;

    /// <summary>Connects an event of a control with a callable method, with at most one fixed argument.</summary>
    void Wire(object target, AuthoredClass type, XmlNode node)
    {
        if (type.FindField(node["event"] ?? "")?.Get(target) is not SignalBase signal)
        {
            Fault(node, $"{type.Name} has no event {node["event"]}");
            return;
        }
        // A missing target becomes a reference with an empty id, which lets refer word the fault.
        var receiver = refer(node["target"] ?? "#", typeof(Component), out string? fault);
        string method = node["method"] ?? "";
        if (receiver is null)
            Fault(node, fault ?? "the target is missing");
        else if (ComponentRegistry.Find(receiver.GetType())?.Methods.GetValueOrDefault(method) is not { } call)
            Fault(node, $"{receiver.GetType().Name} has no callable method {method}");
        else if (Argument(node, out var argument, out bool isFixed))
        {
            if (isFixed && call.ArgumentType == null)
                Fault(node, $"{method} takes no argument");
            else
                signal.Wire(receiver, method, isFixed, argument);
        }
    }

    /// <summary>
    /// Reads the fixed argument from an attribute named after its kind: int="3" gives 3 and sets
    /// isFixed. Without one the result is still true, with isFixed false; a false result keeps the
    /// call from being wired.
    /// </summary>
    bool Argument(XmlNode node, out object? argument, out bool isFixed)
    {
        argument = null;
        isFixed = false;
        foreach (var (kind, text) in node.Attributes)
        {
            var type = kind switch
            {
                "text" => typeof(string),
                "bool" => typeof(bool),
                "int" => typeof(int),
                "float" => typeof(float),
                "object" => typeof(EngineObject),
                _ => null,
            };
            if (type == null)
            {
                // An unknown attribute is logged but does not stop the call from being wired.
                if (kind is not ("event" or "target" or "method"))
                    Fault(node, $"a call has no {kind}");
                continue;
            }
            if (isFixed)
            {
                Fault(node, "a call has one fixed argument at most");
                return false;
            }
            isFixed = true;
            if ((argument = Value(type, text, node, kind)) == null)
                return false;
        }
        return true;
    }
}
