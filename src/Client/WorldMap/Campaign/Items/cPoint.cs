/// <summary>A corner of a cell of a territory.</summary>
[Authored]
public partial class cPoint
{
    [Authored]
    public Vector3 pos;

    /// <summary>The index of the corner's cell.</summary>
    [Authored]
    public int param;
}
