/*
 * Generates the C# text that describes one class to the engine's registry: its authored fields,
 * its callable methods, a factory and a copy routine. The constructor walks the inheritance chain
 * and Collect gathers the marked members; Write then turns them into text. Read, Assign and Call
 * produce the single expressions. Where a member is not accessible from the assembly, they also
 * append an UnsafeAccessor declaration to a shared buffer, which Write emits last. That buffer and
 * its counter only grow, so an instance is meant for one Write.
 */
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;

namespace Engine.Generator;

/// <summary>Writes the source code of one class's registry entry.</summary>
internal sealed class ClassWriter
{
    readonly INamedTypeSymbol type;
    readonly IAssemblySymbol assembly;
    readonly Compilation compilation;
    /// <summary>
    /// Holds one entry per name, since a member of a derived class replaces its namesake from a
    /// base class.
    /// </summary>
    readonly List<ISymbol> members = [];
    readonly List<IMethodSymbol> methods = [];
    /// <summary>
    /// Callable methods with two or more parameters. They get no entry of their own and are
    /// attached to the shorter method of the same name.
    /// </summary>
    readonly List<IMethodSymbol> reportMethods = [];
    readonly StringBuilder accessors = new();
    int accessorCount;

    public ClassWriter(INamedTypeSymbol type, IAssemblySymbol assembly, Compilation compilation)
    {
        this.type = type;
        this.assembly = assembly;
        this.compilation = compilation;
        // The stack turns the walk round, so base classes are collected first and the most derived
        // declaration of a name wins.
        var chain = new Stack<INamedTypeSymbol>();
        for (var t = type; t != null && t.SpecialType != SpecialType.System_Object; t = t.BaseType)
            chain.Push(t);
        foreach (var t in chain)
            Collect(t);
    }

    /// <summary>
    /// Inherited members do not count: a class that merely derives from a marked one yields false.
    /// </summary>
    public bool HasOwnMarks => members.Concat(methods).Any(m => SymbolEqualityComparer.Default.Equals(m.ContainingType, type));
    /// <summary>
    /// Names the first method that cannot be written, or null when there is none. A two-parameter
    /// method needs a namesake with at most one parameter to hang on. Write relies on this check,
    /// because Callable supplies only two values, "v" and "w".
    /// </summary>
    public string? TooManyParameters =>
        reportMethods.FirstOrDefault(m => m.Parameters.Length > 2 || !methods.Any(o => o.Name == m.Name))?.ToDisplayString();

    /// <summary>
    /// Matches by name and namespace. GetAttributes returns just the marks on the symbol itself, so
    /// an override does not take over the mark of its base member.
    /// </summary>
    public static bool HasMark(ISymbol symbol, string name) =>
        symbol.GetAttributes().Any(a => a.AttributeClass?.Name == name + "Attribute" && IsEngine(a.AttributeClass));

    /// <summary>
    /// The search starts at the type itself, so a type with the given name counts as inheriting
    /// from it.
    /// </summary>
    public static bool Inherits(ITypeSymbol? type, string name)
    {
        for (; type != null; type = type.BaseType)
            if (type.Name == name && IsEngine(type))
                return true;
        return false;
    }

    /// <summary>
    /// Builds the name in reflection's form, with "+" before a nested type and a backtick with the
    /// arity for generics, such as Game.Outer+Inner or Game.Box`1.
    /// </summary>
    public static string MetadataName(INamedTypeSymbol type)
    {
        if (type.ContainingType != null)
            return MetadataName(type.ContainingType) + "+" + type.MetadataName;
        return type.ContainingNamespace.IsGlobalNamespace
            ? type.MetadataName
            : type.ContainingNamespace.ToDisplayString() + "." + type.MetadataName;
    }

    public string Write()
    {
        string name = Full(type);
        var fields = new StringBuilder();
        var copy = new StringBuilder();
        foreach (var member in members)
        {
            var of = TypeOf(member);
            // Such members cannot be assigned from generated code, so their setter throws and
            // CopyLine treats them separately.
            bool readOnly =
                member
                is IPropertySymbol { SetMethod: null }
                    or IPropertySymbol { SetMethod.IsInitOnly: true }
                    or IFieldSymbol { IsReadOnly: true };
            string get = Read(member, "o");
            string set = readOnly
                ? $"static (o, v) => throw new System.InvalidOperationException(\"{member.Name} is filled in place\")"
                : $"static (o, v) => {Assign(member, "o", $"({Full(of)})v")}";
            // Writable float members get an extra setter that assigns the value without a cast
            // from object, which spares unboxing.
            string setFloat =
                readOnly || of.SpecialType != SpecialType.System_Single
                    ? ""
                    : $" {{ SetFloat = static (o, v) => {Assign(member, "o", "v")} }}";
            fields.Append(
                $"            [\"{member.Name}\"] = new(\"{member.Name}\", typeof({Full(of)}), static o => {get}, {set}){setFloat},\n"
            );
            if (CopyLine(member, of, readOnly) is { } line)
                copy.Append("        ").Append(line).Append(";\n");
        }

        var calls = new StringBuilder();
        foreach (var method in methods)
            calls.Append("            ").Append(Callable(method)).Append(",\n");

        // A class without an accessible parameterless constructor gets null as its factory. That
        // includes an abstract class with only the implicit constructor, which is protected.
        string create =
            type.IsValueType || type.InstanceConstructors.Any(c => c.Parameters.Length == 0 && Reachable(c))
                ? $"static () => new {name}()"
                : "null";
        // The accessors are complete only now, after the loops above have made every expression.
        // The text has no enclosing class, so the caller must supply one, along with imports for
        // the unqualified names such as Unsafe and UnsafeAccessor.
        return $$"""
                public static AuthoredClass Describe() => new("{{type.Name}}", typeof({{name}}), {{create}},
                    new Dictionary<string, AuthoredField>
                    {
            {{fields}}        },
                    new Dictionary<string, CallableMethod>
                    {
            {{calls}}        }) { Copy = Copy };

                static void Copy(object a, object b, CopyMap map)
                {
            {{copy}}    }
            {{accessors}}
            """;
    }

    void Collect(INamedTypeSymbol from)
    {
        // The class-wide mark covers only fields declared in this very class, not those of its
        // base or derived classes.
        bool all = HasMark(from, "Authored");
        foreach (var member in from.GetMembers())
        {
            // Implicit declarations include the backing fields of automatic properties, which
            // would otherwise stand beside the property.
            if (member.IsStatic || member.IsImplicitlyDeclared || member is INamedTypeSymbol)
                continue;
            if (member is IMethodSymbol method)
            {
                if (!HasMark(method, "Callable"))
                    continue;
                var list = method.Parameters.Length > 1 ? reportMethods : methods;
                // Overloads in the same list also share a name, so of Hit() and Hit(int) in one
                // class the later declaration stays.
                list.RemoveAll(m => m.Name == method.Name);
                list.Add(method);
            }
            else if (HasMark(member, "Authored") || (all && IsFillablePublicField(member)))
            {
                members.RemoveAll(m => m.Name == member.Name);
                members.Add(member);
            }
        }
    }

    static bool IsFillablePublicField(ISymbol member) =>
        member is IFieldSymbol { DeclaredAccessibility: Accessibility.Public, IsConst: false } field && IsFillable(field.Type);

    /// <summary>
    /// Signals come first so that read-only ones still get their wires. A read-only list is emptied
    /// and refilled, since whatever the target already holds would otherwise remain. Other
    /// read-only members yield null and are left out of the copy.
    /// </summary>
    string? CopyLine(ISymbol member, ITypeSymbol of, bool readOnly)
    {
        string from = Read(member, "a");
        string to = Read(member, "b");
        if (Inherits(of, "SignalBase"))
            return $"map.Wires({from}, {to})";
        if (readOnly)
            return of.Name == "List" ? $"{to}.Clear(); {to}.AddRange(map.Get({from}))" : null;
        // Plain values are assigned as they are, so both copies share the same asset. Other values
        // pass through the map.
        return Assign(member, "b", IsPlain(of) ? from : $"map.Get({from})");
    }

    /// <summary>Whether a template can fill a member of this type. Maps, delegates and the like are a class's own business.</summary>
    static bool IsFillable(ITypeSymbol of) =>
        of switch
        {
            IArrayTypeSymbol array => IsFillable(array.ElementType),
            INamedTypeSymbol { Name: "List" } list => IsFillable(list.TypeArguments[0]),
            _ => IsPlain(of)
                || Inherits(of, "EngineObject")
                || Inherits(of, "SignalBase")
                || (of.Name == "Curve" && IsEngine(of))
                || HasMark(of, "Authored"),
        };

    /// <summary>Whether values of this type mean the same in every copy: numbers, texts, small structs and assets.</summary>
    static bool IsPlain(ITypeSymbol of) =>
        of.IsUnmanagedType || of.SpecialType == SpecialType.System_String || (Inherits(of, "EngineObject") && !MayBePartOfTemplate(of));

    /// <summary>
    /// EngineObject itself counts because a member declared with that type can hold a GameObject or
    /// a component.
    /// </summary>
    static bool MayBePartOfTemplate(ITypeSymbol of) =>
        of.Name == "EngineObject" || of.Name == "GameObject" || Inherits(of, "Component") || Inherits(of, "Transform");

    /// <summary>
    /// For a void Hit(int) on Game.Foo this gives ["Hit"] = new("Hit", typeof(int), static (o, v)
    /// =&gt; { ((global::Game.Foo)o).@Hit((int)v); return null; }).
    /// </summary>
    string Callable(IMethodSymbol method)
    {
        string kind = method.Parameters.Length == 0 ? "null" : $"typeof({Full(method.Parameters[0].Type)})";
        string report = reportMethods.FirstOrDefault(m => m.Name == method.Name) is { } other
            ? $" {{ WithReport = new(typeof({Full(other.Parameters[0].Type)}), typeof({Full(other.Parameters[1].Type)}), static (o, v, w) => {Call(other, "v", "w")}) }}"
            : "";
        return $"[\"{method.Name}\"] = new(\"{method.Name}\", {kind}, static (o, v) => {Call(method, "v")}){report}";
    }

    /// <summary>
    /// Each parameter takes the value name at its own index, so values must be at least as long as
    /// the parameter list.
    /// </summary>
    string Call(IMethodSymbol method, params string[] values)
    {
        string arguments = string.Join(", ", method.Parameters.Select((p, i) => $"({Full(p.Type)}){values[i]}"));
        string call = Reachable(method)
            ? $"(({Full(type)})o).@{method.Name}({arguments})"
            : $"{Accessor(method, Full(method.ReturnType), method.Parameters.Select(p => Full(p.Type)))}(({Full(method.ContainingType)})o{(arguments == "" ? "" : ", " + arguments)})";
        // The lambda must return something, so a void call is wrapped in a block that returns
        // null.
        return method.ReturnsVoid ? $"{{ {call}; return null; }}" : call;
    }

    /// <summary>
    /// For a property the getter's accessibility decides, as it can be narrower than the property's
    /// own. A marked property therefore needs a getter.
    /// </summary>
    string Read(ISymbol member, string target)
    {
        if (member is IFieldSymbol ? Reachable(member) : Reachable(((IPropertySymbol)member).GetMethod!))
            return $"{Cast(member, target)}.@{member.Name}";
        return member is IFieldSymbol field
            ? $"{FieldAccessor(field)}({Cast(member, target)})"
            : $"{Accessor(((IPropertySymbol)member).GetMethod!, Full(TypeOf(member)), [])}({Cast(member, target)})";
    }

    /// <summary>
    /// Callers rule out read-only members first, so a property has a setter here. A field accessor
    /// returns a reference, which is why its call can stand left of the equals sign.
    /// </summary>
    string Assign(ISymbol member, string target, string value)
    {
        if (member is IFieldSymbol field)
            return Reachable(member)
                ? $"{Cast(member, target)}.@{member.Name} = {value}"
                : $"{FieldAccessor(field)}({Cast(member, target)}) = {value}";
        var setter = ((IPropertySymbol)member).SetMethod!;
        return Reachable(setter)
            ? $"{Cast(member, target)}.@{member.Name} = {value}"
            : $"{Accessor(setter, "void", [Full(TypeOf(member))])}({Cast(member, target)}, {value})";
    }

    /// <summary>
    /// Unbox yields a reference into the boxed struct, so writes reach the box itself; a plain cast
    /// would produce a copy. Inaccessible members are cast to their declaring class, because
    /// UnsafeAccessor does not search base types.
    /// </summary>
    string Cast(ISymbol member, string target) =>
        type.IsValueType
            ? $"Unsafe.Unbox<{Full(type)}>({target})"
            : $"(({Full(Reachable(member) ? type : member.ContainingType)}){target})";

    /// <summary>
    /// Appends a declaration and returns its name for the caller's expression. A private int hp in
    /// Game.Foo may become static extern ref int F0(global::Game.Foo o).
    /// </summary>
    string FieldAccessor(IFieldSymbol field)
    {
        string name = $"F{accessorCount++}";
        accessors.Append(
            $"    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = \"{field.Name}\")] static extern ref {Full(field.Type)} {name}({Full(field.ContainingType)} o);\n"
        );
        return name;
    }

    /// <summary>
    /// Shares its counter with FieldAccessor, so numbers never repeat. Property accessors arrive
    /// under their metadata names, such as get_Level.
    /// </summary>
    string Accessor(IMethodSymbol method, string returns, IEnumerable<string> arguments)
    {
        string name = $"M{accessorCount++}";
        string list = string.Concat(arguments.Select((a, i) => $", {a} a{i}"));
        accessors.Append(
            $"    [UnsafeAccessor(UnsafeAccessorKind.Method, Name = \"{method.Name}\")] static extern {returns} {name}({Full(method.ContainingType)} o{list});\n"
        );
        return name;
    }

    /// <summary>
    /// Judged from the assembly as a whole and not from inside a type, so its internal members pass
    /// while private ones do not.
    /// </summary>
    bool Reachable(ISymbol symbol) => compilation.IsSymbolAccessibleWithin(symbol, assembly);

    static ITypeSymbol TypeOf(ISymbol member) => member is IFieldSymbol f ? f.Type : ((IPropertySymbol)member).Type;

    static string Full(ITypeSymbol t) => t.ToDisplayString(SymbolDisplayFormat.FullyQualifiedFormat);

    /// <summary>
    /// Only the top-level namespace Engine matches; a nested one such as Engine.Generator does not.
    /// </summary>
    static bool IsEngine(ISymbol symbol) => symbol.ContainingNamespace is { Name: "Engine", ContainingNamespace.IsGlobalNamespace: true };
}
