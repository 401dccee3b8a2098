namespace kq.model;

/// <summary>A campaign as the server knows it, with its table row.</summary>
public class CompainData
{
    /// <summary>Setting it looks the row up, unless there is one.</summary>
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
