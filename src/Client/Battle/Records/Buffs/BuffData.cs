namespace kq.model;

/// <summary>One buff of a hero, as the scripts report its change.</summary>
public class BuffData
{
    public int m_nBuffID;
    public int m_markLayers;
    public int m_overlayCount;
    public List<BuffMecData> m_listMecData = [];

    /// <summary>The handles of the buff's effects, once they are shown.</summary>
    public int[]? m_nEffectIndex;
    public List<int> m_kindSeed = [];
    public List<int> m_kindClass = [];

    public bool Has(BuffMecType mechanic) => m_listMecData.Exists(mec => mec.mecID == (int)mechanic);
}
