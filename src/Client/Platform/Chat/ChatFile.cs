using System.Text;
using System.Xml;
using System.Xml.Linq;

/// <summary>The file of the chat history: a list of <see cref="ChatInfo"/> as the standard XML serialiser writes it.</summary>
static class ChatFile
{
    const string Root = "ArrayOfChatInfo";
    const string Ending = "-chatinfo.xml";

    /// <summary>Saves on a worker: chat lines arrive during play, where no frame may wait for the disk.</summary>
    static readonly BackgroundSaver saver = new();

    /// <summary>The frame of the last write, and the history that has changed since in the same frame.</summary>
    static int writtenIn = -1;
    static (string File, List<ChatInfo> Entries)? unwritten;

    static ChatFile() => AppDomain.CurrentDomain.ProcessExit += (_, _) => WaitUntilSaved();

    /// <summary>
    /// Returns the path of an account's history. An account name that cannot be a file name is replaced by its checksum: with only the odd
    /// characters replaced, "a/b" would read and write the chats of "a_b".
    /// </summary>
    public static string PathOf(string account)
    {
        string name = account + Ending;
        if (Folders.CleanName(name) != name)
            name = CommonUtil.Md5Sum(account) + Ending;
        return FileUtilNew.GetPersisitPath() + "/" + name;
    }

    /// <summary>
    /// Reads a history; the list is empty when there is no file. A damaged file is moved aside, so that the next save does not destroy it.
    /// </summary>
    public static List<ChatInfo> Read(string file)
    {
        WaitUntilSaved();
        if (!File.Exists(file))
            return [];
        try
        {
            // given a path, the reader would take it for an address and undo "%41"
            using var stream = File.OpenRead(file);
            var root = XDocument.Load(stream, LoadOptions.PreserveWhitespace).Root!;
            if (root.Name != Root)
                throw new XmlException("the root element is not " + Root);
            return [.. root.Elements("ChatInfo").Select(ReadEntry)];
        }
        catch (Exception e) when (e is XmlException or FormatException or OverflowException)
        {
            LoggerHelper.Error($"chat history cannot be read, it starts empty:{e.Message}");
            File.Move(file, file + ".damaged", true);
            return [];
        }
    }

    /// <summary>
    /// Writes a history, at most once a frame: lines may arrive by the hundred, and each costs the whole file. Further changes of the list in
    /// the same frame are written in the next one.
    /// </summary>
    public static void Write(string file, List<ChatInfo> entries)
    {
        if (writtenIn != Time.FrameCount)
        {
            WriteNow(file, entries);
            return;
        }
        if (unwritten == null)
            MainThread.Post(WriteRest);
        unwritten = (file, entries);
    }

    public static void WaitUntilSaved()
    {
        WriteRest();
        saver.WaitUntilSaved();
    }

    static void WriteRest()
    {
        if (unwritten is not { } rest)
            return;
        unwritten = null;
        WriteNow(rest.File, rest.Entries);
    }

    static void WriteNow(string file, List<ChatInfo> entries)
    {
        writtenIn = Time.FrameCount;
        var root = new XElement(
            Root,
            new XAttribute(XNamespace.Xmlns + "xsi", "http://www.w3.org/2001/XMLSchema-instance"),
            new XAttribute(XNamespace.Xmlns + "xsd", "http://www.w3.org/2001/XMLSchema"),
            entries.Select(WriteEntry)
        );
        var settings = new XmlWriterSettings
        {
            Indent = true,
            Encoding = new UTF8Encoding(false),
            NewLineHandling = NewLineHandling.Entitize,
        };
        var bytes = new MemoryStream();
        using (var writer = XmlWriter.Create(bytes, settings))
            root.Save(writer);
        saver.Save(file, bytes.ToArray());
    }

    static ChatInfo ReadEntry(XElement entry) =>
        new(
            (int?)entry.Element("_id") ?? 0,
            (string?)entry.Element("_name"),
            (int?)entry.Element("_from") ?? 0,
            (string?)entry.Element("_chatstr"),
            (string?)entry.Element("_time")
        );

    static XElement WriteEntry(ChatInfo info) =>
        new(
            "ChatInfo",
            Text("_name", info._name),
            new XElement("_id", info._id),
            new XElement("_from", info._from),
            Text("_chatstr", info._chatstr),
            Text("_time", info._time)
        );

    static XElement? Text(string name, string? text) => text == null ? null : new XElement(name, XmlText.Clean(text));
}
