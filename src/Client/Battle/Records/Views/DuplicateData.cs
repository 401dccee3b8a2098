namespace kq.model;

/// <summary>
/// A dungeon as the server knows it, with its table row. Nothing here uses it; the scripts keep the data of their panels.
/// </summary>
public class DuplicateData
{
    /// <summary>The server's record. The setter looks the table row up, unless a row is set already.</summary>
    public t_Duplicate? data
    {
        get;
        set
        {
            field = value;
            if (value != null)
                dupConfig ??= ConfigAsset.Instance.GetById<DupConfig>((int)value.dupID);
        }
    }

    public DupConfig? dupConfig { get; set; }
}
