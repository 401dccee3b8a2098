/*
 * Copies one soldier record's numbers; setting a formation's unitInfo builds new cards, so counts
 * changed here are lost from its list then.
 */
namespace kq;

/// <summary>One of the soldier records that a formation was made of.</summary>
[LuaVisible("SoliderCard")]
public class SoliderCard
{
    public SoldierUnit soldierUnit;
    public uint id;
    public uint level;
    public uint initNum;
    public uint curNum;
    public uint leaderUnitID;

    [LuaHidden]
    public SoliderCard(SoldierUnit _soldierUnit, t_SoldierUnit _uint)
    {
        soldierUnit = _soldierUnit;
        id = _uint.id;
        level = _uint.level;
        initNum = _uint.initNum;
        curNum = _uint.curNum;
        leaderUnitID = _uint.leaderUnitID;
    }

    /// <summary>
    /// Overwrites curNum too, so an earlier UpdateNum is lost.
    /// </summary>
    public void SetInitNum(uint _initNum) => initNum = curNum = _initNum;

    /// <summary>
    /// Takes the new count, not a difference; initNum stays.
    /// </summary>
    public void UpdateNum(uint _curNum) => curNum = _curNum;
}
