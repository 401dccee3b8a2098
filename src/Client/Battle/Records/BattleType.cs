namespace kq.model;

/// <summary>The broad kinds of battle. Nothing here uses it; <see cref="kq.model.eCallBattleType"/> names the kinds in use.</summary>
public enum BattleType
{
    PVP,
    PVE,
    ARENA,
}
