namespace kq.model;

/// <summary>
/// A campaign as the server knows it, with its table row. Nothing here uses it; the scripts keep the data of their panels.
/// </summary>
public class CompainData
{
    /// <summary>The server's record. The setter looks the table row up, unless a row is set already.</summary>
    public t_Compain? data
    {
        get;
        set
        {
            field = value;
            if (value != null)
                compaignConfig ??= ConfigAsset.Instance.GetById<CompaignConfig>((int)value.compaignID);
        }
    }

    public CompaignConfig? compaignConfig { get; set; }
}
