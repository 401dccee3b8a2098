using System.Text;

/// <summary>Checksum and version of a version list; versions are compared as texts.</summary>
readonly record struct ListStamp(string Checksum, string Version)
{
    public static readonly ListStamp None = new("", "");

    /// <summary>Whether this can be a list's stamp; an empty file stands for no list.</summary>
    public bool IsStamp => this == None || VerData.IsMd5(Checksum);

    public bool IsNewerThan(ListStamp other) => string.CompareOrdinal(Version, other.Version) > 0;

    public override string ToString() => Checksum + "," + Version;

    public static ListStamp Parse(string text)
    {
        string[] fields = text.Trim().Split(',');
        return new(fields[0], fields.Length > 1 ? fields[1] : "");
    }

    public static ListStamp Read(string file) => Parse(Encoding.UTF8.GetString(FileUtilNew.ReadOrEmpty(file)));
}
