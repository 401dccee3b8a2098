namespace kq.model;

public enum BattleType
{
    PVP,
    PVE,
    ARENA,
}
