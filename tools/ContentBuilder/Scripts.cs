using System.Text.RegularExpressions;
using System.Xml.Linq;
using Scripting;

namespace ContentBuilder;

/// <summary>The Lua files of the content: they are packed as they are, but only when they compile.</summary>
public static partial class Scripts
{
    /// <summary>Copies the changed scripts. Nothing is copied unless all changed scripts compile.</summary>
    public static void CopyChanged(string from, string to)
    {
        string Copy(string file) => Path.Combine(to, Path.GetRelativePath(from, file));
        var changed = Files
            .Below(from)
            .Where(file => !File.Exists(Copy(file)) || !File.ReadAllBytes(file).SequenceEqual(File.ReadAllBytes(Copy(file))))
            .ToList();
        if (changed.Count > 0)
            Compile(changed.Where(file => file.EndsWith(".lua")));
        foreach (string file in changed)
            Files.Write(Copy(file), File.ReadAllBytes(file));
    }

    /// <summary>Finds scripts that templates name and that do not exist, and dialogs without their controller.</summary>
    public static IEnumerable<string> Missing(string content)
    {
        string folder = Path.Combine(content, "lua");
        bool Exists(string module) => File.Exists(Path.Combine(folder, module.EndsWith(".lua") ? module : module + ".lua"));
        string Controller(string dialog) => $"ctrl/{dialog}Ctrl";

        foreach (string file in Files.Below(content, "*.xml"))
        foreach (var script in Xml.Load(file).Descendants().Attributes("luaFile").Where(a => a.Value != "" && !a.Value.Contains('{')))
        {
            if (!Exists(script.Value))
                yield return script.Parent!.Fault($"there is no script {script.Value}").Message;
            else if (DialogOf(file, script) is { } dialog && !Exists(Controller(dialog)))
                yield return script.Parent!.Fault($"the dialog {dialog} has no script {Controller(dialog)}").Message;
        }
        foreach (string file in Files.Below(folder, "*.lua"))
        foreach (var (index, line) in Files.ReadLines(file).Index())
            if (Shown().Match(line.Split("--")[0]).Groups[1] is { Success: true, Value: var dialog } && !Exists(Controller(dialog)))
                yield return $"{file}({index + 1}): the dialog {dialog} has no script {Controller(dialog)}";
    }

    /// <summary>
    /// Finds controllers that do not make the global table that the client looks for, so that the dialog never opens.
    /// </summary>
    public static IEnumerable<string> MisnamedControllers(string content) =>
        from file in Files.Below(Path.Combine(content, "lua"), "*Ctrl.lua")
        where Path.GetRelativePath(content, file).Replace('\\', '/').StartsWith("lua/ctrl/")
        let name = Path.GetFileNameWithoutExtension(file)
        where !MayMakeGlobal(string.Join('\n', Files.ReadLines(file).Select(line => line.Split("--")[0])), name)
        select $"{file}(1): the client looks for the global table {name}, which this file does not make";

    /// <summary>
    /// Whether a script may make the global of that name. How is its own affair: <c>XCtrl = {}</c>, <c>module("XCtrl", package.seeall)</c>,
    /// a helper that gets the name. So the name anywhere will do, unless it is declared <c>local</c>: then it must be seen to leave the file.
    /// </summary>
    static bool MayMakeGlobal(string script, string name) =>
        Regex.IsMatch(script, $@"\blocal\s+{name}\b")
            ? Regex.IsMatch(script, $@"(?<!\blocal\s+){name}\s*=[^=]|[""']{name}[""']")
            : Regex.IsMatch(script, $@"\b{name}\b");

    /// <summary>
    /// Finds click handlers on a name of the script's own table that no template binds: the client ignores a handler on nil.
    /// </summary>
    /// <param name="bindings">The names that templates bind, by the script that gets them.</param>
    public static IEnumerable<string> ClicksOnNothing(string content, ILookup<string, string> bindings)
    {
        foreach (var bound in bindings)
        {
            string file = Path.Combine(content, "lua", Path.ChangeExtension(bound.Key, "lua"));
            if (!File.Exists(file))
                continue;
            string[] ownTable = ["this", "self", Path.GetFileNameWithoutExtension(file)];
            string[] lines = [.. Files.ReadLines(file).Select(line => line.Split("--")[0])];
            foreach (var (index, line) in lines.Index())
            foreach (Match click in Click().Matches(line).Where(click => ownTable.Contains(click.Groups["table"].Value)))
            {
                string name = click.Groups["name"].Value;
                bool setByScript = Array.Exists(lines, other => Regex.IsMatch(other, $@"\.{name}\s*=[^=]"));
                if (!bound.Contains(name) && !setByScript)
                    yield return $"{file}({index + 1}): no template of this script binds \"{name}\"";
            }
        }
    }

    static void Compile(IEnumerable<string> files)
    {
        // a process can have only one script host, so a running one is reused
        using var ownHost = LuaHost.Current == null ? new LuaHost() : null;
        foreach (string file in files)
            if (LuaHost.Current!.Run($"return select(2, loadfile([==[{file}]==]))") is [string fault, ..])
                throw new SourceException(file, fault);
    }

    /// <summary>
    /// Returns the dialog whose panel script the attribute names, or null. The dialog X/Y is the template Y of the bundle prefab/x/y, whose
    /// root has the script view/X/YPanel.
    /// </summary>
    static string? DialogOf(string file, XAttribute script)
    {
        if (PanelScript().Match(script.Value).Groups[1] is not { Success: true, Value: var dialog })
            return null;
        string template = $"prefab/{dialog}.vaskel/{Path.GetFileName(dialog)}.template.xml";
        bool onRoot = script.Parent?.Parent?.Parent?.Name == "template";
        return onRoot && file.Replace('\\', '/').EndsWith(template, StringComparison.OrdinalIgnoreCase) ? dialog : null;
    }

    [GeneratedRegex(@"^view/(.+)Panel$")]
    private static partial Regex PanelScript();

    [GeneratedRegex("""\bUI\.Show\("([\w/]+)"\s*[,)]""")]
    private static partial Regex Shown();

    [GeneratedRegex(@":Add(Click|Click2|SelfClick|Press|Hover|Exit)\(\s*(?<table>\w+)\.(?<name>\w+)")]
    private static partial Regex Click();
}
