/*
 * Runs the message generator in memory on two small schema files and checks the error it reports.
 * The first file is valid but uses the record Item from the second, and each case puts one mistake
 * into that second file. The test then expects a single error with the right file, line and
 * wording, and no code for the message in the first file.
 */
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Text;
using Protocol.Generator;
using Xunit;

public class GeneratorTests
{
    /// <summary>
    /// These pieces make up the header of a message. Cases leave one out or replace it to break
    /// just that part; FirstHeader whole gives the number 7/1.
    /// </summary>
    const string Category = "optional uint32 byCmd = 1 [default = 7];";
    const string Timestamp = "optional uint32 dwTimestamp = 3;";
    const string FirstHeader = Category + "optional uint32 byParam = 2 [default = 1];" + Timestamp;

    /// <summary>A valid message in a second file, which uses a record of the file under test.</summary>
    const string Neighbour = "message stFirst {" + FirstHeader + "optional Item item = 4; }";

    [Theory]
    [InlineData("message Item {}\nmessage stSecond {" + FirstHeader + "}", 2, "7/1, as has stFirst at first.proto(1)")]
    [InlineData("message Item {}\n\nmessage stFirst {}", 3, "stFirst is taken at first.proto(1)")]
    [InlineData("message Item {\noptional unit32 id = 1; }", 2, "the type unit32")]
    [InlineData("message Item {\nrepeated Itme parts = 1; }", 2, "the type Itme")]
    [InlineData("message Item {\nrepeated string names = 1; }", 2, "not string")]
    [InlineData("message Item {\noptional bool a = 1;\noptional bool b = 1; }", 3, "b has the field number 1, as has a")]
    [InlineData("message Item {\noptional bool a = 2;\noptional bool a = 1; }", 3, "has a field a already")]
    [InlineData("\nmessage Item {" + Category + Timestamp + "}", 2, "lacks the field byParam")]
    [InlineData("message Item {" + Category + "optional uint32 byParam = 2 [default = 256];" + Timestamp + "}", 1, "end at 255")]
    [InlineData("message Item {\n\nrequired bool a = 1; }", 3, "a field starts with")]
    public void A_mistake_is_one_error_at_its_line(string text, int line, string complaint)
    {
        // The compilation is empty and is never built, so it needs no sources or references.
        var result = CSharpGeneratorDriver
            .Create(new MessageGenerator())
            .AddAdditionalTexts([new Proto("first.proto", Neighbour), new Proto("second.proto", text)])
            .RunGenerators(CSharpCompilation.Create("Catalogue"))
            .GetRunResult();

        // Single also rules out follow-on errors from the same mistake.
        var error = Assert.Single(result.Diagnostics);
        var place = error.Location.GetLineSpan();
        // The location counts lines from 0, the cases from 1.
        Assert.Equal(("second.proto", line), (place.Path, place.StartLinePosition.Line + 1));
        Assert.Contains(complaint, error.GetMessage());
        // The mistake in the second file must also keep stFirst out of the output, although its
        // own file is valid.
        Assert.DoesNotContain(result.GeneratedTrees, tree => tree.ToString().Contains("stFirst"));
    }

    /// <summary>
    /// A schema file held in memory. Its path is what the error location is compared with.
    /// </summary>
    sealed class Proto(string path, string text) : AdditionalText
    {
        public override string Path => path;

        public override SourceText GetText(CancellationToken cancellationToken = default) => SourceText.From(text);
    }
}
