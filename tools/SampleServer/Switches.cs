namespace SampleServer;

/// <summary>
/// What the server does wrong on purpose. One line sets one switch: "refuse 3", "kick 0", "drop", "down", "up", "split on", "badlength",
/// "cut 5", "slow 200", "queue 4", "forget" (all characters that were made). Three send something to every player, unasked: "fight field"
/// plays that prepared battle, "video 7" sends the replay of that id, "check 450" the check stream of a siege with so many failed actions.
/// </summary>
public sealed class Switches
{
    /// <summary>The code with which logins are refused; null accepts them.</summary>
    public uint? Refuse { get; private set; }

    /// <summary>The position in the login queue that is reported before the answer; 0 for no queue.</summary>
    public uint Queue { get; private set; }

    /// <summary>Each frame goes out in two writes.</summary>
    public bool Split { get; private set; }
    public int SlowMs { get; private set; }

    /// <summary>The next frame announces a wrong length.</summary>
    public bool BadLength { get; set; }

    /// <summary>The number of bytes of the next frame after which the connection is cut; negative for no cut.</summary>
    public int CutAfter { get; set; } = -1;

    public event Action<uint>? Kick;
    public event Action? Drop;
    public event Action? Forget;
    public event Action<bool>? GatewayUp;
    public event Action<ulong>? Video;
    public event Action<uint>? Check;

    /// <summary>Raised with the name of a prepared battle; the handler returns whether the battle plays.</summary>
    public event Func<string, bool>? Fight;

    /// <summary>Sets a switch from a line and returns the answer for the console. An unknown word changes nothing.</summary>
    public string Set(string line)
    {
        string[] w = line.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        if (w.Length == 0)
            return "";
        int wordsRead = w.Length > 1 && Takes(w[0], w[1]) ? 2 : 1;
        if (w.Length > wordsRead)
            return $"\"{w[0]}\" does not read \"{w[wordsRead]}\"";
        uint n = w.Length > 1 && uint.TryParse(w[1], out uint v) ? v : 0;
        bool on = w.Length < 2 || w[1] is "on" or "1";
        switch (w[0])
        {
            case "refuse":
                Refuse = w.Length > 1 && w[1] != "off" ? n : null;
                break;
            case "queue":
                Queue = n;
                break;
            case "kick":
                Kick?.Invoke(n);
                break;
            case "drop":
                Drop?.Invoke();
                break;
            case "forget":
                Forget?.Invoke();
                break;
            case "down" or "up":
                GatewayUp?.Invoke(w[0] == "up");
                break;
            case "split":
                Split = on;
                break;
            case "slow":
                SlowMs = (int)n;
                break;
            case "badlength":
                BadLength = true;
                break;
            case "cut":
                CutAfter = (int)n;
                break;
            case "video":
                Video?.Invoke(n);
                break;
            case "check":
                Check?.Invoke(n);
                break;
            case "fight":
                string name = w.ElementAtOrDefault(1) ?? "";
                return Fight?.Invoke(name) == true ? "ok" : $"cannot play the battle \"{name}\"";
            default:
                return $"no switch \"{w[0]}\"";
        }
        return "ok";
    }

    static bool Takes(string name, string value) =>
        name switch
        {
            "fight" => true,
            "split" => value is "on" or "off" or "1" or "0",
            "refuse" when value == "off" => true,
            "refuse" or "queue" or "kick" or "slow" or "cut" or "video" or "check" => uint.TryParse(value, out _),
            _ => false,
        };
}
