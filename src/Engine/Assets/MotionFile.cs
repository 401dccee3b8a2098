/*
 * Parses animation clips from text and later links their events to assets. Read goes through the
 * text line by line: a "clip" line appends a clip, and event and track lines go to the last one,
 * so their order in the file matters. The Add methods return false for a line they cannot read,
 * which Read reports with its number. Connect is a separate pass that replaces "@" texts in events
 * by the assets they name.
 */
namespace Engine;

/// <summary>The clips of one motion file, or of a model.</summary>
internal sealed class MotionAsset(params AnimationClip[] clips) : EngineObject
{
    /// <summary>
    /// A copy of the given clips, which can still grow: Read starts with an empty one and fills it.
    /// </summary>
    public List<AnimationClip> Clips { get; } = [.. clips];
}

/// <summary>
/// Clips as lines of text. "clip attack1 0.9" begins one (name, seconds, perhaps "loop"); then events and tracks:
/// <code>
/// event 0.4 onAttack 1
/// rot Bip001 R UpperArm: 0 0,0,0 | 0.3 -120,0,0 | 0.9 0,0,0
/// </code>
/// Tracks are pos, rot (Euler degrees), scale, alpha, and "float joint: Component.field: …".
/// </summary>
internal static class MotionFile
{
    public static MotionAsset Read(SourceFile file, string text)
    {
        var made = new MotionAsset();
        int number = 0;
        foreach (string raw in text.Split('\n'))
        {
            // Blank and comment lines count too, so that a fault names the line an editor shows.
            number++;
            // A "//" cuts the line wherever it stands, even within an event's argument. Trim also
            // removes the "\r" of Windows line ends.
            string line = raw.Split("//")[0].Trim();
            if (line == "")
                continue;
            int blank = line.IndexOf(' ');
            string word = blank < 0 ? line : line[..blank];
            string rest = blank < 0 ? "" : line[(blank + 1)..].Trim();
            if (!ReadLine(made.Clips, word, rest))
                file.Fault(number, $"\"{line}\" is no clip, event or track");
        }
        return made;
    }

    /// <summary>Gives the events the assets that their arguments name.</summary>
    public static MotionAsset Connect(MotionAsset motion, Func<string, Type, EngineObject?> refer)
    {
        foreach (var events in motion.Clips.Select(clip => clip.Events))
            for (int i = 0; i < events.Count; i++)
                if (events[i].Argument is string text && text.StartsWith('@'))
                    events[i] = events[i] with { Argument = refer(text, typeof(EngineObject)) };
        return motion;
    }

    static bool ReadLine(List<AnimationClip> clips, string word, string rest)
    {
        if (word == "clip")
            return AddClip(clips, rest.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        // An event or track before the first clip has no owner.
        if (clips.Count == 0)
            return false;
        var clip = clips[^1];
        return word switch
        {
            "event" => AddEvent(clip, rest.Split(' ', 3, StringSplitOptions.RemoveEmptyEntries)),
            "pos" => AddTrack(clip, rest, TrackKind.Position, 3),
            "rot" => AddTrack(clip, rest, TrackKind.Rotation, 3),
            "scale" => AddTrack(clip, rest, TrackKind.Scale, 3),
            "alpha" => AddTrack(clip, rest, TrackKind.Alpha, 1),
            "float" => AddTrack(clip, rest, TrackKind.Float, 1),
            _ => false,
        };
    }

    static bool AddClip(List<AnimationClip> clips, string[] words)
    {
        // A name cannot contain blanks, and the length must be above zero. "walk 1.2 loop"
        // repeats, "walk 1.2" does not, and any other third word refuses the line.
        if (
            words.Length is not (2 or 3)
            || (words.Length == 3 && words[2] != "loop")
            || ValueReader.Numbers(words[1], 1) is not [> 0 and var length]
        )
            return false;
        clips.Add(
            new AnimationClip
            {
                Name = words[0],
                Length = length,
                Loop = words.Length == 3,
            }
        );
        return true;
    }

    /// <summary>Adds an event from its time, its name and an optional argument: a whole number, a fraction, a text or "@" and an asset.</summary>
    static bool AddEvent(AnimationClip clip, string[] words)
    {
        if (words.Length < 2 || ValueReader.Numbers(words[0], 1) is not [var time])
            return false;
        // Whole numbers are tried first, so "1" arrives as an int and "0.5" as a float; whoever
        // receives the event sees the difference.
        object? argument =
            words.Length == 2 ? null
            : int.TryParse(words[2], out int whole) ? whole
            : ValueReader.Numbers(words[2], 1) is [var real] ? real
            : words[2];
        clip.Events.Add(new(time, words[1], argument));
        return true;
    }

    static bool AddTrack(AnimationClip clip, string rest, TrackKind kind, int count)
    {
        // Colons part the target from the keys, so a target may contain blanks, as "Bip001 R
        // UpperArm" does, but no colon. A float track has the field as an extra part in the
        // middle.
        string[] parts = rest.Split(':', StringSplitOptions.TrimEntries);
        if (parts.Length != (kind == TrackKind.Float ? 3 : 2))
            return false;
        string[] keys = parts[^1].Split('|');
        var times = new float[keys.Length];
        var values = new Vector4[keys.Length];
        for (int i = 0; i < keys.Length; i++)
        {
            // A key is a time and a value with one gap between them: "0.3 -120,0,0" fits, while
            // "0.3 -120, 0, 0" makes four words and is refused.
            string[] words = keys[i].Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (
                words.Length != 2
                || ValueReader.Numbers(words[0], 1) is not [var time]
                || ValueReader.Numbers(words[1], count) is not { } value
            )
                return false;
            // Times must rise strictly; two keys at one time refuse the whole track. The clip gets
            // the track only after the last key has passed, so a refused line leaves no half of it
            // behind.
            if (i > 0 && time <= times[i - 1])
                return false;
            times[i] = time;
            values[i] = Value(kind, value);
        }
        clip.Tracks.Add(new(parts[0], kind, times, values, kind == TrackKind.Float ? parts[1] : null));
        return true;
    }

    /// <summary>
    /// Packs every kind into four numbers: a single value lies in X, a position or scale in X to Z,
    /// and a rotation is turned from Euler degrees into a quaternion that needs all four.
    /// </summary>
    static Vector4 Value(TrackKind kind, float[] v)
    {
        if (v.Length == 1)
            return new(v[0], 0, 0, 0);
        if (kind != TrackKind.Rotation)
            return new(v[0], v[1], v[2], 0);
        var q = Rotations.Euler(v[0], v[1], v[2]);
        return new(q.X, q.Y, q.Z, q.W);
    }
}
