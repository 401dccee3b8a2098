using System.Collections;
using System.Globalization;
using ProtoCmd;

namespace SampleServer;

/// <summary>
/// A recorded battle, one message a line: milliseconds since its start, class, fields, like <c>1200 stSkillActionUserCmd unitid=257
/// destPos.x=3 realTargets=513,514</c> or <c>units.0.hp=900</c>. At "@skill" the battle waits until the player uses a skill; "@auto 8000"
/// below that lets the battle go on by itself, this many milliseconds after the message before has been played.
/// </summary>
public sealed class Battle
{
    /// <summary>A message, or the name of what the battle waits for.</summary>
    internal readonly record struct Step(ProtoMessage? Message, string Mark = "", int AutoMs = 0);

    internal List<Step> Steps { get; } = [];

    public IEnumerable<ProtoMessage> Messages => Steps.Select(step => step.Message).OfType<ProtoMessage>();

    /// <summary>Reads a battle file. A mistake is a FormatException that names the line.</summary>
    public static Battle Read(string file)
    {
        var battle = new Battle();
        string[] lines = File.ReadAllLines(file);
        for (int i = 0; i < lines.Length; i++)
        {
            try
            {
                battle.Add(lines[i].Trim());
            }
            catch (Exception e) when (e is FormatException or OverflowException or ArgumentException)
            {
                throw new FormatException($"{file}, line {i + 1}: {e.Message}", e);
            }
        }
        return battle;
    }

    /// <summary>Returns the whole battle as one video, the way the server sends it: in parts.</summary>
    public IEnumerable<stVideoResponsData> Video(ulong id)
    {
        byte[][] parts = Records.InParts(Messages);
        return parts.Select(
            (data, i) =>
                new stVideoResponsData
                {
                    videoID = id,
                    part = (uint)i,
                    total = (uint)parts.Length,
                    size = (uint)data.Length,
                    data = data,
                }
        );
    }

    void Add(string line)
    {
        if (line == "" || line[0] == '#')
            return;
        string[] words = line.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (words[0] == "@auto")
            Steps[^1] = Steps[^1] with { AutoMs = int.Parse(words.ElementAtOrDefault(1) ?? "", CultureInfo.InvariantCulture) };
        else if (words[0][0] == '@')
            Steps.Add(new Step(null, words[0][1..]));
        else
            Steps.Add(new Step(ReadMessage(words)));
    }

    static ProtoMessage ReadMessage(string[] words)
    {
        Type? type = typeof(ProtoMessage).Assembly.GetType("ProtoCmd." + words.ElementAtOrDefault(1));
        if (type == null || !type.IsSubclassOf(typeof(ProtoMessage)))
            throw new FormatException("a time and a message class belong here");
        var message = (ProtoMessage)Activator.CreateInstance(type)!;
        message.timestampVal = uint.Parse(words[0], CultureInfo.InvariantCulture);
        foreach (string field in words[2..])
        {
            string[] pair = field.Split('=', 2);
            if (pair.Length < 2)
                throw new FormatException($"\"{field}\" has no value");
            Set(message, pair[0].Split('.'), pair[1]);
        }
        return message;
    }

    /// <summary>Sets the field that a dotted path names. Missing records and list elements are made on the way.</summary>
    static void Set(object target, ReadOnlySpan<string> path, string value)
    {
        var member =
            target.GetType().GetProperty(path[0]) ?? throw new FormatException($"{target.GetType().Name} has no field '{path[0]}'");
        object? held = member.GetValue(target);
        if (held is List<uint> numbers)
            numbers.AddRange(value.Split(',').Select(uint.Parse));
        else if (path.Length == 1)
            member.SetValue(target, Convert.ChangeType(value, member.PropertyType, CultureInfo.InvariantCulture));
        else if (held is IList list)
        {
            while (list.Count <= int.Parse(path[1], CultureInfo.InvariantCulture))
                list.Add(Activator.CreateInstance(member.PropertyType.GenericTypeArguments[0]));
            Set(list[int.Parse(path[1], CultureInfo.InvariantCulture)]!, path[2..], value);
        }
        else
        {
            if (held == null)
                member.SetValue(target, held = Activator.CreateInstance(member.PropertyType)!);
            Set(held, path[1..], value);
        }
    }
}
