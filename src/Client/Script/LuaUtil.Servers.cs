using System.Text;

/// <summary>
/// The server list and the local server values, both as lines "key=value". A line break inside a value is written as backslash + n.
/// </summary>
public static partial class LuaUtil
{
    static readonly Dictionary<string, string> ServerInfos = [];
    static readonly Dictionary<string, string> ServerListInfos = [];

    static string ServerInfoFile => Folders.Data + "/Resources/serverinfo.txt";

    /// <summary>Parses the list that the update check has downloaded. What an earlier list said is forgotten.</summary>
    public static void ReadServerListText()
    {
        ServerListInfos.Clear();
        string[] lines = GameConfig.serverinfos.Split(Environment.NewLine.ToCharArray());
        for (int i = 0; i < lines.Length; i++)
        {
            if (IsDebug)
                LoggerHelper.Debug("ReadServerListText " + i + ":" + lines[i]);
            Take(lines[i], ServerListInfos);
        }
    }

    public static string readTextForServerList(string key)
    {
        if (ServerListInfos.Count == 0)
            ReadServerListText();
        return ServerListInfos.GetValueOrDefault(key, "");
    }

    /// <summary>Reads the server values of the local file serverinfo.txt.</summary>
    public static void ReadServerText()
    {
        foreach (string line in File.ReadLines(ServerInfoFile))
            Take(line.Trim(), ServerInfos);
    }

    public static string readTextForServer(string key)
    {
        if (!ServerInfos.ContainsKey(key))
            ReadServerText();
        return ServerInfos.GetValueOrDefault(key, "");
    }

    /// <summary>Sets a server value in memory; <see cref="SaveServerText"/> writes it to the file.</summary>
    public static void writeServerText(string key, string value) => ServerInfos[key] = value;

    public static void SaveServerText()
    {
        string text = string.Concat(ServerInfos.Select(p => p.Key + "=" + p.Value.Replace("\n", "\\n") + Environment.NewLine));
        FileUtilNew.WriteWhole(ServerInfoFile, [.. Encoding.UTF8.Preamble, .. Encoding.UTF8.GetBytes(text)]);
    }

    static void Take(string line, Dictionary<string, string> into)
    {
        int at = line.IndexOf('=');
        if (at >= 0)
            into[line[..at]] = line[(at + 1)..].Replace("\\n", "\n");
    }
}
