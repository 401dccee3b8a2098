using kq.model;

namespace kq.battlescene;

/// <summary>
/// The data of one unit for the length of a battle. The record holds the unit's script table until <see cref="ReleaseScript"/>.
/// </summary>
[LuaVisible("t_BattleUnit_Client")]
public class t_BattleUnit_Client
{
    /// <summary>The unit's id. The bits above the low eight give the side: 1 the own, 2 the enemy's.</summary>
    public uint unitID;
    public t_Hero hero = new();

    /// <summary>The soldier records of a formation; empty for a hero.</summary>
    public List<t_SoldierUnit> soldiers = [];

    /// <summary>The start position, in thousandths of a world unit; y is the depth.</summary>
    public t_Pos pos = new();
    public uint state;
    public uint hp;
    public uint hpMax;
    public uint hpInit;
    public uint mp;
    public uint mpMax;
    public uint anger;
    public uint angerMax;
    public uint angerInit;

    /// <summary>One of <see cref="eUnitType"/>.</summary>
    public uint eType;
    public float modelScale;
    public bool isBoss;
    public bool hasSuperSkill;

    /// <summary>The table that <see cref="hero"/> is a row of: 0 heroes, 1 NPCs.</summary>
    public uint npcID;

    /// <summary>True for a formation.</summary>
    public bool isSoldier;
    public uint soliderNum;

    /// <summary>The side as the scripts number it: 1 or 2.</summary>
    public uint sid;

    /// <summary>The scripts' own object of this unit.</summary>
    public LuaTableRef? ctrl;
    public SoldierUnit? SoldierRoot;

    /// <summary>The unit's column (x) and row (y) on the battle's grid.</summary>
    public t_Pos gridPos = new();

    /// <summary>The name with its colour tags.</summary>
    public string ColorName = "";

    /// <summary>Where the unit starts, cut to whole world units.</summary>
    internal Vector3 StartPosition => new(pos.x / 1000, 0, pos.y / 1000);

    /// <summary>The side that the unit id names. An id of neither side counts as the own side's.</summary>
    internal battleSide Side => unitID >> 8 == 2 ? battleSide.ENEMY : battleSide.SELF;

    /// <summary>The direction along x that the unit faces: 1 for the own side, otherwise -1.</summary>
    internal int Facing => unitID >> 8 == 1 ? 1 : -1;

    /// <summary>
    /// Reads a record from a script table. Throws for a table without "hero" or with a value that cannot be converted, and holds no
    /// reference then.
    /// </summary>
    internal static t_BattleUnit_Client Read(LuaTableRef table)
    {
        uint id = table.ReadUInt("unitID");
        using var hero = table.ReadTable("hero") ?? throw new InvalidCastException($"unit {id} has no table 'hero'");
        var unit = new t_BattleUnit_Client
        {
            unitID = id,
            hero = ReadHero(hero),
            ColorName = hero.ReadText("ColorName"),
            pos = new t_Pos { x = table.ReadInt("posx"), y = table.ReadInt("posy") },
            gridPos = new t_Pos { x = table.ReadInt("gridPosX"), y = table.ReadInt("gridPosY") },
            state = table.ReadUInt("state"),
            hp = table.ReadUInt("hp"),
            hpMax = table.ReadUInt("hpMax"),
            mp = table.ReadUInt("mp"),
            mpMax = table.ReadUInt("mpMax"),
            anger = table.ReadUInt("anger"),
            angerMax = table.ReadUInt("angerMax"),
            eType = table.ReadUInt("eType"),
            modelScale = (float)table.ReadNumber("modelScale"),
            isBoss = table.ReadFlag("isBoss"),
            hasSuperSkill = table.ReadFlag("hasSuperSkill"),
            npcID = table.ReadUInt("npcId"),
            isSoldier = table.ReadFlag("isSoldier"),
            sid = table.ReadUInt("unitSide"),
        };
        unit.hpInit = unit.hp;
        unit.angerInit = unit.anger;
        if (unit.isSoldier)
        {
            unit.soliderNum = table.ReadUInt("soliderNum");
            using var cards = table.ReadTable("soliders");
            unit.soldiers.AddRange(cards?.Tables().Select(ReadSoldiers) ?? []);
        }
        unit.ctrl = table.ReadTable("ctrl");
        return unit;
    }

    internal void ReleaseScript() => Held.Replace(ref ctrl, null);

    static t_Hero ReadHero(LuaTableRef table)
    {
        var hero = new t_Hero
        {
            id = table.ReadUInt("id"),
            level = table.ReadUInt("level"),
            godSkillRefineSkillID = table.ReadUInt("godSkillRefineSkillID"),
            breakLevel = table.ReadUInt("breakLevel"),
        };
        hero.skill.AddRange(table.ReadUInts("skill"));
        return hero;
    }

    static t_SoldierUnit ReadSoldiers(LuaTableRef table) =>
        new()
        {
            id = table.ReadUInt("id"),
            level = table.ReadUInt("level"),
            curNum = table.ReadUInt("curNum"),
            initNum = table.ReadUInt("initNum"),
            leaderUnitID = table.ReadUInt("leaderUnitID"),
        };
}
