/*
 * Builds an AnimatorController from the parsed XML of an animator. Build gathers the clips first
 * and then walks the root's children in document order, handing the controller down to the readers
 * of layers, states and ways. That order matters: a state finds its clip among those already
 * gathered, and a condition must name a parameter already read, so parameters have to stand above
 * the layers that use them. Mistakes are reported through SourceFile.Fault with a line, and the
 * piece in question is then left out or gets a fallback.
 */
namespace Engine;

/// <summary>
/// Reads the graph of an animator: parameters, and layers of states with the transitions between them. Clips come from the motion file of
/// the same name in the bundle, or the one that "motions" names.
/// </summary>
internal static class AnimatorFile
{
    public static AnimatorController Build(SourceFile file, XmlNode root, string name, AssetStore store)
    {
        var made = new AnimatorController();
        // The default has an empty bundle name, which AssetStore.Target takes as this bundle: an
        // animator "hero" looks for "@:hero", where the colon stands at index 1.
        string motions = root["motions"] ?? "@:" + name;
        if (store.Refer(motions, typeof(MotionAsset)) is MotionAsset found)
            made.Clips.AddRange(found.Clips);
        foreach (var node in root.Children)
            if (node.Name == "parameter")
                ReadParameter(made, file, node);
            else if (node.Name == "layer")
                made.Layers.Add(ReadLayer(made, file, node));
            else
                file.Fault(node.Line, $"{node.Name} has no meaning in an animator");
        return made;
    }

    static void ReadParameter(AnimatorController made, SourceFile file, XmlNode node)
    {
        // The kind is matched without regard to case. The default is read as a number whatever the
        // kind, and is 0 when absent.
        if (node["name"] is { } name && Enum.TryParse<ParameterKind>(node["kind"], true, out var kind))
            made.Parameters.Add(new(name, kind, Number(node, "default", 0, file)));
        else
            file.Fault(node.Line, "a parameter wants a name and a kind: int, float, bool or trigger");
    }

    static AnimatorLayer ReadLayer(AnimatorController made, SourceFile file, XmlNode node)
    {
        var layer = new AnimatorLayer { Name = node["name"] ?? "Base Layer" };
        foreach (var child in node.Children)
            if (child.Name == "any")
                AddWay(layer.FromAny, made, file, child);
            else if (child.Name == "state")
                layer.States.Add(ReadState(made, file, child));
            else
                file.Fault(child.Line, $"{child.Name} has no meaning in a layer");
        // This has to wait until the states are read, because the first one in the file is the
        // fallback. A layer without states and without "start" gets "", which the check below
        // reports.
        layer.Start = node["start"] ?? layer.States.FirstOrDefault()?.Name ?? "";
        // Targets are checked only once all states of the layer are known, so a way may lead to a
        // state further down. The fault carries the layer's line, and the way stays in the list.
        foreach (
            var (way, from) in layer
                .States.SelectMany(s => s.Transitions.Select(t => (t, s.Name)))
                .Concat(layer.FromAny.Select(t => (t, "any")))
        )
            if (!layer.States.Exists(s => s.Name == way.To))
                file.Fault(node.Line, $"{from} leads to {way.To}, which is no state");
        if (!layer.States.Exists(s => s.Name == layer.Start))
            file.Fault(node.Line, $"layer {layer.Name} starts with {layer.Start}, which is no state");
        return layer;
    }

    static AnimatorState ReadState(AnimatorController made, SourceFile file, XmlNode node)
    {
        string name = node["name"] ?? "";
        // A state without "clip" plays the clip that has its own name. An explicit clip="" means
        // no clip and is not reported.
        string clip = node["clip"] ?? name;
        var state = new AnimatorState
        {
            Name = name,
            Speed = Number(node, "speed", 1, file),
            Clip = made.Clips.Find(c => c.Name == clip),
        };
        if (state.Clip is null && clip != "")
            file.Fault(node.Line, $"state {name}: there is no clip {clip}");
        // Only the names are stored here; nothing checks that such behaviours exist.
        state.Behaviours.AddRange((node["behaviours"] ?? "").Split(' ', StringSplitOptions.RemoveEmptyEntries));
        foreach (var child in node.Children)
            if (child.Name == "way")
                AddWay(state.Transitions, made, file, child);
            else
                file.Fault(child.Line, $"{child.Name} has no meaning in a state");
        return state;
    }

    /// <summary>Reads a transition: <c>&lt;way to="walk" when="walk, skill = 0" exit="0.9" blend="0.1"/&gt;</c></summary>
    static void AddWay(List<AnimatorTransition> ways, AnimatorController made, SourceFile file, XmlNode node)
    {
        var way = new AnimatorTransition
        {
            To = node["to"] ?? "",
            ExitTime = Number(node, "exit", -1, file),
            Duration = Number(node, "blend", 0.1f, file),
        };
        // Each part between commas is one condition: "walk, skill = 0" gives "walk" and "skill =
        // 0". A way without "when" gets no conditions and is still added.
        foreach (string text in (node["when"] ?? "").Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
            if (ReadCondition(text) is { } condition && made.Parameters.Exists(p => p.Name == condition.Parameter))
                way.Conditions.Add(condition);
            else
            {
                // without the condition the transition would always be taken
                file.Fault(node.Line, $"\"{text}\" is no condition on a parameter, the way to {way.To} is left out");
                return;
            }
        ways.Add(way);
    }

    static AnimatorCondition? ReadCondition(string text)
    {
        // One word tests a flag, three words compare a number. The sign needs spaces around it:
        // "skill=0" is a single word, becomes a flag of that name, and AddWay rejects it unless a
        // parameter is called so.
        string[] words = text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // Empty words were removed by the split, so flag[0] exists. "!walk" becomes IsFalse on
        // "walk".
        if (words is [var flag])
            return flag[0] == '!' ? new(flag[1..], ConditionKind.IsFalse) : new(flag, ConditionKind.IsTrue);
        if (words is not [var name, var sign, var value] || ValueReader.Numbers(value, 1) is not [var number])
            return null;
        ConditionKind? kind = sign switch
        {
            "=" => ConditionKind.Equal,
            "!=" => ConditionKind.NotEqual,
            ">" => ConditionKind.Greater,
            "<" => ConditionKind.Less,
            _ => null,
        };
        return kind == null ? null : new(name, kind.Value, number);
    }

    /// <summary>
    /// A missing attribute gives the fallback silently; one that is not exactly one number gives it
    /// too, but with a fault.
    /// </summary>
    static float Number(XmlNode node, string name, float fallback, SourceFile file)
    {
        if (node[name] is not { } text)
            return fallback;
        if (ValueReader.Numbers(text, 1) is [var number])
            return number;
        file.Fault(node.Line, $"{name}=\"{text}\" is no number");
        return fallback;
    }
}
