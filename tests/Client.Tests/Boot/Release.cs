/*
 * Builds one version of the client's files for the tests and writes it either as a package into
 * the streaming folder or into the dictionary of a FileServer. Callers collect plain contents with
 * Add and may alter them with Change. Package and Serve then both go through Write, which
 * compresses, names and lists the files. Since the lists are computed only there, a change made
 * after Package or Serve has no effect until one of them is called again.
 */
using System.Text;
using CommonLib.zlib;
using Engine;
using ResType = VerData.ResType;

/// <summary>One state of the client's files, to be packaged or served.</summary>
public sealed class Release(string version)
{
    public const string ConfirmBox = """
        <template><object name="Box" id="box" rect="c 0,0 10x10">
          <ConfirmDialogBox continueBtn="#yes.Button" cancelBtn="#no.Button" contentText="#message.Text" continueText="#text.Text" cancelText="#text.Text" titleText="#text.Text"/>
          <object name="yes" id="yes" rect="c 0,0 1x1"><Button/></object>
          <object name="no" id="no" rect="c 0,0 1x1"><Button/></object>
          <object name="message" id="message" rect="c 0,0 1x1"><Text/></object>
          <object name="text" id="text" rect="c 0,0 1x1"><Text/></object>
        </object></template>
        """;
    /// <summary>
    /// One Text serves both as the info line and as the progress line, and the start finds this
    /// screen under the name "versioncheck".
    /// </summary>
    public const string UpdateScreen = """
        <template><object name="versioncheck" rect="fill 0,0,0,0">
          <ResUpdate showBox="#info" info="#info.Text" progressText="#info.Text" foreGround="#bar.Slider"/>
          <object name="info" id="info" rect="c 0,0 9x9"><Text/></object><object name="bar" id="bar" rect="c 0,0 9x9"><Slider/></object>
        </object></template>
        """;

    /// <summary>
    /// Write goes through these names only, so an entry added under any other list name is silently
    /// left out.
    /// </summary>
    static readonly string[] Lists = ["ver_res", "ver_data", "ver_db"];
    /// <summary>
    /// Contents are held uncompressed here, and the order of adding is the order of the records in
    /// a list.
    /// </summary>
    readonly List<(string list, string path, ResType kind, byte[] content)> files = [];

    public Release Add(string list, string path, ResType kind, byte[] content)
    {
        files.Add((list, path, kind, content));
        return this;
    }

    public Release Add(string list, string path, ResType kind, string content) => Add(list, path, kind, Encoding.UTF8.GetBytes(content));

    /// <summary>Changes the contents of a file. The version lists then give the checksum of the changed contents.</summary>
    public Release Change(string path, Func<byte[], byte[]> change)
    {
        // Only the first entry with this path is changed; an unknown path gives -1, and the next
        // line then throws.
        int place = files.FindIndex(file => file.path == path);
        files[place] = files[place] with { content = change(files[place].content) };
        return this;
    }

    public static string IdOf(string path) => CommonUtil.Md5Sum(path);

    /// <summary>
    /// The first character of the id becomes the folder, so an id "3fa..." is stored as "3f..."
    /// shortened to "3/3fa...". The slash also tells contents from version lists, whose names have
    /// none.
    /// </summary>
    public static string NameOf(string path) => IdOf(path)[0] + "/" + IdOf(path);

    /// <summary>Writes the package: everything but what is to be downloaded later, or the version lists alone, or really everything.</summary>
    public void Package(bool listsOnly = false, bool whole = false)
    {
        Write(
            (name, bytes) =>
            {
                if (listsOnly && name.Contains('/'))
                    return;
                string file = Folders.Streaming + "/" + name;
                Directory.CreateDirectory(Path.GetDirectoryName(file)!);
                File.WriteAllBytes(file, bytes);
            },
            kind => whole || kind is not (ResType.MODEL_DOWN or ResType.MODEL_INIT or ResType.UI_INIT or ResType.DATA_UPDATE)
        );
    }

    /// <summary>
    /// Files of an earlier version stay on the server unless their names are overwritten, so a
    /// caller who wants them gone clears server.Files first. The three base addresses are static
    /// settings of the client.
    /// </summary>
    public void Serve(FileServer server)
    {
        Write((name, bytes) => server.Files[name] = bytes, _ => true);
        GameConfig.resBaseUrl = GameConfig.dataBaseUrl = GameConfig.dbBaseUrl = server.Address;
    }

    /// <summary>
    /// The predicate decides only whether the bytes are stored. A file that is not carried is still
    /// listed, which is how the client learns that it has to be fetched.
    /// </summary>
    void Write(Action<string, byte[]> store, Func<ResType, bool> carried)
    {
        foreach (string list in Lists)
        {
            var records = new List<string>();
            foreach (var (_, path, kind, content) in files.Where(file => file.list == list))
            {
                // Checksum and length in the record are those of the bytes as served, after any
                // compression, not of the plain content.
                byte[] served = kind is ResType.DATA or ResType.LUA or ResType.DATA_UPDATE ? ZlibUtil.Compress(content)! : content;
                records.Add($"{IdOf(path)},{CommonUtil.Md5Sum(served)},{served.Length},{(int)kind},{path}");
                if (carried(kind))
                    store(NameOf(path), served);
            }
            byte[] dat = ZlibUtil.Compress(Encoding.UTF8.GetBytes(string.Join('|', records)))!;
            store(list + ".dat", dat);
            // The checksum covers the compressed list exactly as it is stored, followed by a comma
            // and the version.
            store(list + ".info", Encoding.UTF8.GetBytes(CommonUtil.Md5Sum(dat) + "," + version));
        }
    }
}
