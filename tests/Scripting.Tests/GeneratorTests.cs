/*
 * Compiles small sources in memory, runs the binding generator over them and looks at its messages
 * and at the resulting compilation. Generate does the work for both tests. It returns the
 * compilation with the generated code added and hands out the generator's messages apart from the
 * compiler's, so a test has to check the two separately.
 */
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Scripting.Generator;

namespace Scripting.Tests;

/// <summary>The diagnostics that the binding generator gives at build time.</summary>
public class GeneratorTests
{
    [Fact]
    public void TypesThatCannotCrossAreBuildErrorsThatNameTheMember()
    {
        var output = Generate(
            """
            [Scripting.LuaVisible] public class C
            {
                public System.Span<int> Raw() => default;
                public void Set(System.DateTime when) { }
                public unsafe int* p;
                public System.Action<System.DateTime> f;

                [Scripting.LuaHidden] public System.DateTime hidden;
                public T Any<T>() => default;
                public int[] fine;
                public System.Collections.IEnumerator Steps() => null;
            }
            """,
            out var problems
        );
        // Each message is cut before ' cannot cross', which leaves the member and the place in it.
        // Hidden, generic, array and enumerator members must give no message. Ordinal order puts
        // capitals first, so C.Set comes before C.f.
        Assert.Equal(
            ["C.Raw (result)", "C.Set (when)", "C.f", "C.p"],
            problems.Select(p => p[..p.IndexOf(" cannot cross")]).Order(StringComparer.Ordinal)
        );
        // The refused members must be left out of the bindings, or the generated code would not
        // compile.
        Assert.DoesNotContain(output.GetDiagnostics(), d => d.Severity == DiagnosticSeverity.Error);
    }

    [Fact]
    public void NothingMarkedStillCompiles()
    {
        var output = Generate("class C { }", out var problems);
        Assert.Empty(problems);
        Assert.DoesNotContain(output.GetDiagnostics(), d => d.Severity == DiagnosticSeverity.Error);
        // The class name comes from the assembly name, with the dot of My.Game turned into an
        // underscore. It must exist even when it has nothing to bind.
        Assert.NotNull(output.GetTypeByMetadataName("Scripting.Bindings.My_GameBindings"));
    }

    static Compilation Generate(string source, out List<string> problems)
    {
        string runtime = Path.GetDirectoryName(typeof(object).Assembly.Location)!;
        // The host's assembly refers to basic types through System.Runtime, which forwards them to
        // the core library, so both are needed.
        var references = new[]
        {
            typeof(object).Assembly.Location,
            Path.Combine(runtime, "System.Runtime.dll"),
            typeof(LuaHost).Assembly.Location,
        };
        var compilation = CSharpCompilation.Create(
            "My.Game",
            [CSharpSyntaxTree.ParseText(source)],
            references.Select(r => MetadataReference.CreateFromFile(r)),
            new(OutputKind.DynamicallyLinkedLibrary, allowUnsafe: true)
        );
        CSharpGeneratorDriver
            .Create(new LuaGenerator())
            .RunGeneratorsAndUpdateCompilation(compilation, out var output, out var diagnostics);
        problems = diagnostics.Select(d => d.GetMessage()).ToList();
        return output;
    }
}
