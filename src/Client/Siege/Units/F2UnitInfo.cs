namespace FIGHT2;

/// <summary>The values that the host reads from a unit's script table, and the table that gets the unit's callbacks.</summary>
[LuaVisible]
public class F2UnitInfo
{
    const int MeleeAttack = 1;

    public int gid;

    /// <summary>The kind of soldier or building, or the row of a hero.</summary>
    public int id;

    /// <summary>The unit's cell; for a building, the base cell of the footprint.</summary>
    public t_Pos? pos;
    public float hp;
    public float maxHp;
    public int atk;
    public int def;

    /// <summary>The kind of attack: 1 is melee, all others are ranged.</summary>
    public int attackType;

    /// <summary>The distance between neighbouring attackers.</summary>
    public float attackSpacing;

    /// <summary>The chance, from 0 to 1, that an attack plays the second animation.</summary>
    public float triggerRange;
    public float attackRange;

    /// <summary>The side of a building's footprint in cells; 0 for other units.</summary>
    public int isBuilding;
    public bool isSoldier;
    public bool isLeader;

    /// <summary>"dx,dy": where the footprint begins on the grid of half cells.</summary>
    public string offsetStr = "";

    /// <summary>The side of the footprint in half cells.</summary>
    public int smallLength;

    /// <summary>The model of a plain soldier.</summary>
    public string res = "";

    /// <summary>How far attackers keep from this building; 0 for the default.</summary>
    public float surroundRange;
    public string weapon = "";

    /// <summary>The receiver of the callbacks. The record owns this handle.</summary>
    public LuaTableRef? lua;

    /// <summary>Whether a building is shown as soon as its model has loaded.</summary>
    public bool initActive;

    /// <summary>Which of the city's role layers a soldier stands on.</summary>
    public int parentIndex;

    public int Pos_X => pos?.x ?? 0;
    public int Pos_Y => pos?.y ?? 0;

    internal bool IsMelee => attackType == MeleeAttack;

    public void SetPos(int x, int y)
    {
        pos ??= new t_Pos();
        pos.x = x;
        pos.y = y;
    }

    /// <summary>Reads the keys that siege and city have in common. Missing ones give 0, false or an empty text.</summary>
    internal static F2UnitInfo Of(LuaTableRef table)
    {
        var info = new F2UnitInfo
        {
            gid = table.ReadInt("gid"),
            id = table.ReadInt("id"),
            hp = table.ReadInt("hp"),
            maxHp = table.ReadInt("maxHp"),
            atk = table.ReadInt("atk"),
            def = table.ReadInt("def"),
            attackType = table.ReadInt("attackType"),
            attackSpacing = (float)table.ReadNumber("attackSpacing"),
            attackRange = (float)table.ReadNumber("attackRange"),
            isBuilding = table.ReadInt("isBuilding"),
            isSoldier = table.ReadFlag("isSoldier"),
            isLeader = table.ReadFlag("isLeader"),
            offsetStr = table.ReadText("offsetStr"),
            smallLength = table.ReadInt("smallLength"),
            res = table.ReadText("res"),
            surroundRange = (float)table.ReadNumber("surroundRange"),
            weapon = table.ReadText("weapon"),
        };
        info.SetPos(table.ReadInt("posx"), table.ReadInt("posy"));
        info.lua = table.ReadTable("ctrl");
        return info;
    }
}
