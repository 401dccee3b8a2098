using System.Collections;
using System.IO.Enumeration;
using System.Text.RegularExpressions;
using Engine;
using Scripting;

namespace Walks;

/// <summary>The commands that ask the scene and the scripts; they need no picture.</summary>
static partial class Checks
{
    const string Missing = "there is no such place";

    /// <summary>wait PLACE [SECONDS]</summary>
    public static IEnumerator Appears(Command c) => Patience.Until(() => Places.Exists(c[0]) ? null : Missing, c.Number(1, Patience.Usual));

    /// <summary>gone PLACE [SECONDS]</summary>
    public static IEnumerator Disappears(Command c) =>
        Patience.Until(() => Places.Exists(c[0]) ? "it is still there" : null, c.Number(1, Patience.Usual));

    /// <summary>text PLACE "TEXT" [SECONDS]: a label at or below the place shows it; * and ? are wildcards.</summary>
    public static IEnumerator Reads(Command c)
    {
        return Patience.Until(Complaint, c.Number(2, Patience.Usual));

        string? Complaint()
        {
            if (Places.Object(c[0]) is not { } place)
                return Missing;
            List<string> shown =
            [
                .. place.GetComponentsInChildren<Text>().Where(label => label.IsActive).Select(label => label.text),
                .. place.GetComponentsInChildren<WorldText>().Where(label => label.IsActive).Select(label => label.Text),
            ];
            return shown.Exists(text => text == c[1] || FileSystemName.MatchesSimpleExpression(c[1], text, ignoreCase: false))
                ? null
                : $"it shows \"{string.Join("\", \"", shown)}\"";
        }
    }

    /// <summary>expect LUA [in SECONDS]</summary>
    public static IEnumerator Holds(Command c)
    {
        var within = Within().Match(c.Text);
        return within.Success
            ? Patience.Until(() => Doubt(within.Groups[1].Value), float.Parse(within.Groups[2].Value))
            : Patience.Until(() => Doubt(c.Text), 0);
    }

    public static object?[] RunLua(string code) =>
        (LuaManager.Instance?.luaState ?? throw new WalkFailure("no scripts are running")).Run(code, "=walk") ?? [];

    /// <summary>Returns why the expression is not true. It may fail for a while, as during a restart.</summary>
    static string? Doubt(string expression)
    {
        try
        {
            // the brackets refuse "a, b", of which only the first would count
            object? value = RunLua($"return ({expression})").FirstOrDefault();
            return value is true ? null : "it is " + (value is false ? "false" : value ?? "nil");
        }
        catch (Exception e) when (e is LuaException or WalkFailure)
        {
            return e.Message;
        }
    }

    [GeneratedRegex(@"^(.*) in ([\d.]+)$")]
    private static partial Regex Within();
}
