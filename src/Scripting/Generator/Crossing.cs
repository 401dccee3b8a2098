/*
 * Judges type symbols for the generator and writes the C# text that converts arguments. Marks on
 * symbols and import attributes on their assembly decide visibility and script names. Problem
 * walks through a type, its elements, type arguments and delegate signatures, and returns the
 * first reason against it or null. Read then builds the expression for a parameter, with a lambda
 * around the script function if the type is a delegate.
 */
using System.Linq;
using System.Runtime.CompilerServices;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Scripting.Generator;

/// <summary>Which types may cross between host and scripts, and how the generated code converts them.</summary>
static class Crossing
{
    /// <summary>
    /// Writes names with global:: in front, so that a namespace or class near the generated code
    /// cannot capture them.
    /// </summary>
    public static readonly SymbolDisplayFormat Full = SymbolDisplayFormat.FullyQualifiedFormat;

    public static string Quote(string text) => SymbolDisplay.FormatLiteral(text, true);

    /// <summary>
    /// Compares the attribute's simple name only, not its namespace. Attributes inherited from a
    /// base class are not among those searched.
    /// </summary>
    public static AttributeData? Mark(ISymbol symbol, string name) =>
        symbol.GetAttributes().FirstOrDefault(a => a.AttributeClass?.Name == name);

    public static bool IsHidden(ISymbol symbol) => Mark(symbol, "LuaHiddenAttribute") != null;

    public static bool IsVisible(ISymbol symbol) =>
        Mark(symbol, "LuaVisibleAttribute") != null || (symbol is INamedTypeSymbol type && ImportOf(type) != null);

    /// <summary>Returns the LuaImport attribute that the class's own assembly has for it; null when there is none.</summary>
    static AttributeData? ImportOf(INamedTypeSymbol type) =>
        Imports
            .GetValue(
                type.ContainingAssembly,
                static a =>
                    a.GetAttributes()
                        .Where(m => m.AttributeClass?.Name == "LuaImportAttribute")
                        .ToLookup(m => (ISymbol?)m.ConstructorArguments[0].Value, SymbolEqualityComparer.Default)
            )[type]
            .FirstOrDefault();

    /// <summary>
    /// Argument 2 of the import holds member names. Without an import the left side is null, and
    /// null == true gives false.
    /// </summary>
    public static bool HidesConstructors(INamedTypeSymbol type) =>
        ImportOf(type)?.ConstructorArguments[2].Values.Any(v => v.Value as string == ".ctor") == true;

    /// <summary>
    /// Scans the attributes of an assembly once per assembly symbol. The keys are held weakly, so
    /// the cache does not keep old compilations alive. A type without an import gets an empty group
    /// from the look-up.
    /// </summary>
    static readonly ConditionalWeakTable<IAssemblySymbol, ILookup<ISymbol?, AttributeData>> Imports = new();

    /// <summary>
    /// Returns the name that scripts use: the one in the attribute, else the full name without the assembly's own namespace.
    /// </summary>
    public static string NameFor(INamedTypeSymbol type)
    {
        if (
            (Mark(type, "LuaVisibleAttribute")?.ConstructorArguments[0].Value ?? ImportOf(type)?.ConstructorArguments[1].Value)
            is string name
        )
            return name;
        // A nested class follows the name of its outer class: Button inside a class named "Ui" by
        // its attribute becomes "Ui.Button".
        if (type.ContainingType is { } outer)
            return NameFor(outer) + "." + type.Name;
        string space = type.ContainingNamespace.IsGlobalNamespace ? "" : type.ContainingNamespace.ToDisplayString();
        // Only an exact match drops the namespace. In the assembly Engine, Engine.Car becomes
        // "Car", but Engine.Parts.Wheel stays "Engine.Parts.Wheel".
        return space == "" || space == type.ContainingAssembly.Name ? type.Name : space + "." + type.Name;
    }

    /// <summary>Returns why a type cannot cross; null when it can.</summary>
    public static string? Problem(ITypeSymbol type, bool inDelegate = false)
    {
        switch (type)
        {
            case IPointerTypeSymbol or IFunctionPointerTypeSymbol:
                return "pointers stay in the host";
            case IArrayTypeSymbol array:
                return array.Rank == 1 ? Problem(array.ElementType) : "only arrays of one dimension can";
            case ITypeParameterSymbol:
                return "its type is open";
        }
        // Enums must leave here: they are value types without a special type, and the last switch
        // would refuse them as unknown structs.
        if (type.TypeKind == TypeKind.Enum || type.SpecialType == SpecialType.System_Void)
            return null;
        // Within a signature or a type argument a delegate passes without a look at its own
        // signature. This also ends the recursion for a delegate that takes itself as a parameter.
        if (type is INamedTypeSymbol { TypeKind: TypeKind.Delegate } d)
            return inDelegate ? null : DelegateProblem(d);
        // A class passes unless one of its type arguments fails: List<int> is fine, List<decimal>
        // returns the reason for decimal.
        if (!type.IsValueType)
            return type is INamedTypeSymbol { IsGenericType: true } g
                ? g.TypeArguments.Select(a => Problem(a, true)).FirstOrDefault(p => p != null)
                : null;
        if (type.IsRefLikeType)
            return "spans stay in the host";
        if (type is INamedTypeSymbol { OriginalDefinition.SpecialType: SpecialType.System_Nullable_T } n)
            return Problem(n.TypeArguments[0]);
        // Built-in types such as int have a special type of their own and pass. SpecialType.None
        // leaves the other structs, so Guid is refused unless IsKnownStruct accepts it.
        return type.SpecialType switch
        {
            SpecialType.System_Char => "scripts have no single characters; use a text",
            SpecialType.System_Decimal or SpecialType.System_DateTime => "scripts have no such value",
            SpecialType.System_UIntPtr => "pointers stay in the host",
            SpecialType.None when !IsKnownStruct(type) => $"the struct {type.ToDisplayString()} is not open to scripts",
            _ => null,
        };
    }

    static bool IsKnownStruct(ITypeSymbol type) =>
        IsVisible(type)
        || Mark(type, "LuaValueAttribute") != null
        || type.ToDisplayString()
            is "System.Numerics.Vector2"
                or "System.Numerics.Vector3"
                or "System.Numerics.Vector4"
                or "System.Numerics.Quaternion";

    static string? DelegateProblem(INamedTypeSymbol type)
    {
        var invoke = type.DelegateInvokeMethod!;
        // Refuses ref, out and in parameters alike, since the generated lambda passes plain
        // values. The return type is checked next, then the parameters in order.
        if (invoke.Parameters.Any(p => p.RefKind != RefKind.None))
            return "script functions cannot change their caller's variables";
        return Problem(invoke.ReturnType, true) ?? invoke.Parameters.Select(p => Problem(p.Type, true)).FirstOrDefault(p => p != null);
    }

    /// <summary>Returns the C# expression that reads an argument.</summary>
    public static string Read(ITypeSymbol type, int index)
    {
        string name = type.ToDisplayString(Full);
        if (type is not INamedTypeSymbol { TypeKind: TypeKind.Delegate } d)
            return $"Arg.To<{name}>(L, {index})";
        // For an Action<int> at index 2 the lambda reads (a0) => { if (!f.Begin(out var call))
        // return; call.Add(a0); call.Run(); }. With a released handle Begin returns false, and the
        // delegate does nothing or returns the default of its result type.
        var invoke = d.DelegateInvokeMethod!;
        string parameters = string.Join(", ", invoke.Parameters.Select((_, k) => "a" + k));
        string adds = string.Concat(invoke.Parameters.Select((_, k) => $" call.Add(a{k});"));
        string body = invoke.ReturnsVoid
            ? $"if (!f.Begin(out var call)) return;{adds} call.Run();"
            : $"if (!f.Begin(out var call)) return default;{adds} return call.Run<{invoke.ReturnType.ToDisplayString(Full)}>();";
        return $"Arg.Function<{name}>(L, {index}, static f => ({parameters}) => {{ {body} }})";
    }
}
