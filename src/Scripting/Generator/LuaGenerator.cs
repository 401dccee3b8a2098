/*
 * Collects classes and structs by three attributes and turns them into C# source. ClassWriter
 * makes a ClassBinding of each marked or imported class, and Write emits its code and reports its
 * problems. The registration lines of these bindings are joined with those of the value types into
 * one sorted RegisterAll. The steps pass on strings and ClassBinding values that compare by
 * content, which lets the compiler skip outputs whose input is equal.
 */
using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Text;

namespace Scripting.Generator;

/// <summary>
/// Writes one binding class for each class that is open to scripts, and one <c>RegisterAll</c> for the assembly:
/// <c>Scripting.Bindings.EngineBindings.RegisterAll(host)</c>.
/// </summary>
[Generator]
public sealed class LuaGenerator : IIncrementalGenerator
{
    /// <summary>
    /// These three must equal the full metadata names of the attributes; with a wrong name the
    /// search finds nothing and reports no error. Crossing compares short names, so a renamed
    /// attribute needs a change there too.
    /// </summary>
    const string Visible = "Scripting.LuaVisibleAttribute";
    const string Value = "Scripting.LuaValueAttribute";
    const string Import = "Scripting.LuaImportAttribute";

    /// <summary>
    /// The message takes Problem.Member as {0} and Problem.Reason as {1}. As an error it stops the
    /// build.
    /// </summary>
    static readonly DiagnosticDescriptor CannotCross = new(
        "LUA001",
        "Type cannot cross to scripts",
        "{0} cannot cross to scripts: {1}. Mark the member [LuaHidden] or change its type.",
        "Scripting",
        DiagnosticSeverity.Error,
        true
    );

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        // The mark may stand on a member, so a class with three marked members arrives as three
        // equal bindings. Distinct leaves one; a second AddSource with the same name would throw.
        var marked = context
            .SyntaxProvider.ForAttributeWithMetadataName(Visible, static (_, _) => true, static (c, _) => ClassOf(c.TargetSymbol))
            .Where(static c => c != null)
            .Collect()
            .SelectMany(static (all, _) => all.Distinct());
        var imported = context
            .SyntaxProvider.ForAttributeWithMetadataName(Import, static (_, _) => true, static (c, _) => Imports(c.Attributes))
            .SelectMany(static (all, _) => all);
        var values = context.SyntaxProvider.ForAttributeWithMetadataName(
            Value,
            static (_, _) => true,
            static (c, _) => ValueLine((INamedTypeSymbol)c.TargetSymbol, c.Attributes[0])
        );

        context.RegisterSourceOutput(marked, Write!);
        context.RegisterSourceOutput(imported, Write);
        // Takes only the registration lines, so a change within a class's code that keeps its line
        // does not write RegisterAll again.
        var lines = marked
            .Select(static (c, _) => c!.Registration)
            .Collect()
            .Combine(imported.Select(static (c, _) => c.Registration).Collect())
            .Combine(values.Collect());
        // Narrows the compilation, which changes with every edit, to a string that rarely does.
        var assembly = context.CompilationProvider.Select(static (c, _) => c.AssemblyName ?? "Assembly");
        // The nested pairs hold the marked lines in Left.Left.Left, the imported ones in
        // Left.Left.Right and the values in Left.Right.
        context.RegisterSourceOutput(
            lines.Combine(assembly),
            static (output, x) =>
                output.AddSource("LuaBindings.g.cs", RegisterAll(x.Right, x.Left.Right.Concat(x.Left.Left.Left).Concat(x.Left.Left.Right)))
        );
    }

    /// <summary>
    /// Goes from a marked member to its class. Generic classes give null, which the caller filters
    /// out, so they get no binding.
    /// </summary>
    static ClassBinding? ClassOf(ISymbol symbol)
    {
        var type = symbol as INamedTypeSymbol ?? symbol.ContainingType;
        return type is null || type.IsGenericType ? null : new ClassWriter(type).Write();
    }

    /// <summary>
    /// The arguments of a mark are the type, a name that may be null, and a list of member names.
    /// Marks whose type is null or not a named type, such as an array, are skipped.
    /// </summary>
    static ImmutableArray<ClassBinding> Imports(ImmutableArray<AttributeData> marks) =>
        marks
            .Where(a => a.ConstructorArguments[0].Value is INamedTypeSymbol)
            .Select(a =>
                new ClassWriter(
                    (INamedTypeSymbol)a.ConstructorArguments[0].Value!,
                    a.ConstructorArguments[1].Value as string,
                    a.ConstructorArguments[2].Values.Select(v => (string)v.Value!)
                ).Write()
            )
            .ToImmutableArray();

    /// <summary>
    /// For a struct Engine.Rgb in the assembly Engine with the names R and G this gives
    /// host.RegisterValue&lt;global::Engine.Rgb&gt;("Rgb", "R", "G"); where host is the parameter
    /// of the generated RegisterAll.
    /// </summary>
    static string ValueLine(INamedTypeSymbol type, AttributeData mark) =>
        $"host.RegisterValue<{type.ToDisplayString(SymbolDisplayFormat.FullyQualifiedFormat)}>({Crossing.Quote(Crossing.NameFor(type))}, "
        + string.Join(", ", mark.ConstructorArguments[0].Values.Select(v => Crossing.Quote((string)v.Value!)))
        + ");";

    static void Write(SourceProductionContext output, ClassBinding binding)
    {
        // The code is added even if there are problems. Their positions are stored as plain
        // numbers and become a Location only here; an empty file name means that there is no
        // position.
        output.AddSource(binding.Id + ".g.cs", binding.Code);
        foreach (var p in binding.Problems)
            output.ReportDiagnostic(
                Diagnostic.Create(
                    CannotCross,
                    p.File == ""
                        ? Location.None
                        : Location.Create(p.File, default, new LinePositionSpan(new(p.Line, p.Column), new(p.Line, p.Column))),
                    p.Member,
                    p.Reason
                )
            );
    }

    static string RegisterAll(string assembly, IEnumerable<string> lines)
    {
        // Makes the assembly's name usable in a class name: "My.Game-2" becomes "My_Game_2", and
        // the class My_Game_2Bindings.
        var name = new string(assembly.Select(c => char.IsLetterOrDigit(c) ? c : '_').ToArray());
        // The ordinal sort makes the text independent of the order in which classes were found and
        // of the machine's culture.
        return ClassWriter.Header
            + $$"""

                /// <summary>Opens all marked classes of this assembly to scripts.</summary>
                public static unsafe class {{name}}Bindings
                {
                    public static void RegisterAll(global::Scripting.LuaHost host)
                    {
                        {{string.Join("\n        ", lines.OrderBy(l => l, System.StringComparer.Ordinal))}}
                    }
                }

                """;
    }
}

/// <summary>The result of the analysis of a class: plain values, so that unchanged classes are not written again.</summary>
sealed class ClassBinding(string id, string registration, string code, ImmutableArray<Problem> problems) : System.IEquatable<ClassBinding>
{
    /// <summary>
    /// Becomes the name of the generated source, so it must differ between classes.
    /// </summary>
    public string Id { get; } = id;
    public string Registration { get; } = registration;
    public string Code { get; } = code;
    public ImmutableArray<Problem> Problems { get; } = problems;

    /// <summary>
    /// Decides whether the outputs run again, so a new property must be compared here too. Problems
    /// needs SequenceEqual because ImmutableArray's own equality only asks whether both share the
    /// same array.
    /// </summary>
    public bool Equals(ClassBinding? other) =>
        other != null
        && Id == other.Id
        && Code == other.Code
        && Registration == other.Registration
        && Problems.SequenceEqual(other.Problems);

    public override bool Equals(object? other) => Equals(other as ClassBinding);

    /// <summary>
    /// Equal bindings have equal code, so the hash of the code alone agrees with Equals.
    /// </summary>
    public override int GetHashCode() => Code.GetHashCode();
}

/// <summary>A member that cannot be offered to scripts.</summary>
readonly record struct Problem(string Member, string Reason, string File, int Line, int Column);
