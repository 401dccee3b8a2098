namespace kq;

/// <summary>
/// The table row of a unit, whether it is a hero or an NPC. What the row lacks, or a unit without a row, answers 0 or "".
/// </summary>
public class cUnitConfig
{
    public const uint HERO = 0;
    public const uint NPC = 1;

    public readonly uint unitType;
    public readonly uint unitId;
    public readonly HeroConfig? heroCfg;
    public readonly NPCDataConfig? npcCfg;

    public cUnitConfig(uint unitType, uint unitId)
    {
        this.unitType = unitType;
        this.unitId = unitId;
        if (unitType == HERO)
            heroCfg = ConfigAsset.Instance.GetById<HeroConfig>((int)unitId);
        else if (unitType == NPC)
            npcCfg = ConfigAsset.Instance.GetById<NPCDataConfig>((int)unitId);
    }

    public bool IsNull() => heroCfg == null && npcCfg == null;

    public int id => heroCfg?.id ?? npcCfg?.id ?? 0;
    public string name => heroCfg?.name ?? npcCfg?.name ?? "";
    public string model => heroCfg?.model ?? npcCfg?.model ?? "";
    public string weapon => heroCfg?.weapon ?? npcCfg?.weapon ?? "";

    /// <summary>The model that poses in the rage banner.</summary>
    public string model_h => heroCfg?.model_h ?? npcCfg?.model_h ?? "";
    public string weapon_h => heroCfg?.weapon_h ?? npcCfg?.weapon_h ?? "";
    public int angerkill => heroCfg?.angerkill ?? npcCfg?.angerkill ?? 0;

    /// <summary>1 for the player's own lord.</summary>
    public int lordFlag => heroCfg?.lordFlag ?? npcCfg?.lordFlag ?? 0;

    /// <summary>Always empty: no unit has a bullet of its own, skills name theirs.</summary>
    public string bullet => "";

    // heroes only
    public int armyType => heroCfg?.armyType ?? 0;
    public int attackdistance => heroCfg?.attackdistance ?? 0;
    public int tp => heroCfg?.tp ?? 0;
    public int tpchange => heroCfg?.tpchange ?? 0;
    public int mainskill => heroCfg?.mainskill ?? 0;
    public int godskill => heroCfg?.godskill ?? 0;
}
