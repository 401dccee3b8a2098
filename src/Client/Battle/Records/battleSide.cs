namespace kq.model;

[LuaVisible("battleSide")]
public enum battleSide
{
    SELF,
    ENEMY,
}

public enum RoleState
{
    ALIVE,
    DIE,

    /// <summary>Knocked off the field.</summary>
    FLY,
}

public enum BattleType
{
    PVP,
    PVE,
    ARENA,
}

/// <summary>The kinds of battle of <see cref="SceneInfo.tp"/>.</summary>
public static class eCallBattleType
{
    public const int CALLBATTLETYPE_INVALID = 0;
    public const int CALLBATTLETYPE_COMPAIN = 1;
    public const int CALLBATTLETYPE_UNIONSTATUETRIAL = 2;
    public const int CALLBATTLETYPE_ARENA = 3;
    public const int CALLBATTLETYPE_ROBBERY = 4;
    public const int CALLBATTLETYPE_CRUSADE = 5;
    public const int CALLBATTLETYPE_FRIENDSOULSTONE = 6;
    public const int CALLBATTLETYPE_ETERANLISLAND = 7;
    public const int CALLBATTLETYPE_FORT = 8;
    public const int CALLBATTLETYPE_NEWCOMER = 9;
    public const int CALLBATTLETYPE_MAX = 10;
    public const int CALLBATTLETYPE_BOSS = 12;
    public const int CALLBATTLETYPE_SHOW = 10002;
}

public static class eUnitType
{
    public const int UNITTYPE_HERO = 0;
    public const int UNITTYPE_NPC = 1;
    public const int UNTTTYPE_NPC_HELPER = 2;
}

public static class ItemLogicType
{
    public const int ITEM_LOGCI_TYPE_EXP = 1001;
    public const int ITEM_LOGCI_TYPE_GROCERIES = 1002;
    public const int ITEM_LOGIC_TYPE_WRAITHSTONE = 1003;
    public const int ITEM_LOGIC_TYPE_ITENSIFYSTONE = 1004;
    public const int ITEM_LOGIC_TYPE_GIFT = 1005;
    public const int ITEM_LOGIC_TYPE_TREASURE = 1006;
    public const int ITEM_LOGIC_TYPE_EQUIP = 1007;
}

/// <summary>The render layers by the game's names.</summary>
public static class LayerConst
{
    public const int DEFAULT = 0;
    public const int UI = 5;

    /// <summary>Refined skills and the copies in cinematics.</summary>
    public const int fitskill = 8;

    /// <summary>Units and effects of the main skill that plays.</summary>
    public const int skillcam = 9;
    public const int SLGMap = 10;
    public const int SLGMapObj = 11;
    public const int SLGEvent = 12;
    public const int UIEffect = 16;
    public const int UIEmbededEffect = 17;
    public const int SLG_3D = 22;
}

public class SkillAttack
{
    public int skillid;
    public uint targetid;
    public uint srcid;
    public int stage;
}
