using System.Collections;
using System.Reflection;
using Engine;
using Scripting;
using Xunit;

namespace Client.Tests.Script;

/// <summary>
/// Checks all classes that are open to scripts: a member is of no use if a script cannot make its arguments or read its result.
/// </summary>
public class ScriptSurfaceTests : ScriptTest
{
    /// <summary>Classes that no member returns: scripts get them as arguments of the host's calls and events.</summary>
    static readonly Type[] handedOver = [typeof(IEnumerator)];

    static readonly Type[] plain =
    [
        typeof(void),
        typeof(object),
        typeof(string),
        typeof(Type),
        typeof(LuaTableRef),
        typeof(LuaFunctionRef),
        typeof(LuaByteBufferRef),
    ];

    /// <summary>One type in the signature of a member; <paramref name="FromScript"/> when the script has to supply the value.</summary>
    sealed record Crossing(string Member, Type Type, bool FromScript);

    LuaHost Host => lua.luaState!;

    [Fact]
    public void EveryTypeInAnOpenMemberIsOpenToo()
    {
        var open = Host.Classes.Select(c => c.Type).ToHashSet();
        // scripts never use an IEnumerator: they only pass it on to StartTask
        open.Add(typeof(IEnumerator));
        var closed = Crossings().Where(c => !open.Contains(c.Type) && !c.Type.IsDefined(typeof(LuaHandleAttribute), false));
        AssertNone(closed, "Open these types ([LuaVisible], LuaImport), mark them [LuaHandle], or mark the members [LuaHidden]:");
    }

    [Fact]
    public void ScriptsCanMakeOrGetEveryArgument()
    {
        var crossings = Crossings();
        var made = Host.Classes.Select(c => c.Type).Where(t => Host.OpenMembers(t).Any(m => m is ConstructorInfo));
        var sources = crossings.Where(c => !c.FromScript).Select(c => c.Type).Concat(made).Concat(handedOver).ToHashSet();
        // scripts can get any engine object: they find components and load assets by class
        sources.UnionWith(Host.Classes.Select(c => c.Type).Where(t => t.IsAssignableTo(typeof(EngineObject))));

        bool CanGet(Type wanted) => wanted.IsEnum || sources.Any(s => s.IsAssignableTo(wanted) || wanted.IsAssignableTo(s));
        AssertNone(
            crossings.Where(c => c.FromScript && !CanGet(c.Type)),
            $"No open constructor makes these types and no open member returns them (if a call hands one over, list it in {nameof(handedOver)}):"
        );
    }

    static void AssertNone(IEnumerable<Crossing> faults, string advice)
    {
        var lines = faults.GroupBy(c => c.Type, c => c.Member).Select(g => $"{g.Key}: {string.Join(", ", g.Distinct())}").ToList();
        Assert.True(lines.Count == 0, string.Join('\n', [advice, .. lines]));
    }

    List<Crossing> Crossings() =>
        [
            .. from known in Host.Classes
            where known.Type.Assembly != typeof(object).Assembly
            from member in Host.OpenMembers(known.Type)
            from part in Signature(member)
            from crossing in Unwrap(new($"{known.Name}.{member.Name}", part.Type, part.FromScript))
            select crossing,
        ];

    /// <summary>
    /// Returns the types in a member's signature. Fields count as results: a script that sets one can take the value from there.
    /// </summary>
    static IEnumerable<(Type Type, bool FromScript)> Signature(MemberInfo member) =>
        member switch
        {
            MethodInfo m => [.. Parameters(m), (m.ReturnType, false)],
            ConstructorInfo c => Parameters(c),
            PropertyInfo p => [(p.PropertyType, p.GetMethod is not { IsPublic: true })],
            FieldInfo f => [(f.FieldType, false)],
            EventInfo e => [(e.EventHandlerType!, true)],
            _ => [],
        };

    static IEnumerable<(Type, bool)> Parameters(MethodBase form) => form.GetParameters().Select(p => (p.ParameterType, !p.IsOut));

    /// <summary>
    /// Returns the classes, structs and enumerations inside arrays, collections and callbacks; nothing for the types that are native to
    /// scripts.
    /// </summary>
    IEnumerable<Crossing> Unwrap(Crossing crossing)
    {
        var type = crossing.Type;
        if (type.IsPrimitive || plain.Contains(type) || Host.ReadsTableAs(type))
            return [];
        if ((type.GetElementType() ?? Nullable.GetUnderlyingType(type)) is { } inner)
            return Unwrap(crossing with { Type = inner });
        if (LuaHost.CollectionFor(type) != null)
            return type.GenericTypeArguments.SelectMany(element => Unwrap(crossing with { Type = element }));
        // a script's function gets the parameters and supplies the result
        if (type.IsSubclassOf(typeof(MulticastDelegate)))
            return Signature(type.GetMethod("Invoke")!).SelectMany(part => Unwrap(new(crossing.Member, part.Type, !part.FromScript)));
        return [crossing];
    }
}
