using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Scripting.Generator;

namespace Scripting.Tests;

/// <summary>What the generator says at build time.</summary>
public class GeneratorTests
{
    [Theory]
    [InlineData("public System.Span<int> Raw() => default;", "C.Raw (result)")]
    [InlineData("public void Set(System.DateTime when) { }", "C.Set (when)")]
    [InlineData("public unsafe int* p;", "C.p")]
    [InlineData("public System.Action<System.DateTime> f;", "C.f")]
    [InlineData("[Scripting.LuaHidden] public System.DateTime when; public T Any<T>() => default; public int[] fine; public System.Collections.IEnumerator Steps() => null;", null)]
    public void TypesThatCannotCrossAreBuildErrorsThatNameTheMember(string member, string? expected)
    {
        var results = Generate($"[Scripting.LuaVisible] public class C {{ {member} }}", out var output);
        if (expected == null) Assert.Empty(results);
        else Assert.Contains(expected, Assert.Single(results).GetMessage());
        Assert.DoesNotContain(output.GetDiagnostics(), d => d.Severity == DiagnosticSeverity.Error);
    }

    [Fact]
    public void NothingMarkedStillCompiles()
    {
        Assert.Empty(Generate("class C { }", out var output));
        Assert.DoesNotContain(output.GetDiagnostics(), d => d.Severity == DiagnosticSeverity.Error);
        Assert.NotNull(output.GetTypeByMetadataName("Scripting.Bindings.My_GameBindings"));
    }

    static IEnumerable<Diagnostic> Generate(string source, out Compilation output)
    {
        var references = ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator).Append(typeof(LuaHost).Assembly.Location).Distinct();
        var compilation = CSharpCompilation.Create("My.Game", [CSharpSyntaxTree.ParseText(source)],
            references.Select(r => MetadataReference.CreateFromFile(r)), new(OutputKind.DynamicallyLinkedLibrary, allowUnsafe: true));
        CSharpGeneratorDriver.Create(new LuaGenerator()).RunGeneratorsAndUpdateCompilation(compilation, out output, out var diagnostics);
        return diagnostics;
    }
}
