using kq.config;
using SQLiteWrapper;

/// <summary>What is known of one file that ships with the client or comes from the update server.</summary>
[LuaVisible("VerData")]
public class VerData
{
    /// <summary>The record that stands for "no file"; its id is empty.</summary>
    public static readonly VerData empty = new();

    /// <summary>MD5 of the file's logical path.</summary>
    public string id = "";

    /// <summary>MD5 of the bytes as the server serves them.</summary>
    public string ck = "";
    public string name = "";
    public int tp;
    public int len;
    public int pos;

    /// <summary>
    /// The suffix of the file's name. Raised when the former file was held open, so that the new one had to take another name.
    /// </summary>
    public int sub;
    public int dlnum;

    /// <summary>The length and CRC that a downloaded script must have; valid only while the position is LOCAL.</summary>
    internal Fingerprint? fingerprint;

    /// <summary>
    /// Whether the stored bundle is faulty just as the server sent it, so that this run does not use it. Not kept in the table.
    /// </summary>
    internal bool servedFaulty;
    string? filename;

    /// <summary>Where a file is now.</summary>
    [LuaVisible]
    public enum ResPos
    {
        ORIG = 1,
        LOCAL,
        REMOTE_RES,
        REMOTE_DATA,
        REMOTE_DB,
        TEST,
    }

    [LuaVisible]
    public enum ResType
    {
        DATA = 1,
        LUA,
        UI,
        MODEL,
        MODEL_DOWN,
        DATA_UPDATE,
        UI_INIT,
        MODEL_INIT,
        UI_DOWN,
    }

    /// <summary>Which copy of a file on this device is used.</summary>
    internal enum CopyKind
    {
        None,
        Packaged,
        Stored,
    }

    /// <summary>Whether a newer version is still to be fetched.</summary>
    internal bool IsWaiting => (ResPos)pos is ResPos.REMOTE_RES or ResPos.REMOTE_DATA or ResPos.REMOTE_DB;

    internal bool IsStoredScript => (ResPos)pos == ResPos.LOCAL && (ResType)tp == ResType.LUA;

    /// <summary>Whether this is a table patch that is merged into the stored tables.</summary>
    internal bool IsMergedPatch => (ResPos)pos == ResPos.LOCAL && (ResType)tp == ResType.DATA_UPDATE;

    internal string StoredFile => FileUtilNew.GetPersisitPath() + "/" + GetFileName(true);
    internal string PackagedFile => Folders.Streaming + "/" + GetUrlName();

    /// <summary>Whether the packaged copy can serve as it is. Tables are unpacked and patches merged before they are of use.</summary>
    internal bool ServesFromPackage => (ResType)tp is not (ResType.DATA or ResType.DATA_UPDATE) && File.Exists(PackagedFile);

    /// <summary>
    /// The copy that serves now. While a file waits, its earlier copy serves. Files of kind DATA are of no use before they are unpacked.
    /// </summary>
    internal CopyKind Copy =>
        (ResPos)pos switch
        {
            ResPos.ORIG => CopyKind.Packaged,
            ResPos.LOCAL when servedFaulty => File.Exists(PackagedFile) ? CopyKind.Packaged : CopyKind.None,
            ResPos.LOCAL => CopyKind.Stored,
            _ when IsWaiting && File.Exists(StoredFile) => CopyKind.Stored,
            _ when IsWaiting && (ResType)tp != ResType.DATA && File.Exists(PackagedFile) => CopyKind.Packaged,
            _ => CopyKind.None,
        };

    /// <summary>The file of <see cref="Copy"/>; null when there is none.</summary>
    internal string? FileOnDevice =>
        Copy switch
        {
            CopyKind.Packaged => PackagedFile,
            CopyKind.Stored => StoredFile,
            _ => null,
        };

    /// <summary>Whether the file is served compressed and stored inflated.</summary>
    public bool packed => (ResType)tp is ResType.DATA or ResType.LUA or ResType.DATA_UPDATE;

    /// <summary>The server's folder that a file has to be fetched from; null for a file on this device.</summary>
    public string? baseUrl =>
        (ResPos)pos switch
        {
            ResPos.REMOTE_RES => GameConfig.resBaseUrl,
            ResPos.REMOTE_DATA => GameConfig.dataBaseUrl,
            ResPos.REMOTE_DB => GameConfig.dbBaseUrl,
            _ => null,
        };

    /// <summary>
    /// Reads a record of a version list. The record's id becomes a file name, so anything but an MD5 text is refused; a refused record
    /// changes nothing and returns false.
    /// </summary>
    public bool FromStr(string data)
    {
        string[] fields = data.Split(',');
        if (fields.Length < 4 || !IsMd5(fields[0]))
            return false;
        id = fields[0];
        ck = fields[1];
        len = SqlUtil.ParseInt(fields[2]);
        tp = SqlUtil.ParseInt(fields[3]);
        name = fields.Length > 4 ? fields[4] : "";
        sub = 0;
        filename = null;
        return true;
    }

    /// <summary>Reads the current row of the version table.</summary>
    [LuaHidden]
    public void readData(SQliteDataReader reader) => reader.ReadRow(OnReadRow);

    /// <summary>Returns the file's name, relative to the folder or address that <see cref="pos"/> stands for.</summary>
    public string GetFileName(bool forceUpdate)
    {
        if (filename == null || forceUpdate)
            filename = GetUrlName() + (sub >= 1 ? sub.ToString() : "");
        return filename;
    }

    public string GetUrlName() => id[0] + "/" + id;

    public VerData clone() => (VerData)MemberwiseClone();

    public static bool IsMd5(string text) => text.Length == 32 && !text.AsSpan().ContainsAnyExcept("0123456789abcdef");

    void OnReadRow(string name, SQLiteVal val, SQLiteBase.SQLiteDataTypes type)
    {
        switch (name)
        {
            case "id":
                id = val.Text;
                break;
            case "ck":
                ck = val.Text;
                break;
            case "name":
                this.name = val.Text;
                break;
            case "len":
                len = SqlUtil.SafeGetInt(val, type);
                break;
            case "tp":
                tp = SqlUtil.SafeGetInt(val, type);
                break;
            case "pos":
                pos = SqlUtil.SafeGetInt(val, type);
                break;
            case "sub":
                sub = SqlUtil.SafeGetInt(val, type);
                break;
            case "dlnum":
                dlnum = SqlUtil.SafeGetInt(val, type);
                break;
        }
    }
}
