using System.Text.RegularExpressions;

namespace Walks;

/// <summary>
/// The syntax of a command's arguments, such as "PLACE by|to WORD [S] [BUTTON]". Lower case is literal, brackets mark what is optional,
/// and "…" repeats what precedes it. S and N are numbers, and every other word in capitals is any one word.
/// </summary>
sealed partial class Form(string usage)
{
    /// <summary>The usage as a regular expression, which matches words that each end in a line break.</summary>
    readonly Regex pattern = new("^" + Token().Replace(usage, token => Pattern(token.Value)));

    /// <summary>Fails unless the command reads all its words: with one blank too few, the next command would be lost among them.</summary>
    public void Check(Command command)
    {
        var match = pattern.Match(string.Concat(command.Words.Select(word => word + "\n")));
        if (!match.Success)
            throw new WalkFailure($"{command}: the form is \"{command.Name} {usage}\"");
        if (command.Optional(match.Value.Count('\n')) is { } unread)
            throw Unread(command, unread);
    }

    public static WalkFailure Unread(Command command, string word) =>
        new($"{command}: {command.Name} does not read \"{word}\"; two blanks belong before the next command");

    static string Pattern(string token) =>
        token switch
        {
            " " => "",
            "[" => "(?:",
            "]" => ")?",
            "…" => "+",
            "S" or "N" => @"(?:-?\d*\.?\d+\n)",
            "BUTTON" => $@"(?:(?:{string.Join('|', Hands.ButtonNames)})\n)",
            _ when char.IsLower(token[0]) => $@"(?:(?:{token})\n)",
            _ => @"(?:.*\n)",
        };

    [GeneratedRegex(@"[\w|]+|.")]
    private static partial Regex Token();
}
