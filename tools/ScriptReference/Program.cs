using System.Reflection;
using System.Text;
using Engine;
using Scripting;

// Writes docs/script-classes.md: all classes that scripts know, as the running host offers them.
string file = args.Length > 0 ? args[0] : "docs/script-classes.md";
World.Reset();
LuaHost host = new GameObject("gameroot").AddComponent<LuaManager>().luaState!;
var names = host.Classes.GroupBy(c => c.Type).ToDictionary(g => g.Key, g => g.First().Name);

var page = new StringBuilder(
    """
    # Classes for scripts

    Written by `dotnet run --project tools/ScriptReference`; do not edit. How to use them: [scripting.md](scripting.md).
    `.f()` belongs to the class, `:f()` to an object, `name` is a field, `name*` a field that cannot be set. Parameters in brackets may be left out.


    """
);
foreach (
    var forms in host
        .Classes.Where(c => c.Type.Assembly != typeof(object).Assembly)
        .GroupBy(c => c.Name)
        .OrderBy(g => g.Key, StringComparer.OrdinalIgnoreCase)
)
{
    var members = forms.SelectMany(c => Members(c.Type)).Distinct().ToList();
    string inherits = forms.First().Type.BaseType is { } b && Known(b) is { } known ? $" : {known}" : "";
    if (members.Count > 0)
        page.Append($"**{forms.Key}**{inherits}  \n{string.Join(" · ", members)}\n\n");
    else if (inherits != "")
        page.Append($"**{forms.Key}**{inherits}\n\n");
}
File.WriteAllText(file, page.ToString().TrimEnd() + "\n");
Console.WriteLine($"{host.Classes.Count()} classes in {file}");

string? Known(Type? type)
{
    for (; type != null; type = type.BaseType)
        if (names.TryGetValue(type, out string? name))
            return name;
    return null;
}

IEnumerable<string> Members(Type type)
{
    var members = host.OpenMembers(type).ToList();
    if (type.IsSubclassOf(typeof(Delegate)))
        return ["`.New(f)`"];
    if (type.IsEnum)
        return members.Select(m => $"`.{m.Name}`");
    var made = members.OfType<ConstructorInfo>().Select(c => $"`.New({Parameters(c)})`");
    return made.Concat(members.Select(Describe).OfType<string>().Distinct().Order(StringComparer.OrdinalIgnoreCase));
}

string? Describe(MemberInfo member)
{
    string name = LuaHost.ScriptName(member);
    return member switch
    {
        MethodInfo f => $"`{(f.IsStatic ? "." : ":")}{name}({Parameters(f)})`{Result(f)}",
        PropertyInfo p when p.GetIndexParameters().Length > 0 => "`[key]`",
        PropertyInfo p => Field(name, (p.GetMethod ?? p.SetMethod)!.IsStatic, p.SetMethod is { IsPublic: true }),
        FieldInfo f => Field(name, f.IsStatic, f is { IsInitOnly: false, IsLiteral: false }),
        EventInfo => $"`:add_{name}(f)` `:remove_{name}(f)`",
        _ => null,
    };
}

static string Field(string name, bool isStatic, bool canSet) => $"`{(isStatic ? "." : "")}{name}`{(canSet ? "" : "*")}";

static string Parameters(MethodBase m) =>
    string.Join(
        ", ",
        m.GetParameters()
            .Where(p => !p.IsOut)
            .Select(p =>
                p.IsOptional ? $"[{p.Name}]"
                : p.IsDefined(typeof(ParamArrayAttribute)) ? "..."
                : p.Name
            )
    );

string Result(MethodInfo m)
{
    var results = m.GetParameters().Where(p => p.IsOut).Select(p => p.Name!).ToList();
    if (m.ReturnType != typeof(void))
        results.Insert(0, Word(m.ReturnType));
    return results.Count == 0 ? "" : " → " + string.Join(", ", results);
}

string Word(Type type)
{
    if (type == typeof(string) || type == typeof(byte[]) || type == typeof(LuaByteBufferRef))
        return "text";
    if (type == typeof(bool))
        return "boolean";
    if (type.IsPrimitive || type.IsEnum)
        return "number";
    return type.IsArray ? "table" : Known(type) ?? type.Name.Split('`')[0];
}
