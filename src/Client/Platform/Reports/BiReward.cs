/// <summary>What a player got: the n-th id with the n-th count.</summary>
[LuaVisible("BiReward")]
public class BiReward
{
    public List<object?> rewardids = [];
    public List<object?> rewardnums = [];

    public override string ToString() =>
        string.Join(';', rewardids.Select((id, i) => id + "," + (i < rewardnums.Count ? rewardnums[i] : 0)));
}
