/*
 * Compiles the client's sources in memory, together with the projects below it, and finds the
 * places where one client folder names a type or member declared in another. Read parses the files
 * and builds the compilation; Uses then takes each name in each client file, asks the semantic
 * model for its symbol and compares the folders of the symbol's declarations with the file's own.
 * FolderOf decides what counts as client code. Compile errors are not looked at: a name without a
 * symbol simply yields no use.
 */
using System.Runtime.InteropServices;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Rings;

/// <summary>
/// The client as the compiler sees it. A member of a partial class belongs to the folder of its own file. Generated code and packages
/// stay unknown: they lie below all rings. Names in strings are not seen.
/// </summary>
sealed class ClientSources(string root, CSharpCompilation compilation)
{
    /// <summary>
    /// Stands in the compilation as a tree of its own, so that names from these namespaces resolve
    /// in files that do not import them. It has no path, so FolderOf leaves it out of the client's
    /// files.
    /// </summary>
    const string ImplicitUsings = """
        global using System;
        global using System.Collections.Generic;
        global using System.IO;
        global using System.Linq;
        global using System.Threading;
        """;

    /// <summary>Projects whose types the client's calls pass through.</summary>
    static readonly string[] Below = ["src/Scripting", "src/Engine"];

    public IEnumerable<string> Folders => Files.Select(file => FolderOf(file)!).Distinct();

    IEnumerable<SyntaxTree> Files => compilation.SyntaxTrees.Where(file => FolderOf(file) != null);

    public static ClientSources Read(string root)
    {
        var options = new CSharpParseOptions(LanguageVersion.Preview);
        // Each tree keeps the path as enumerated, which starts with the project's folder as given
        // here. FolderOf compares that start with root, so both must be written alike.
        var files = Below
            .Append(root)
            .SelectMany(project => Directory.EnumerateFiles(project, "*.cs", SearchOption.AllDirectories))
            .Where(path => !path.Contains("/Generator/"))
            .AsParallel()
            .Select(path => CSharpSyntaxTree.ParseText(File.ReadAllText(path), options, path))
            .ToList();
        files.Add(CSharpSyntaxTree.ParseText(ImplicitUsings, options));
        // The running runtime's own assemblies serve as references. The pattern also matches
        // System.Private.CoreLib, which defines the basic types.
        var framework = Directory
            .GetFiles(RuntimeEnvironment.GetRuntimeDirectory(), "System.*.dll")
            .Select(path => MetadataReference.CreateFromFile(path));
        var library = new CSharpCompilationOptions(OutputKind.DynamicallyLinkedLibrary, allowUnsafe: true);
        return new(root, CSharpCompilation.Create("Client", files, framework, library));
    }

    /// <summary>
    /// Files are searched in parallel, so uses come in no fixed order and UsesIn must not change
    /// shared state.
    /// </summary>
    public IEnumerable<Use> Uses() => Files.AsParallel().SelectMany(UsesIn);

    IEnumerable<Use> UsesIn(SyntaxTree file)
    {
        var model = compilation.GetSemanticModel(file);
        string from = FolderOf(file)!;
        foreach (var name in file.GetRoot().DescendantNodes().OfType<SimpleNameSyntax>())
        {
            if (Named(model, name) is not { } symbol)
                continue;
            // A partial class has several places. Symbols from referenced assemblies have no
            // source tree and drop out here, as do those of the projects below.
            var homes = symbol.Locations.Select(place => FolderOf(place.SourceTree)).OfType<string>().ToList();
            if (homes.Count == 0 || homes.Contains(from))
                continue;
            int line = name.GetLocation().GetLineSpan().StartLinePosition.Line + 1;
            // The lowest home is the most lenient choice: a class with parts in Common (height 0)
            // and Battle (height 1) counts as Common.
            string lowest = homes.MinBy(home => Ring.Of(home)?.Height)!;
            string full = symbol.ContainingType is { } type ? $"{type.Name}.{symbol.Name}" : symbol.Name;
            yield return new Use(file.FilePath, line, from, lowest, full, RunsInStaticInitialiser(name, symbol));
        }
    }

    /// <summary>Returns the type or member that a name refers to. "Type.Member" counts once, as the member.</summary>
    static ISymbol? Named(SemanticModel model, SimpleNameSyntax name)
    {
        if (name is IdentifierNameSyntax { IsVar: true })
            return null;
        // When a call does not bind, for example because an argument's type is unknown, the first
        // candidate still tells which member is meant. OriginalDefinition turns a constructed
        // generic back into its declaration.
        var info = model.GetSymbolInfo(name);
        return (info.Symbol ?? info.CandidateSymbols.FirstOrDefault())?.OriginalDefinition switch
        {
            { ContainingType: { IsTupleType: true } or { IsAnonymousType: true } } => null,
            INamedTypeSymbol when name.Parent is MemberAccessExpressionSyntax access && access.Expression == name => null,
            (INamedTypeSymbol or IMethodSymbol or IFieldSymbol or IPropertySymbol or IEventSymbol) and var symbol => symbol,
            _ => null,
        };
    }

    static bool RunsInStaticInitialiser(SimpleNameSyntax name, ISymbol symbol)
    {
        // Naming a type runs nothing unless it is created, a lambda's body runs only when called,
        // and a constant is compiled in.
        bool onlyNamed = symbol is INamedTypeSymbol && name.Parent is not ObjectCreationExpressionSyntax;
        bool runsLater = name.FirstAncestorOrSelf<AnonymousFunctionExpressionSyntax>() != null;
        if (onlyNamed || runsLater || symbol is IFieldSymbol { IsConst: true })
            return false;
        var member = name.FirstAncestorOrSelf<MemberDeclarationSyntax>();
        if (member == null || !member.Modifiers.Any(SyntaxKind.StaticKeyword))
            return false;
        // Only the part after "=" runs at initialisation; names in the property's accessors do not
        // count.
        if (member is PropertyDeclarationSyntax { Initializer: { } initialiser })
            return initialiser.Span.Contains(name.Span);
        return member is ConstructorDeclarationSyntax or FieldDeclarationSyntax;
    }

    /// <summary>Returns a file's folder: "Net" for every file below src/Client/Net; null outside the client's folders.</summary>
    string? FolderOf(SyntaxTree? file)
    {
        // The slash keeps out a sibling such as src/ClientTools. A file directly in root has no
        // folder and gives null as well.
        if (file == null || !file.FilePath.StartsWith(root + "/"))
            return null;
        return file.FilePath[(root.Length + 1)..].Split('/') is [var folder, _, ..] ? folder : null;
    }
}
