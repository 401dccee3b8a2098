/// <summary>The rewards in an analytics record: the n-th id goes with the n-th count.</summary>
[LuaVisible("BiReward")]
public class BiReward
{
    public List<object?> rewardids = [];
    public List<object?> rewardnums = [];

    public override string ToString() =>
        string.Join(';', rewardids.Select((id, i) => id + "," + (i < rewardnums.Count ? rewardnums[i] : 0)));
}
