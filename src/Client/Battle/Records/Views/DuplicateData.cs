namespace kq.model;

/// <summary>A dungeon as the server knows it, with its table row.</summary>
public class DuplicateData
{
    /// <summary>Setting it looks the row up, unless there is one.</summary>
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
