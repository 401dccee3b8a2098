using System.Text.RegularExpressions;

namespace Walks;

/// <summary>One thing to do or to look for, with the line it stands on.</summary>
sealed record Command(int Line, string Name, string[] Words)
{
    public string? this[int i] => i < Words.Length ? Words[i] : null;

    public override string ToString() => $"{Line}: {Name} {string.Join(' ', Words)}";
}

/// <summary>A walk as people write it: commands, several on a line when two blanks stand between them.</summary>
static partial class Script
{
    public static List<Command> Read(string file)
    {
        var list = new List<Command>();
        int number = 0;
        foreach (string line in File.ReadLines(file))
        {
            number++;
            foreach (string part in Gap().Split(line.Split("//")[0].Trim()))
            {
                if (part == "")
                    continue;
                string name = part.Split(' ')[0];
                string rest = part[name.Length..].Trim();
                list.Add(
                    new Command(
                        number,
                        name,
                        name == "expect" ? Expectation(rest) : Word().Matches(rest).Select(m => m.Value.Trim('"')).ToArray()
                    )
                );
            }
        }
        return list;
    }

    /// <summary>The expression, and perhaps the seconds that it has time.</summary>
    static string[] Expectation(string text) =>
        Within().Match(text) is { Success: true } m ? [m.Groups[1].Value, m.Groups[2].Value] : [text];

    [GeneratedRegex(@"\s{2,}")]
    private static partial Regex Gap();

    [GeneratedRegex("\"[^\"]*\"|\\S+")]
    private static partial Regex Word();

    [GeneratedRegex(@"^(.*) in ([\d.]+)$")]
    private static partial Regex Within();
}
