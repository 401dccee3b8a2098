using System.Text.RegularExpressions;

namespace Walks;

/// <summary>
/// Reads a walk as people write it: commands, several on a line when two blanks stand between them. The name of a file in the folder
/// "steps" stands for the commands in it, and "repeat 30 NAME" for as many rounds of them.
/// </summary>
static partial class Script
{
    const string Folder = "content/walks";

    static readonly Form Repeat = new("N STEPS");
    static readonly Form Steps = new("");

    public static IEnumerable<string> Names => [.. NamesIn(Folder), .. NamesIn(Folder + "/long").Select(name => "long/" + name)];

    public static List<Command> Read(string name) => [.. Read($"{Folder}/{name}.walk", [])];

    /// <summary>The leading commands that say how the game is installed; they take effect before it starts.</summary>
    public static IEnumerable<Command> Opening(List<Command> commands) => commands.TakeWhile(c => c.Name is "packaged" or "developer");

    public static bool HasSteps(string name) => File.Exists(StepsFile(name));

    static string StepsFile(string name) => $"{Folder}/steps/{name}.walk";

    static IEnumerable<string> NamesIn(string folder) =>
        Directory.GetFiles(folder, "*.walk").Select(file => Path.GetFileNameWithoutExtension(file)).Order();

    static IEnumerable<Command> Read(string file, string[] callers)
    {
        if (callers.Contains(file))
            throw new WalkFailure($"{file}: these steps call themselves");
        return File.ReadLines(file)
            .SelectMany((line, index) => Parse(line, $"{Path.GetFileName(file)}:{index + 1}"))
            .SelectMany(command => Unfold(command, [.. callers, file]));
    }

    static IEnumerable<Command> Unfold(Command command, string[] callers)
    {
        bool repeats = command.Name == "repeat";
        if (!repeats && !HasSteps(command.Name))
            return [command];
        (repeats ? Repeat : Steps).Check(command);
        string name = repeats ? command[1] : command.Name;
        if (!HasSteps(name))
            throw new WalkFailure($"{command}: there are no such steps");
        return Enumerable.Range(0, repeats ? (int)command.Number(0) : 1).SelectMany(_ => Read(StepsFile(name), callers));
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

    /// <summary>Matches one command: the text up to the next two blanks outside quotes.</summary>
    [GeneratedRegex("""\S("[^"]*"|\S| (?=\S))*""")]
    private static partial Regex Part();

    [GeneratedRegex("\"[^\"]*\"|\\S+")]
    private static partial Regex Word();
}
