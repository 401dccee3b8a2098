namespace kq.model;

/// <summary>One mechanism of a buff.</summary>
public class BuffMecData
{
    /// <summary>A <see cref="BuffMecType"/>.</summary>
    public int mecID;
    public int param0;
}
