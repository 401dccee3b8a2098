/*
 * Turns the text of a moves file into a Moves object in two passes. The first splits each file
 * into statements and carries them out in order; a "base" statement reads another file at that
 * point, into the same poses, clips and rig. It stores the keys as unparsed words, because a pose
 * or the rig may still be replaced further on. Once everything is read, the second pass expands
 * each key's words into one value per channel and builds the clips. Words keep their file and line
 * throughout, so an error found in the second pass still points into the source.
 */
using System.Numerics;

namespace ContentBuilder;

/// <summary>
/// Reads a moves file (docs/content.md). Names of poses are looked up only at the end, so a file that builds on another changes all of
/// that one's clips by changing a pose.
/// </summary>
sealed class MovesReader(FigureLibrary library)
{
    /// <summary>A word of the source and where it stands.</summary>
    readonly record struct Word(string Text, string Place)
    {
        public SourceException Fault(string message) => new(Place, message);

        public float Number => float.TryParse(Text, out float number) ? number : throw Fault($"\"{Text}\" is no number");
    }

    sealed record ClipSource(Word Name, float Length, bool Loops)
    {
        public List<string> Events { get; } = [];
        public List<(float Time, Word[] Pose)> Keys { get; init; } = [];

        /// <summary>The events of the clip that this clip is "like"; they apply unless this clip has events of its own.</summary>
        public List<string> InheritedEvents { get; init; } = [];
        public List<string> AllEvents => Events.Count > 0 ? Events : InheritedEvents;
    }

    /// <summary>
    /// How many poses may nest within one another; a pose name met deeper than that is an error,
    /// which also ends a circle of poses.
    /// </summary>
    const int MaxDepth = 20;

    readonly Dictionary<string, Word[]> poses = [];
    readonly OrderedDictionary<string, ClipSource> clips = [];
    readonly HashSet<string> files = [];
    Rig rig = new();
    /// <summary>
    /// The clip that "key" and "event" statements add to; null until a clip begins.
    /// </summary>
    ClipSource? current;

    public static Moves Read(string file, FigureLibrary library)
    {
        var reader = new MovesReader(library);
        reader.ReadFile(file);
        return new Moves(reader.rig, [.. reader.clips.Select(clip => reader.Resolve(clip.Key, clip.Value))]);
    }

    void ReadFile(string file)
    {
        // A path is accepted only once per reader, so files that name each other as base can't
        // recurse forever.
        if (!files.Add(file))
            throw new SourceException(file, "builds on itself");
        foreach (var statement in Statements(file))
            ReadStatement(statement[0], statement[1..]);
        // After a "base" statement, keys and events need a new clip line; otherwise they would
        // land in the last clip of the base file.
        current = null;
    }

    /// <summary>Splits a file into statements. An indented line continues the one before it.</summary>
    static IEnumerable<Word[]> Statements(string file)
    {
        var statements = new List<List<Word>>();
        foreach (var (index, line) in Files.ReadLines(file).Index())
        {
            string[] words = line.Split("//")[0].Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length == 0)
                continue;
            // The line holds a word here, so it has a first character. An indented line with
            // nothing before it begins a statement.
            if (!char.IsWhiteSpace(line[0]) || statements.Count == 0)
                statements.Add([]);
            statements[^1].AddRange(words.Select(word => new Word(word, $"{file}({index + 1})")));
        }
        return statements.Select(words => words.ToArray());
    }

    void ReadStatement(Word verb, Word[] rest)
    {
        switch (verb.Text, rest)
        {
            case ("rig", [var figure]):
                rig = library.Find(figure.Text).Rig;
                break;
            case ("base", [var other]):
                ReadFile(library.MovesFile(other.Text) ?? throw other.Fault($"there are no moves \"{other.Text}\""));
                break;
            // Only the pose's own name is expanded now: after "pose a x.turn=1", the line "pose a
            // a y.turn=2" stores both values. Other names stay words until the clips are resolved.
            case ("pose", [var name, .. var words]):
                // within a pose, the pose's own name stands for its earlier definition
                poses[name.Text] = [.. words.SelectMany(w => w.Text == name.Text ? poses.GetValueOrDefault(w.Text, [w]) : [w])];
                break;
            case ("clip", [var name, { Text: "like" }, var other]):
                var like = clips.GetValueOrDefault(other.Text) ?? throw other.Fault($"there is no clip \"{other.Text}\"");
                // The keys are copied into a new list, so keys added here leave the other clip
                // alone. They must come later than the last copied one.
                clips[name.Text] = current = new(name, like.Length, like.Loops) { Keys = [.. like.Keys], InheritedEvents = like.AllEvents };
                break;
            // Number throws on a word like "like", so this case stands below the one for that
            // form.
            case ("clip", [var name, { Number: > 0 } length, .. var flags]) when flags is [] or [{ Text: "loop" }]:
                clips[name.Text] = current = new(name, length.Number, flags.Length > 0);
                break;
            case ("event", [var time, _, ..]) when current != null && time.Number <= current.Length:
                current.Events.Add(string.Join(' ', rest.Select(word => word.Text)));
                break;
            case ("key", [var time, .. var words]) when current != null:
                AddKey(current, time, words);
                break;
            default:
                throw verb.Fault($"\"{verb.Text}\" begins no rig, base, pose or clip, and no key or event within a clip");
        }
    }

    static void AddKey(ClipSource clip, Word time, Word[] pose)
    {
        bool inOrder = clip.Keys.Count == 0 ? time.Number == 0 : time.Number > clip.Keys[^1].Time;
        // A loop of length 1 may have a key at 0.9 but not at 1: MoveClip puts a copy of the first
        // key there, and two keys at one time would make its slope divide by zero.
        bool inClip = clip.Loops ? time.Number < clip.Length : time.Number <= clip.Length;
        if (!inOrder || !inClip)
            throw time.Fault("keys begin at 0 and rise within the clip; a loop returns to its first key by itself");
        clip.Keys.Add((time.Number, pose));
    }

    MoveClip Resolve(string name, ClipSource clip)
    {
        if (clip.Keys.Count == 0)
            throw clip.Name.Fault($"clip {name} has no key");
        // Each key starts from an empty pose; nothing carries over from the key before.
        return new(name, clip.Length, clip.Loops, clip.AllEvents, clip.Keys.ConvertAll(key => (key.Time, Apply(key.Pose, [], 0))));
    }

    /// <summary>
    /// Lays poses and single values over each other from left to right: "joint.kind=value" sets, "joint.kind+=value" adds.
    /// </summary>
    Dictionary<Channel, Vector3> Apply(Word[] words, Dictionary<Channel, Vector3> pose, int depth)
    {
        foreach (var word in words)
        {
            if (word.Text.Split('=') is [var target, var text])
            {
                var channel = ChannelOf(word, target.TrimEnd('+'));
                // "+=" builds on what earlier words set, or else on the channel's default:
                // "a.turn=10 a.turn+=0,5,0" gives 10,15,10.
                var before = target.EndsWith('+') ? pose.GetValueOrDefault(channel, channel.Default) : Vector3.Zero;
                pose[channel] = before + ValueOf(word, text);
            }
            else if (depth == MaxDepth)
                throw word.Fault($"pose \"{word.Text}\" contains itself");
            else
                Apply(poses.GetValueOrDefault(word.Text) ?? throw word.Fault($"there is no pose \"{word.Text}\""), pose, depth + 1);
        }
        return pose;
    }

    Channel ChannelOf(Word word, string target)
    {
        if (target.Split('.') is not [var name, var kindName] || !Enum.TryParse(kindName, true, out Channel.Kinds kind))
            throw word.Fault($"\"{target}\" is no joint.move, .turn, .size, .at or .aim");
        // The root is refused because it has no parent to be placed in.
        if (rig.Find(name) is not { Parent: not null } joint)
            throw word.Fault($"no joint \"{name}\"");
        // MoveClip.Reach turns the two joints above the end and needs a parent for the upper one;
        // without a bend it could not find the hinge's direction.
        if (kind == Channel.Kinds.At && (joint.Bend == default || joint.Parent.Parent?.Parent == null))
            throw word.Fault($"{name} is no end of a limb: that has a bend, and two joints above it");
        return new(joint, kind);
    }

    /// <summary>
    /// One number fills all three axes. Each part keeps the word's place, so a bad number is
    /// reported at its line.
    /// </summary>
    static Vector3 ValueOf(Word word, string text) =>
        Array.ConvertAll(text.Split(','), part => (word with { Text = part }).Number) switch
        {
            [var all] => new(all),
            [var x, var y, var z] => new(x, y, z),
            _ => throw word.Fault($"\"{text}\" wants one number or three"),
        };
}
