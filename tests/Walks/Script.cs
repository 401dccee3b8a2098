using System.Text.RegularExpressions;

namespace Walks;

/// <summary>
/// Reads a walk as people write it: commands, several on a line when two blanks stand between them. The name of a file in the folder
/// "steps" stands for the commands in it.
/// </summary>
static partial class Script
{
    const string Folder = "content/walks";

    public static IEnumerable<string> Names =>
        Directory.GetFiles(Folder, "*.walk").Select(f => Path.GetFileNameWithoutExtension(f)).Order();

    public static List<Command> Read(string name) => [.. Read($"{Folder}/{name}.walk", [])];

    static IEnumerable<Command> Read(string file, string[] callers)
    {
        if (callers.Contains(file))
            throw new WalkFailure($"{file}: these steps call themselves");
        return File.ReadLines(file)
            .SelectMany((line, index) => Parse(line, $"{Path.GetFileName(file)}:{index + 1}"))
            .SelectMany(command =>
                $"{Folder}/steps/{command.Name}.walk" is var steps && File.Exists(steps) ? Read(steps, [.. callers, file]) : [command]
            );
    }

    static IEnumerable<Command> Parse(string line, string source)
    {
        foreach (Match part in Part().Matches(BeforeComment().Match(line).Value))
        {
            string[] words = [.. Word().Matches(part.Value).Select(word => word.Value.Trim('"'))];
            yield return new Command(source, words[0], part.Value[words[0].Length..].Trim(), words[1..]);
        }
    }

    [GeneratedRegex("""^("[^"]*"|(?!//).)*""")]
    private static partial Regex BeforeComment();

    /// <summary>Up to the next two blanks outside quotes.</summary>
    [GeneratedRegex("""\S("[^"]*"|\S| (?=\S))*""")]
    private static partial Regex Part();

    [GeneratedRegex("\"[^\"]*\"|\\S+")]
    private static partial Regex Word();
}
